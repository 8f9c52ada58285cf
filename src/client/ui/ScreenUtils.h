// The shape of the screen, and how fast the displays are.
#pragma once

#include <vector>

namespace Brastel::ScreenUtils {

inline constexpr float TABLET_ASPECT_RATIO = 1.6f;  // width by height; from there on it is a phone

float GetAspectRatio();
bool IsLandscape(float aspectRatio = GetAspectRatio());
bool IsPortrait(float aspectRatio = GetAspectRatio());
bool IsTablet(float aspectRatio = GetAspectRatio());

std::vector<int> GetRefreshRates();  // in frames a second, from low to high
int GetMaxRefreshRate();             // 60 where no display tells

}
