/*
 * Turns places in a list into the ScrollView's vertical position, where 1 is the top and 0 the
 * bottom.
 */
#include "src/client/ui/lists/ScrollViewExtensions.h"

#include <algorithm>

namespace Brastel::ScrollViewExtensions {

void ScrollToTop(ScrollView& list) { list.SetVerticalPosition(1); }
void ScrollToBottom(ScrollView& list) { list.SetVerticalPosition(0); }

void ScrollToTransform(ScrollView& list, const Object& target, bool center) {
    list.Area().UpdateLayout();  // rows that were added just now have their places
    list.SetVerticalPosition(GetNormalizedVerticalPosition(list, target, center));
}

float GetNormalizedVerticalPosition(const ScrollView& list, const Object& target, bool center) {
    const Rectangle* content = list.Content();
    float height = list.ContentSize().y, seen = list.ViewSize().y;
    if (!content || !(height > seen)) return 1;
    float fromTop = content->Local().Max().y - content->object->ToLocal(target.Position()).y;
    // Only height - seen can be scrolled: for a list 1000 high, 200 seen and a target 400 below
    // the top, this is 1 - 400 / 800 = 0.5.
    float position = 1 - fromTop / (height - seen);
    if (center) position += seen / height * 0.5f;
    return std::clamp(position, 0.0f, 1.0f);
}

}
