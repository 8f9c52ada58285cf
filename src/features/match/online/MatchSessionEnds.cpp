// When a stage of a match is over, by the server's word or by the own clock, and how races end: the banner,
// the wait for the result, and the change to its page.
#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/online/MatchPages.h"
#include "src/features/match/online/MatchSession.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

namespace {

// The banner stands for 3 seconds after the zoom of the camera. If a race has no result by then, 1
// second more goes by before the display says that it is waiting.
constexpr double BANNER_DURATION = 3, RESULT_PATIENCE = 1;  // seconds

MatchPhase Phase() { return MatchRecord::GetPhase(*Context::Instance()); }

}

// --- Time is up -------------------------------------------------------------------------------------------

// Only while the own game runs: whatever ends it here stops it, so nothing ends twice.
void MatchSession::CheckStage() {
    const MatchPhase phase = Phase();
    // A canceled match needs no clock and no mode. Running goes to false first, which keeps later
    // frames from canceling it once more.
    if (phase == MatchPhase::CANCELED) {
        gameScreen->Running = false;
        return Cancel();
    }
    const bool isOver = stageClock.IsOver(TimerOffset, endCountdownStepAudioPreset);
    switch (Mode()) {
        case GameMode::PRACTICE:
            return;
        case GameMode::RACE:
        case GameMode::TEAM_RACE:
            if (isOver) Run(EndRace());
            return;
        case GameMode::TEAM_SURVIVAL_RACE:
            if (isOver) Run(EndTeamSurvivalRace());
            return;
        case GameMode::ROUNDS_RACE:
            // Both ways to end a round count only while the record says RUNNING, so the pause
            // after it can't end it again.
            if (phase == MatchPhase::RUNNING && (isOver || HaveAllEnded())) EndRoundsRaceRound();
            return;
        case GameMode::CUP:
            if (phase == MatchPhase::RUNNING && isOver) EndCupStage();
            return;
    }
}

bool MatchSession::HaveAllEnded() const {
    // Needs the record of the rounds race. One player who has neither ended nor died is enough for
    // false; with no players at all the answer is true.
    for (const RoundsRaceTeam& team : Context::Instance()->roundsRace->teams) {
        for (const RoundsRacePlayer& player : team.players) {
            if (!IsPlayerEnded(player.playerId) && !IsPlayerDead(player.playerId)) return false;
        }
    }
    return true;
}

// The picture stands still, with nothing over it but the display.
void MatchSession::EndStage(RunEnd end, const std::shared_ptr<const AudioPreset>& sound) {
    // The run is closed before Running is cleared and the camera let go, so it is finished while
    // the game is still in its playing state.
    gameScreen->FinalizeRun(end);
    // Brings time back to normal speed, in case the game was slowed or sped up when the stage
    // ended.
    GetClock().SetTimeScale(1);
    Audio::StopMusic();
    isMusicOver = true;
    Audio::PlaySound(sound);
    gameScreen->Running = false;
    CloseMatchPages();
    gameScreen->OpenDisplay();
    gameScreen->gameCamera->StopFollow();
}

// --- Races ------------------------------------------------------------------------------------------------

Routine MatchSession::EndRace() {
    // Settled once at the start, as the routine goes on for seconds and its last step needs the
    // same answer.
    const bool isTeamRace = Mode() == GameMode::TEAM_RACE;
    Log::Info(isTeamRace ? "start end of team race animation" : "start end of race animation");
    EndStage(RunEnd::RACE_OVER, countdownEndedAudioPreset);
    auto& display = Dialogs::Get<GameUI>();
    isTeamRace ? display.ShowTeamRaceFinished() : display.ShowRaceFinished();
    RoutineHandle zoom = gameScreen->gameCamera->EndAnimation();
    co_await zoom;
    co_await RealSeconds(BANNER_DURATION);
    // Measured in real time. A result that is there already skips both waits; one that comes
    // within the second spares the player a message that would only flash up.
    const double latest = GetClock().realTime + RESULT_PATIENCE;
    while (Phase() == MatchPhase::RUNNING && GetClock().realTime < latest) co_await NextFrame();
    // From here on there is no limit: the routine waits until the record leaves RUNNING.
    if (Phase() == MatchPhase::RUNNING) display.ShowWaitingForResult();
    while (Phase() == MatchPhase::RUNNING) co_await NextFrame();
    // The routine has to look for this itself, because CheckStage isn't asked any more once
    // Running is false.
    if (Phase() == MatchPhase::CANCELED) {
        Cancel();
        co_return;
    }
    ApplyRaceResult();
    Routine results = ShowResults([isTeamRace] {
        if (isTeamRace) return OpenMatchPage<TeamRaceFinishedUIBase>();
        Dialogs::Get<RaceFinishedUIBase>().Open(true);
    });
    co_await std::move(results);
}

void MatchSession::ApplyRaceResult() {
    const Context& context = *Context::Instance();
    // Without a record in context.race, or without the own player in it, there is nothing to
    // enter.
    const RacePlayer* own = context.race ? context.race->GetPlayerWithId(context.playerId) : nullptr;
    if (!own) return;
    DataController& data = DataController::Instance();
    // At most one result is entered. The ordinary one goes first, and a player with neither leaves
    // the data as it is.
    if (own->result) {
        data.ProcessRaceResult(own->position, *own->result);
    } else if (own->competitive1v1EventResult) {
        data.ProcessCompetitive1v1RaceResult(own->position, *own->competitive1v1EventResult);
    }
}

Routine MatchSession::EndTeamSurvivalRace() {
    Log::Info("start end of team survival race animation");
    const std::shared_ptr<TeamSurvivalRace> race = Context::Instance()->teamSurvivalRace;
    // Only ENDED counts as won and gets the sound of victory; in any other state the team has been
    // eliminated.
    const bool isWon = race->state == TeamSurvivalRaceState::ENDED;
    EndStage(RunEnd::TEAM_SURVIVAL_RACE_OVER, isWon ? victoryAudioPreset : eliminatedAudioPreset);
    Dialogs::Get<GameUI>().ShowTeamSurvivalRaceFinished();
    RoutineHandle zoom = gameScreen->gameCamera->EndAnimation();
    co_await zoom;
    co_await RealSeconds(BANNER_DURATION);
    const TeamSurvivalRacePlayer* own = race->GetPlayerWithId(Context::Instance()->playerId);
    if (own && own->result) DataController::Instance().ProcessTeamSurvivalRaceResult(*own->result);
    Routine results = ShowResults([] { OpenMatchPage<TeamSurvivalRaceFinishedUIBase>(); });
    co_await std::move(results);
}

// The game goes behind a curtain.
Routine MatchSession::ShowResults(std::function<void()> open) {
    // The callback is taken by value, so the routine keeps its own copy over the waits, when the
    // caller's temporary may be gone.
    transitionAnimController->PlayAnimation("Show");
    while (transitionAnimController->IsPlaying()) co_await NextFrame();
    // Waits for the curtain to have closed. The game is taken down and the page opened behind it,
    // before it goes up again.
    gameScreen->ShutdownGame(nullptr);
    open();
    transitionAnimController->PlayAnimation("Hide", true);
}

}
