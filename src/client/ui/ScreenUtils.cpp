/*
 * Answers questions about the screen's shape and refresh rates. The aspect ratio is width over
 * height, so 1 separates the orientations and a square counts as landscape.
 */
#include "src/client/ui/ScreenUtils.h"

#include "engine/draw/Display.h"
#include "engine/platform/Device.h"

namespace Brastel::ScreenUtils {

float GetAspectRatio() {
    const Vector2Int size = Display::Size();
    return float(size.x) / float(size.y);
}
bool IsLandscape(float aspectRatio) { return aspectRatio >= 1; }
bool IsPortrait(float aspectRatio) { return aspectRatio < 1; }
bool IsTablet(float aspectRatio) {
    // The reciprocal limit gives a turned screen the same answer: 4:3 is about 1.33 one way and
    // 0.75 the other.
    return IsLandscape(aspectRatio) ? aspectRatio <= TABLET_ASPECT_RATIO
                                    : aspectRatio >= 1 / TABLET_ASPECT_RATIO;
}

std::vector<int> GetRefreshRates() { return Device::RefreshRates(); }
int GetMaxRefreshRate() {
    const std::vector<int> rates = GetRefreshRates();
    // Taking the last rate as the highest relies on an ascending list; without any rates, 60 is
    // used.
    return rates.empty() ? 60 : rates.back();
}

}
