/*
 * Sets how visible each rival's name and body are, from its distance to the player and to the
 * other rivals. Both distances are measured anew on each call and nothing is kept between calls.
 */
#include "src/client/render/character/Rivals.h"

#include <algorithm>
#include <cmath>

#include "src/client/render/character/CharacterEntityView.h"

namespace Brastel {

namespace {

constexpr float NAME_GONE = 2.5f, NAME_CLEAR = 5;  // units between two runners
constexpr float BODY_FAINT = 1, BODY_CLEAR = 2;
constexpr float BODY_ALPHA = 0.6f, FAINT_ALPHA = 0.15f;

Vector2 PlaceOf(const CharacterEntityView& rival) { return rival.Get<CharacterEntity>()->pos; }

// A name at 3.75 units lies halfway between 2.5 and 5 and gets 0.5.
float Clearness(float distance, float from, float to) {
    return std::clamp((distance - from) / (to - from), 0.0f, 1.0f);
}

}

void KeepRivalsClear(
    const CharacterEntity* own, std::span<CharacterEntityView* const> rivals, bool keepsNames) {
    const auto distanceToOwn = [&](const CharacterEntityView& rival) {
        // Without a player all rivals tie at a distance that leaves bodies at BODY_ALPHA, and
        // their order decides between names.
        return own ? (PlaceOf(rival) - own->pos).Length() : NAME_CLEAR;
    };
    for (size_t n = 0; n < rivals.size(); ++n) {
        const float distance = distanceToOwn(*rivals[n]);
        float nearest = keepsNames ? NAME_CLEAR : distance;
        // Of two names the nearer one stays, or else the first.
        for (size_t other = 0; other < rivals.size(); ++other) {
            const float others = distanceToOwn(*rivals[other]);
            // Of rivals 3 and 4 units from the player and 1 apart, the farther loses its name; the
            // nearer ignores it and gets 0.2.
            if (other == n || others > distance || (others == distance && other > n)) continue;
            nearest = std::min(nearest, (PlaceOf(*rivals[n]) - PlaceOf(*rivals[other])).Length());
        }
        const float body = Clearness(distance, BODY_FAINT, BODY_CLEAR);
        rivals[n]->Fade(
            Clearness(nearest, NAME_GONE, NAME_CLEAR), FAINT_ALPHA + (BODY_ALPHA - FAINT_ALPHA) * body);
    }
}

}
