/*
 * Runs the end of a race as one sequence: EndStage halts the game, the banner and the camera's
 * animation play, TakeResult hands the result to the session, and ShowResults swaps the game for
 * the result page. EndRace also waits until the record has left the running phase and may end in a
 * cancellation instead, while EndTeamSurvivalRace goes by the state that the record has at its
 * start. Both rely on TakeResult to count a race once, by its id.
 */
#include "src/features/match/online/RaceEnd.h"

#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/render/GameCamera.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchPages.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/MatchStart.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

REGISTER_COMPONENT(RaceEnd)

namespace {

// The first runs from the end of the camera's animation. The second is how long the record may lag
// behind before the player is told that the result is awaited.
constexpr double BANNER_DURATION = 3, RESULT_PATIENCE = 1;  // seconds

}

// The picture stands still, with nothing over it but the display.
void RaceEnd::EndStage(RunEnd end, const std::shared_ptr<const AudioPreset>& sound) {
    gameScreen->runs.Finalize(end);
    GetClock().SetTimeScale(1);
    Audio::StopMusic();
    Audio::PlaySound(sound);
    gameScreen->Running = false;
    CloseMatchPages();
    gameScreen->OpenDisplay();
    gameScreen->gameCamera->StopFollow();
}

// --- Races ------------------------------------------------------------------------------------------------

Routine RaceEnd::EndRace() {
    const bool isTeamRace = MatchSession::Mode() == GameMode::TEAM_RACE;
    Log::Info(isTeamRace ? "start end of team race animation" : "start end of race animation");
    EndStage(RunEnd::RACE_OVER, countdownEndedAudioPreset);
    auto& display = Dialogs::Get<GameUI>();
    isTeamRace ? display.ShowTeamRaceFinished() : display.ShowRaceFinished();
    RoutineHandle zoom = gameScreen->gameCamera->EndAnimation();
    // The banner's time starts only when the camera has finished, so the two add up.
    co_await zoom;
    co_await RealSeconds(BANNER_DURATION);
    // Both loops wait for the record to leave the running phase: the first in silence for up to a
    // second, the second without a limit and with a notice on the display. A result that comes
    // after 0.4 seconds thus shows no notice.
    const double latest = GetClock().realTime + RESULT_PATIENCE;
    while (MatchRecord::GetPhase() == MatchPhase::RUNNING && GetClock().realTime < latest)
        co_await NextFrame();
    if (MatchRecord::GetPhase() == MatchPhase::RUNNING) display.ShowWaitingForResult();
    while (MatchRecord::GetPhase() == MatchPhase::RUNNING) co_await NextFrame();
    // A canceled race has no result to take and no page to open, so MatchStart takes over from
    // here.
    if (MatchRecord::GetPhase() == MatchPhase::CANCELED) {
        match->start->Cancel();
        co_return;
    }
    TakeResult();
    Routine results = ShowResults([isTeamRace] {
        if (isTeamRace) return OpenMatchPage<TeamRaceFinishedUIBase>();
        Dialogs::Get<RaceFinishedUIBase>().Open(true);
    });
    co_await std::move(results);
}

void RaceEnd::TakeResult() {
    const Context& context = *Context::Instance();
    const std::string id = MatchRecord::GetId(context);
    // The id is stored only if the phase is ENDED, because the first condition stops the
    // evaluation before the exchange. A call that comes too early therefore leaves the result for
    // a later one. After race A, another call for A returns here, and one for race B goes on.
    if (MatchRecord::GetPhase(context) != MatchPhase::ENDED || std::exchange(takenRaceId, id) == id) return;
    DataController& data = Session();
    // Whoever isn't among the players gets null here, and a player may have no result yet; neither
    // reports anything.
    if (const auto* own = context.race ? context.race->GetPlayerWithId(context.playerId) : nullptr) {
        if (own->result) data.ProcessRaceResult(own->position, *own->result);
        if (own->competitive1v1EventResult)
            data.ProcessCompetitive1v1RaceResult(own->position, *own->competitive1v1EventResult);
    }
    const auto& team = context.teamSurvivalRace;
    if (const auto* own = team ? team->GetPlayerWithId(context.playerId) : nullptr) {
        if (own->result) data.ProcessTeamSurvivalRaceResult(*own->result);
    }
}

Routine RaceEnd::EndTeamSurvivalRace() {
    Log::Info("start end of team survival race animation");
    const std::shared_ptr<TeamSurvivalRace> race = Context::Instance()->teamSurvivalRace;
    // ENDED is the won case, and every other state at this point counts as lost. It decides only
    // the sound.
    const bool isWon = race->state == TeamSurvivalRaceState::ENDED;
    EndStage(RunEnd::TEAM_SURVIVAL_RACE_OVER, isWon ? victoryAudioPreset : eliminatedAudioPreset);
    Dialogs::Get<GameUI>().ShowTeamSurvivalRaceFinished();
    RoutineHandle zoom = gameScreen->gameCamera->EndAnimation();
    co_await zoom;
    co_await RealSeconds(BANNER_DURATION);
    TakeResult();
    Routine results = ShowResults([] { OpenMatchPage<TeamSurvivalRaceFinishedUIBase>(); });
    co_await std::move(results);
}

// The game goes behind a curtain.
Routine RaceEnd::ShowResults(std::function<void()> open) {
    // The curtain has to be closed completely before the game is shut down and the page opened, or
    // the player would see the change.
    transitionAnimController->PlayAnimation("Show");
    while (transitionAnimController->IsPlaying()) co_await NextFrame();
    gameScreen->ShutdownGame(nullptr);
    open();
    // Nobody waits for this animation: the routine is over while the curtain still opens above the
    // page.
    transitionAnimController->PlayAnimation("Hide", true);
}

void RaceEnd::ResetState() {
    // If the sequence is broken off between the two animations, the curtain would otherwise stay
    // in front of whatever comes next.
    if (transitionAnimController) transitionAnimController->object->SetActive(false);
}

}
