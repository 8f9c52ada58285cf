/*
 * Looks up in one table whether an origin is a practice and which origin a replay opened from it
 * gets.
 */
#include "src/features/match/PracticePlaces.h"

#include "src/client/session/Context.h"
#include "src/shared/core/Find.h"

namespace Brastel::PracticePlaces {

namespace {

using enum ContextOrigin;

struct Place {
    ContextOrigin origin, replayOrigin;
    bool isPractice = true;
};
// Rows without a third value are practices: LOBBY is one and RANKED isn't, though replays from
// both get ONLINE_GAME.
constexpr Place PLACES[] = {
    {RANKED, ONLINE_GAME, false},
    {EVENT, ONLINE_GAME, false},
    {LOBBY, ONLINE_GAME},
    {PRACTICE, PRACTICE_GAME},
    {LEVEL_BROWSER, LEVEL_BROWSER_GAME},
    {PROFILE, PROFILE_GAME},
    {PROFILE_RANKED, PROFILE_RANKED_GAME},
    {PRACTICE_CUP_LEVEL, PRACTICE_CUP_LEVEL_GAME},
    {SUBMISSION, SUBMISSION_GAME, false},
    {DAILY_SUBMISSION, DAILY_SUBMISSION_GAME, false},
    {CLUB_LEAGUE, CLUB_LEAGUE_GAME},
    {EDITOR, EDITOR_GAME, false},
    {BROADCAST_LEVELS, BROADCAST_LEVELS_GAME, false}};

// Null when no row has the origin, which both callers check.
const Place* FindPlace(ContextOrigin origin) { return FindBy(PLACES, &Place::origin, origin); }

}

bool IsPractice(ContextOrigin origin) {
    const Place* place = FindPlace(origin);
    return place && place->isPractice;
}

ContextOrigin GetReplayOrigin(ContextOrigin origin) {
    const Place* place = FindPlace(origin);
    // An origin without a row is no practice, yet its replays get PRACTICE_GAME.
    return place ? place->replayOrigin : PRACTICE_GAME;
}

}
