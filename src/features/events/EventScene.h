// The scenes behind the cards and dialogs of events.
#pragma once

#include <cstdint>

namespace Brastel {

class Image;
enum class EventType : int32_t;

void ShowEventScene(Image& image, EventType type);

}
