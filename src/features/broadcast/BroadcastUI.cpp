/*
 * Draws the frame around the racers' pictures and tells BroadcastScreen where each picture goes.
 * The screen opens it, asks ShowRacer for a place per racer and passes on each new race record;
 * Update keeps the clock going while the screen is Running. A team's corner is found by its place
 * in `teamReferences`, and within it one slot number serves for the name, the picture and the
 * note.
 */
#include "src/features/broadcast/BroadcastUI.h"

#include "engine/content/Content.h"
#include "engine/text/RichText.h"
#include "src/client/audio/Audio.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/features/broadcast/BroadcastScreen.h"
#include "src/features/match/LeavingLobby.h"
#include "src/features/match/Standings.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/TeamRace.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(BroadcastUI)
REGISTER_COMPONENT(BroadcastTeamReference)

namespace {

// Positions count from 0, so the leader is the first player found with position 0. Null when
// nobody has it.
const TeamRacePlayer* FindLeader(const TeamRace& race) {
    for (const TeamRaceTeam& team : race.teams) {
        if (const TeamRacePlayer* leader = FindBy(team.players, &TeamRacePlayer::position, 0)) return leader;
    }
    return nullptr;
}

}

void BroadcastUI::Open(BroadcastScreen& screen) {
    broadcastScreen = &screen;
    BaseUI::Open();
    const LocalData& data = LocalData::Instance();
    scoreLabel->SetText(std::to_string(data.zptTeam1Score) + " - " + std::to_string(data.zptTeam2Score));
    timerLabel->object->SetActive(true);
    statusAnimController->object->SetActive(false);
    UpdateTimerUI();
    const Country countries[] = {data.zptTeam1, data.zptTeam2};
    // Stops at the shorter of the two lists, so a layout with fewer corners works too. The names
    // are emptied here and filled in by ShowRacer.
    for (size_t n = 0; n < teamReferences.size() && n < std::size(countries); ++n) {
        BroadcastTeamReference& team = *teamReferences[n];
        team.countryLabel->SetText(GetName(countries[n]));
        team.flagIcon->SetSprite(Content::Current().Get<Sprite>(GetSprite(countries[n])));
        for (const auto& label : team.displayNameLabels) label->SetText("");
    }
    const auto& race = Context::Instance()->teamRace;
    playerRanking->Set(race ? Standings::Of(*race) : Standings::Rows());
}

void BroadcastUI::Close(std::function<void()> callback) {
    BaseUI::Close(std::move(callback));
    for (const auto& team : teamReferences) {
        for (const auto& note : team->slideToasts) note->Hide();
    }
}

std::optional<Rect> BroadcastUI::ShowRacer(size_t team, size_t slot, const std::string& displayName) {
    // Without a place BroadcastScreen loads no game for this racer.
    if (team >= teamReferences.size() || slot >= teamReferences[team]->transforms.size()) return {};
    teamReferences[team]->displayNameLabels[slot]->SetText(displayName);
    return teamReferences[team]->transforms[slot]->OnScreen();
}

void BroadcastUI::Update() {
    if (IsOpen() && broadcastScreen && broadcastScreen->Running) UpdateTimerUI();
}

void BroadcastUI::UpdateTimerUI() {
    const auto& race = Context::Instance()->teamRace;
    if (!race) return timerLabel->SetText("");
    // Rounds up to whole seconds, so the clock shows zero only when no time is left: 1 millisecond
    // gives 1 second, 2001 give 3, and 0 stays 0.
    const int64_t seconds = (race->GetRemainingTimeMillis(broadcastScreen->TimerOffset) + 999) / 1000;
    timerLabel->SetText(
        StringUtils::GetTimerStringNoAlloc(seconds * 1000, TimerFormat::ALWAYS_SHOW_MINUTES, false, false));
}

void BroadcastUI::ShowTeamRaceFinished() {
    timerLabel->object->SetActive(false);
    statusAnimController->object->SetActive(true);
    statusAnimController->PlayAnimation("Show");
    statusLabel->SetText(Localization::Get("race_complete"));
}

void BroadcastUI::UpdateTeamRaceUI(const TeamRace& race, const TeamRace* prevRace) {
    playerRanking->Update(Standings::Of(race));
    // The first record has nothing to be compared with.
    if (prevRace && race.state == TeamRaceState::RUNNING) ShowLeader(race, *prevRace);
}

// Over the picture of whoever has taken the lead.
void BroadcastUI::ShowLeader(const TeamRace& race, const TeamRace& prevRace) {
    const TeamRacePlayer *leader = FindLeader(race), *before = FindLeader(prevRace);
    // Quiet while the lead stays with the same player; a first leader, with nobody before him, is
    // announced.
    if (!leader || (before && before->playerId == leader->playerId)) return;
    const TeamRaceTeam* team = race.GetTeamWithId(leader->teamId);
    // Team ids count from 1, so team 2 has place 1. An id of 0 wraps around to a huge number,
    // which the range check below turns away.
    const size_t place = size_t(leader->teamId) - 1;
    if (!team || place >= teamReferences.size()) return;
    const auto& notes = teamReferences[place]->slideToasts;
    // FindBy gives a pointer into the team's players, and its distance from the first one is the
    // slot. This needs the leader to be listed in the team that his teamId names.
    const size_t slot = size_t(FindBy(team->players, &TeamRacePlayer::playerId, leader->playerId) - team->players.data());
    if (slot >= notes.size()) return;
    notes[slot]->Show({Localization::Get("top_player_change", EscapeTags(leader->displayName)),
                       [this] { Audio::PlaySound(positionChangeAudioPreset); }});
}

void BroadcastUI::Back() {
    if (!IsOpen()) return;
    auto end = [screen = broadcastScreen] {
        if (screen) screen->EndPracticeSession();
    };
    // Only a game from a lobby asks first, as there the player can leave the lobby or just end the
    // game.
    if (Context::Instance()->origin != ContextOrigin::LOBBY) return end();
    AskToLeaveLobbyGame([screen = broadcastScreen](auto then) { screen->LeaveLobby(then); }, end);
}

}
