// How all that opens and closes comes and goes: with the animations "Open" and "Close" of its controller, or
// at once when it has none. What is closing takes no touches any more, so that a double tap chooses once.
// Lists open at their top, unless they haven't closed yet.
#pragma once

#include <functional>

#include "src/client/animation/AnimController.h"

namespace Brastel::Opening {

void Show(Object& element, AnimController* animController);
// The callback runs once the element is hidden.
void Hide(Object& element, AnimController* animController, std::function<void()> callback);

}
