// What a match adds to the interface of a run: the player's place among the others, a new leader, and how it
// ends.
#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Practice.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// Places count from zero, so the leader is whoever stands at position 0. The lambda keeps the
// first hit, and null comes back when nobody holds that place. The pointer leads into the record
// and is good only as long as that record lives.
template <class Record>
const Player* FindLeader(const Record& record) {
    const Player* leader = nullptr;
    ForEachPlayer(record, [&](const auto& player) {
        if (!leader && player.position == 0) leader = &player;
    });
    return leader;
}
// For a Cup this plain overload wins over the template, so ShowNewLeader serves cups unchanged
// while only `topPlayers` is searched.
const Player* FindLeader(const Cup& cup) { return FindBy(cup.topPlayers, &CupPlayer::position, 0); }

}

void GameUI::ShowPosition(int position, int total) {
    // A negative position means that the place isn't known and reads "--". Position 2 of 12
    // becomes "3/12", with the slash and the total in smaller type.
    positionLabel->SetText((position < 0 ? "--" : std::to_string(position + 1)) + "<size=60%>/" +
                           std::to_string(total) + "</size>");
}

template <class Record>
void GameUI::ShowPositionIn(const Record& record) {
    const Context& context = *Context::Instance();
    // A spectator sees the place of whoever is followed, everybody else their own.
    const int followed =
        context.spectator ? gameScreen->match->spectating->FollowedPlayerId : context.playerId;
    // The position stays -1 if nobody in the record has the wanted id, as when the followed id is
    // 0 for the free camera and no player carries it. The total is counted along the way.
    int position = -1, total = 0;
    ForEachPlayer(record, [&](const auto& player) {
        ++total;
        if (player.playerId == followed) position = player.position;
    });
    ShowPosition(position, total);
}

template <class Record>
void GameUI::ShowNewLeader(const Record& record, const Record& prevRecord) {
    const Player *leader = FindLeader(record), *previous = FindLeader(prevRecord);
    // Leaders are compared by id because the two records hold separate player objects. If the
    // earlier record had no leader, the first one to appear counts as new.
    if (!leader || (previous && previous->playerId == leader->playerId)) return;
    slideToast->Show({Localization::Get("top_player_change", leader->displayName),
                      [this] { Audio::PlaySound(positionChangeAudioPreset); }});
}

void GameUI::UpdatePracticeUI(const Practice& practice, const Practice* prevPractice) {
    ShowPositionIn(practice);
    // UpdatePositionUI hands over no previous record, so a mere refresh of the label announces
    // nobody.
    if (prevPractice) ShowNewLeader(practice, *prevPractice);
}

void GameUI::UpdateRaceUI(const Race& race, const Race* prevRace) {
    ShowPositionIn(race);
    // A change at the top is announced only while the race runs; the place itself is renewed in
    // every state.
    if (prevRace && race.state == RaceState::RUNNING) ShowNewLeader(race, *prevRace);
}

void GameUI::UpdateTeamRaceUI(const TeamRace& race, const TeamRace* prevRace) {
    ShowPositionIn(race);
    if (prevRace && race.state == TeamRaceState::RUNNING) ShowNewLeader(race, *prevRace);
}

void GameUI::UpdateTeamSurvivalRaceUI(const TeamSurvivalRace& race, const TeamSurvivalRace*) {
    // There is no place to show here, only how many players the record holds, so the previous
    // record isn't needed.
    positionLabel->SetText(std::to_string(race.players.size()));
}

void GameUI::UpdateRoundsRaceUI(const RoundsRace& race, const RoundsRace*) { ShowPositionIn(race); }

void GameUI::UpdateCupUI(const Cup& cup, const Cup* prevCup) {
    // `spectateInfo` is a copy, so its position has to be renewed from each new record before it
    // is shown. Somebody who is no longer in the list keeps the last known position.
    if (spectateInfo) {
        auto* known = FindBy(cup.spectateList, &CupPlayerSpectateInfo::playerId, spectateInfo->playerId);
        if (known) spectateInfo->position = known->position;
    }
    ShowPosition(spectateInfo ? spectateInfo->position : cup.position, cup.playerCount);
    const bool isRace = cup.state == CupState::QUALIFICATION || cup.state == CupState::ROUND;
    const bool isSeen = cup.IsPlayingOrSpectating();  // else the last result lies over it
    // Coming out of QUALIFICATION_END is left out, so a leader who differs across that change
    // isn't announced.
    if (prevCup && isRace && isSeen && prevCup->state != CupState::QUALIFICATION_END)
        ShowNewLeader(cup, *prevCup);
}

void GameUI::UpdatePositionUI() {
    const Context& context = *Context::Instance();
    // Each mode keeps its record in a field of its own, which is checked before it is
    // dereferenced.
    switch (MatchSession::Mode()) {
        case GameMode::PRACTICE:
            if (context.practice) UpdatePracticeUI(*context.practice);
            break;
        case GameMode::RACE:
            if (context.race) UpdateRaceUI(*context.race);
            break;
        case GameMode::TEAM_RACE:
            if (context.teamRace) UpdateTeamRaceUI(*context.teamRace);
            break;
        case GameMode::TEAM_SURVIVAL_RACE:
            if (context.teamSurvivalRace) UpdateTeamSurvivalRaceUI(*context.teamSurvivalRace);
            break;
        case GameMode::ROUNDS_RACE:
            if (context.roundsRace) UpdateRoundsRaceUI(*context.roundsRace);
            break;
        case GameMode::CUP:
            if (context.cup) UpdateCupUI(*context.cup);
            break;
    }
}

// --- The ends of races and rounds -------------------------------------------------------------------------

void GameUI::HideRun() {
    clock->Hide();
    // The parent goes, not just the label, so that whatever surrounds the time disappears with it.
    timerLabel->object->Parent()->SetActive(false);
    for (const auto& element :
         {speedLabel->object, restartButton.Get(), restartHintButton.Get(), changeDirectionGo.Get()}) {
        element->SetActive(false);
    }
}

void GameUI::ShowStatus(const std::string& text) {
    HideRun();
    statusLabel->SetText(text);
    statusAnimController->PlayAnimation("Show");
}

void GameUI::ShowRaceFinished() { ShowStatus(Localization::Get("race_complete")); }

void GameUI::ShowTeamRaceFinished() { ShowStatus(Localization::Get("race_complete")); }

void GameUI::ShowTeamSurvivalRaceFinished() {
    // ENDED is the state of a team that made it; in any other state the team counts as eliminated.
    // The context must hold a `teamSurvivalRace` here, as it is read unchecked.
    const bool isWon = Context::Instance()->teamSurvivalRace->state == TeamSurvivalRaceState::ENDED;
    ShowStatus(Localization::Get(isWon ? "race_complete" : "eliminated"));
}

void GameUI::ShowTeamSurvivalRaceEliminated() { ShowStatus(Localization::Get("eliminated")); }

void GameUI::ShowRoundsRaceRoundStarting() {
    HideRun();
    // Takes away the status that the end of the previous round put up.
    statusAnimController->object->SetActive(false);
}

void GameUI::ShowRoundsRaceRoundFinished() {
    // Rounds count from zero: round 0 is announced as 1.
    ShowStatus(Localization::Get("round_x_complete", Context::Instance()->roundsRace->round + 1));
}

void GameUI::ShowCupQualificationFinished() { ShowStatus(Localization::Get("qualification_complete")); }

void GameUI::ShowCupRoundFinished() {
    const int round = Context::Instance()->cup->round;
    // A negative round stands for the end of the whole cup; otherwise round 2 reads as 3.
    ShowStatus(round < 0 ? Localization::Get("cup_ended") : Localization::Get("round_x_complete", round + 1));
}

void GameUI::ShowWaitingForTeam() { ShowStatus(Localization::Get("waiting_for_teammates")); }

// Only the text changes, without HideRun or the animation, so this counts on a status that is
// already showing.
void GameUI::ShowWaitingForResult() { statusLabel->SetText(Localization::Get("waiting_for_result")); }

}
