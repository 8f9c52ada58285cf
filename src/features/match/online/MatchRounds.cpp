/*
 * Leads the game screen through the stages of rounds races and cups. EnterRound and EnterCupStage
 * read the state of the current record and either start play, through the shared StartRound, or
 * end the running stage and open the page with its result. isMusicOver is set by the ends of
 * stages and makes the next start play the level's music again. The rest serves cups alone: whom
 * to watch, which were joined, and the player's result.
 */
#include "src/features/match/online/MatchRounds.h"

#include "src/client/local/LocalData.h"
#include "src/client/render/GameCamera.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchPages.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/RaceEnd.h"
#include "src/features/match/online/SnapshotSender.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/RoundsRace.h"

namespace Brastel {

REGISTER_COMPONENT(MatchRounds)

namespace {

constexpr float RESULT_BLUR_RATE = 10;

}

void MatchRounds::StartRound() {
    CloseMatchPages();
    gameScreen->OpenDisplay();
    // Ghosts of the last round go before play begins, or they would stand in the new one.
    match->ghosts->DestroyAll();
    match->snapshots->DropFrame();
    gameScreen->BeginToPlay();
    PlayMusicAgain();
}

// After that of a result.
void MatchRounds::PlayMusicAgain() {
    // The flag is cleared as it is read. If the preparation of a round has started the music
    // again, StartRound leaves it playing.
    if (std::exchange(isMusicOver, false)) gameScreen->PlayLevelMusic();
}

// --- Rounds races -----------------------------------------------------------------------------------------

void MatchRounds::EnterRound() {
    const RoundsRace& race = *Context::Instance()->roundsRace;
    switch (race.state) {
        case RoundsRaceState::ROUND_STARTING:
            // Before round 1 there is nothing to prepare. ROUND itself starts whatever the number.
            if (race.round < 1) return;
            PrepareRoundsRaceRound();
            if (match->IsSpectator()) return;
            match->spectating->FollowOwnCharacter();
            return gameScreen->gameCamera->SnapToTarget();
        case RoundsRaceState::ROUND:
            StartRound();
            if (!match->IsSpectator()) match->spectating->FollowOwnCharacter();
            return;
        case RoundsRaceState::ROUND_END:
        case RoundsRaceState::ENDED:
            // The closing animation needs a running game. Who arrives later gets the page at once.
            if (gameScreen->Running) EndRoundsRaceRound();
            isMusicOver = true;
            OpenMatchPage<RoundsRaceRoundFinishedUIBase>();
            Dialogs::Get<GameUI>().Close();
            if (race.state != RoundsRaceState::ENDED) return;
            // After the last round the same page stays and is told that the whole race is over.
            if (auto* page = Dialogs::FindOpen<RoundsRaceRoundFinishedUIBase>()) page->ShowEndRace(race);
            return;
        case RoundsRaceState::STARTING:
        case RoundsRaceState::CANCELED:
            return;
    }
}

void MatchRounds::PrepareRoundsRaceRound() {
    CloseMatchPages();
    gameScreen->OpenDisplay();
    Dialogs::Get<GameUI>().ShowRoundsRaceRoundStarting();
    match->ghosts->DestroyAll();
    gameScreen->Running = false;
    // The game is stopped before it is reset, and the renderer follows the game.
    gameScreen->game->ResetState(true);
    gameScreen->gameRenderer->ResetState();
    PlayMusicAgain();
}

bool MatchRounds::HaveAllEnded() const {
    // The dead count as ended, and the own player is asked about as well. For an empty list of
    // players this is true.
    return std::ranges::all_of(MatchRecord::GetPlayers(*Context::Instance()), [this](const Player& player) {
        return match->ghosts->IsPlayerEnded(player.playerId) || match->ghosts->IsPlayerDead(player.playerId);
    });
}

void MatchRounds::EndRoundsRaceRound() {
    isMusicOver = true;
    Log::Info("start end of rounds race round animation");
    match->end->EndStage(RunEnd::FINISHED_OR_RESTARTED, match->end->countdownEndedAudioPreset);
    Dialogs::Get<GameUI>().ShowRoundsRaceRoundFinished();
    gameScreen->gameCamera->EndAnimation();
    gameScreen->gameCamera->SetBlurRefreshRate(RESULT_BLUR_RATE);
}

// --- Cups -------------------------------------------------------------------------------------------------

void MatchRounds::EnterCupStage() {
    const Cup& cup = *Context::Instance()->cup;
    if (MatchRecord::GetPhase(*Context::Instance()) == MatchPhase::RUNNING) {
        // Whoever is out stays with the last result, until they want to watch or to go.
        if (cup.IsPlayingOrSpectating()) return StartRound();
        // Who is out during the qualification keeps what is on the screen. In a running round they
        // go on to the result below.
        if (cup.state == CupState::QUALIFICATION) return;
    }
    if (gameScreen->Running) EndCupStage();
    isMusicOver = true;
    auto* qualification = Dialogs::FindOpen<CupQualificationFinishedUIBase>();
    if (qualification && cup.state == CupState::ENDED) {
        qualification->Close();  // no round is left for it to announce
        qualification = nullptr;
    }
    if (cup.state == CupState::QUALIFICATION_END) {
        // An open qualification page otherwise keeps the round's page from opening, unless the cup
        // has ended and it was closed above.
        OpenMatchPage<CupQualificationFinishedUIBase>();
    } else if (!qualification) {
        // Whoever has stayed with an earlier round sees how all has ended.
        auto* page = Dialogs::FindOpen<CupRoundFinishedUIBase>();
        const bool wasOver = std::exchange(isCupOver, cup.IsDivisionEnded());
        // OpenMatchPage leaves an open page as it is, so it must be closed to be filled anew. This
        // happens once, when the division goes from running to ended; on the next call wasOver is
        // true and the page stays.
        if (page && isCupOver && !wasOver) page->Close();
        OpenMatchPage<CupRoundFinishedUIBase>();
    }
    Dialogs::Get<GameUI>().Close();
}

void MatchRounds::EndCupStage() {
    isMusicOver = true;
    // Relies on the order of the states: the qualification and its end come before those of the
    // rounds.
    const bool isQualification = Context::Instance()->cup->state <= CupState::QUALIFICATION_END;
    Log::Info(
        isQualification ? "start end of cup qualification animation" : "start end of cup round animation");
    match->end->EndStage(RunEnd::FINISHED_OR_RESTARTED, match->end->countdownEndedAudioPreset);
    auto& display = Dialogs::Get<GameUI>();
    isQualification ? display.ShowCupQualificationFinished() : display.ShowCupRoundFinished();
    gameScreen->gameCamera->EndAnimation();
    gameScreen->gameCamera->SetBlurRefreshRate(RESULT_BLUR_RATE);
    // Here the ghosts go with the stage; after a round of a rounds race they stay until the next
    // is prepared.
    match->ghosts->DestroyAll();
}

void MatchRounds::ShowSpectatedPlayer() {
    // The own character and the camera's hold on it go before the watched player is taken over.
    gameScreen->RemoveCharacter();
    gameScreen->gameCamera->StopFollow();
    gameScreen->gameCamera->SetCharacter(nullptr);
    match->ghosts->DestroyAll();
    match->spectating->TakeCupPlayer();
}

void MatchRounds::RememberCup() {
    LocalData& data = LocalData::Instance();
    const std::string& id = Context::Instance()->cup->id;
    // Each cup is listed once, and the file is written only when one is added.
    if (Contains(data.participatedCupIds, id)) return;
    data.participatedCupIds.push_back(id);
    LocalData::Save();
}

// The record tells the winners again and again. It names the division that one watches, which may be another.
void MatchRounds::ApplyCupResult() {
    const Cup& cup = *Context::Instance()->cup;
    // An empty list returns before the flag is touched, so the first record that has winners is
    // the one that counts. The flag is then set even if the player isn't among them.
    if (cup.winners.IsEmpty() || std::exchange(cupResultProcessed, true)) return;
    const CupPlayer* own = nullptr;
    for (const auto& [division, winners] : cup.winners) {
        // Looks through the winners of every division and keeps the first entry with the own
        // number.
        if (!own) own = FindBy(winners, &CupPlayer::playerId, Context::Instance()->playerId);
    }
    if (!own) return;
    if (own->result) {
        Session().ProcessCupResult(*own->result);
    } else {
        Log::Error("Cup result is null eventId=" + cup.id);
    }
}

}
