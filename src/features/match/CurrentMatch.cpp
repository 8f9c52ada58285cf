/*
 * Answers questions about the current match by first reading the mode from the Context and then
 * going to the one record that belongs to it. A record may not be there yet, and then the answer
 * is an empty list or zero instead of a failure. The rest turns times and names into text, with
 * RemainingTime building on RemainingMillis.
 */
#include "src/features/match/CurrentMatch.h"

#include "engine/text/RichText.h"
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/records/Cup.h"
#include "src/shared/records/Practice.h"
#include "src/shared/records/Race.h"
#include "src/shared/records/RoundsRace.h"
#include "src/shared/records/TeamRace.h"
#include "src/shared/records/TeamSurvivalRace.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel::CurrentMatch {

namespace {

template <class Record>
std::vector<const Player*> PlayersOf(const std::shared_ptr<Record>& record) {
    std::vector<const Player*> players;
    if (!record) return players;
    // Records with teams are flattened team by team; the others hold their players directly. The
    // check is made at compile time, so one function serves both shapes.
    if constexpr (requires { record->teams; }) {
        for (const auto& team : record->teams) {
            for (const auto& player : team.players) players.push_back(&player);
        }
    } else {
        for (const auto& player : record->players) players.push_back(&player);
    }
    return players;
}

}

GameMode Mode() {
    const auto& params = Context::Instance()->gameParams;
    return params ? params->gameMode : GameMode::PRACTICE;
}

std::vector<const Player*> Players() {
    const Context& context = *Context::Instance();
    switch (Mode()) {
        case GameMode::PRACTICE: return PlayersOf(context.practice);
        case GameMode::RACE: return PlayersOf(context.race);
        case GameMode::TEAM_RACE: return PlayersOf(context.teamRace);
        case GameMode::TEAM_SURVIVAL_RACE: return PlayersOf(context.teamSurvivalRace);
        case GameMode::ROUNDS_RACE: return PlayersOf(context.roundsRace);
        case GameMode::CUP: break;
    }
    return {};
}

int64_t RemainingMillis() {
    const Context& context = *Context::Instance();
    const float offset = GameScreen::Instance().match->TimerOffset;
    switch (Mode()) {
        case GameMode::RACE: return context.race ? context.race->GetRemainingTimeMillis(offset) : 0;
        case GameMode::TEAM_RACE:
            return context.teamRace ? context.teamRace->GetRemainingTimeMillis(offset) : 0;
        case GameMode::ROUNDS_RACE:
            return context.roundsRace ? context.roundsRace->GetRemainingTimeMillis(offset) : 0;
        case GameMode::CUP:
            // A cup needs its own params for the time as well, so 0 also comes back when they are
            // of another type.
            if (auto* params = dynamic_cast<const CupGameParams*>(context.gameParams.get()); params && context.cup)
                return context.cup->GetRemainingTimeMillis(*params, offset);
            return 0;
        // PRACTICE and TEAM_SURVIVAL_RACE have no countdown here.
        default: return 0;
    }
}

std::string_view RemainingTime() {
    // Rounding up keeps the last second visible: 64200 ms gives 65 s, shown as 1:05, and 1 ms
    // still gives 1 s; 0 stays 0.
    const int64_t seconds = (RemainingMillis() + 999) / 1000;
    return StringUtils::GetTimerStringNoAlloc(seconds * 1000, TimerFormat::ALWAYS_SHOW_MINUTES, false, false);
}

std::string Duration(int64_t millis) {
    return StringUtils::GetDurationString(TimeSpan::FromSeconds(double(millis) / 1000),
                                          DurationFormat::ABBREVIATION);
}

std::string NextRound(int round, int64_t millis) {
    // round counts from zero and names the one before the break, so 1 leads to round 3.
    return Localization::Get("round_x_starts_in_y", round + 2, Duration(millis));
}

std::string LevelTitle(const LevelData* level, std::string_view authorFormat) {
    if (!level) return "";
    std::string title = EscapeTags(level->levelName);
    if (level->authorDisplayName.empty()) return title;
    std::string author(authorFormat);
    // authorFormat must contain {0}: without it find gives npos and replace throws. The names are
    // escaped, so tags inside them show as plain text.
    author.replace(author.find("{0}"), 3, EscapeTags(level->authorDisplayName));
    return title + "\n<size=75%><color=#B194FF>" + author + "</color></size>";
}

}
