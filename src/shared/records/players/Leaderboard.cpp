/*
 * Picks the localized title of a ranking from its mode.
 */
#include "src/shared/records/players/Leaderboard.h"

#include "src/shared/texts/Localization.h"

namespace Brastel {

std::string GetText(UserLeaderboardMode mode) {
    // Without a default case, compilers can warn when a new mode has no text here.
    switch (mode) {
        case UserLeaderboardMode::TROPHIES:
            return Localization::Get("trophies");
        case UserLeaderboardMode::COMPETITIVE_1V1:
            return Localization::Get("competitive_1v1");
        case UserLeaderboardMode::COMPETITIVE_2V2:
            return Localization::Get("competitive_2v2");
        case UserLeaderboardMode::RANKED:
            return Localization::Get("ranked_levels");
    }
    // Reached only by a value outside the enum, such as one cast from a number.
    return "";
}

}
