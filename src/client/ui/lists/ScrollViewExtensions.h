// Brings parts of a list into view.
#pragma once

#include "engine/controls/ScrollView.h"

namespace Brastel::ScrollViewExtensions {

void ScrollToTop(ScrollView& list);
void ScrollToBottom(ScrollView& list);
// Moves an element of the list to its upper edge, or near the middle.
void ScrollToTransform(ScrollView& list, const Object& target, bool center);
// The position for that, from 0, the bottom, to 1; 1 when all of the list is in view.
float GetNormalizedVerticalPosition(const ScrollView& list, const Object& target, bool center);

}
