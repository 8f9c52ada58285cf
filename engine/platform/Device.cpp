/*
 * Answers from environment variables, SDL's displays and Linux's /proc. What concerns the screen
 * first checks that SDL's video is running, and without it returns nothing or does nothing.
 */
#include "engine/platform/Device.h"

#include <SDL2/SDL.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

namespace Brastel::Device {

std::string Culture() {
    // "fr_CA.UTF-8@euro"; the first that is set counts.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        // A variable that is set but empty counts as unset.
        if (!value || !*value) continue;
        std::string culture = value;
        // Without either sign the search gives a huge number, and the minimum keeps the whole
        // text. The example above ends as "fr-CA".
        culture.resize(std::min(culture.find_first_of(".@"), culture.size()));
        std::ranges::replace(culture, '_', '-');
        return culture == "C" || culture == "POSIX" ? "en" : culture;
    }
    return "en";
}

std::string Language() {
    std::string culture = Culture();
    return culture.substr(0, culture.find('-'));
}

std::vector<int> RefreshRates() {
    std::vector<int> rates;
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return rates;
    SDL_DisplayMode mode;
    for (int display = 0; display < SDL_GetNumVideoDisplays(); ++display) {
        // The current mode is added by itself, in case the list of modes lacks its rate.
        if (SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0) {
            rates.push_back(mode.refresh_rate);
        }
        for (int n = 0; n < SDL_GetNumDisplayModes(display); ++n) {
            if (SDL_GetDisplayMode(display, n, &mode) == 0 && mode.refresh_rate > 0) {
                rates.push_back(mode.refresh_rate);
            }
        }
    }
    std::ranges::sort(rates);
    // Only equal neighbours are dropped, so the sorting has to come first.
    rates.erase(std::unique(rates.begin(), rates.end()), rates.end());
    return rates;
}

void KeepScreenOn(bool value) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) value ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

int64_t UsedMemory() {
    int64_t all = 0, resident = 0;  // in pages
    std::ifstream("/proc/self/statm") >> all >> resident;
    // With pages of 4096 bytes, 5000 resident pages make 20480000 bytes.
    return resident * sysconf(_SC_PAGESIZE);
}

}
