// The practice ghost, a recorded run beside the own one, and what leads away from practice.
#include "engine/object/Runtime.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

namespace {

using enum ContextOrigin;

// Where players practise, and the origin of a replay that is opened from there.
struct PracticePlace {
    ContextOrigin origin, replayOrigin;
    bool isPractice = true;
};
constexpr PracticePlace PLACES[] = {{RANKED, ONLINE_GAME, false},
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

const PracticePlace* FindPlace(ContextOrigin origin) {
    return FindBy(PLACES, &PracticePlace::origin, origin);
}

Analytics::Parameters DescribeLevel(const LevelData& level) {
    return {{"level_id", level.id},
            {"stock_level_name", GetCatalogues().levels.Find(level.id) ? level.levelName : ""}};
}

}

void GameScreen::EndPracticeSession() {
    const ContextOrigin origin = Context::Instance()->origin;
    if (origin == ContextOrigin::NONE) return Log::Info("skipping end practice session with no origin");
    if (std::exchange(isLeaving, true)) return;
    const PracticePlace* place = FindPlace(origin);
    if (place && place->isPractice && !(origin == ContextOrigin::PRACTICE && IsTutorial())) {
        const double seconds = GetClock().realTime - levelStartTime;
        Log::Info("end practice session levelId=" + LevelData->id + " timeSpent=" + std::to_string(seconds));
        Analytics::Parameters parameters = DescribeLevel(*LevelData);
        parameters.emplace_back("origin", Json(origin));
        parameters.emplace_back("time_spent", seconds);
        Analytics::LogEvent(Analytics::EVENT_END_PRACTICE_SESSION, parameters);
    } else {
        Log::Error("invalid call to end practice session: origin " + std::string(EnumName(origin)));
    }
    Screens::Instance().OpenMenu();
}

std::shared_ptr<Context> GameScreen::GetReplayContext() const {
    const PracticePlace* place = FindPlace(Context::Instance()->origin);
    auto context = std::make_shared<Context>();
    context->origin = place ? place->replayOrigin : ContextOrigin::PRACTICE_GAME;
    return context;
}

// --- The ghost --------------------------------------------------------------------------------------------

void GameScreen::SetPracticeGhostRun(std::shared_ptr<RunData> runData) {
    if (!recording || !runData) return;
    if (PracticeGhost && PracticeGhost->runData->id == runData->id) return;
    Log::Info("loading practice ghost run");
    DisablePracticeGhost();
    try {
        PracticeGhost =
            std::make_unique<Brastel::PracticeGhost>(std::move(runData), *gameRenderer, CharacterTileData);
    } catch (...) {
        ErrorHandler::ShowReplayError(std::current_exception());
    }
    Analytics::LogEvent(Analytics::EVENT_SET_PRACTICE_GHOST, DescribeLevel(*LevelData));
    Restart();
}

void GameScreen::DisablePracticeGhost() { PracticeGhost = nullptr; }

void GameScreen::RewindPracticeGhost() {
    TryGhost([this] { PracticeGhost->Rewind(recording->Bases); });
}

void GameScreen::MovePracticeGhost() {
    TryGhost([this] { PracticeGhost->Step(recording->Bases); });
}

// One that can't be read on is gone, with a word, rather than failing in every step.
void GameScreen::TryGhost(const std::function<void()>& work) {
    if (!PracticeGhost) return;
    try {
        work();
    } catch (...) {
        ErrorHandler::ShowReplayError(std::current_exception());
        DisablePracticeGhost();
    }
}

}
