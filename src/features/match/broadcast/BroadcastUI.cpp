/*
 * Draws what surrounds the pictures of a broadcast and keeps it in step with the race. Open takes
 * the screen that Update and Back later ask for the time and the way out, and fills the score,
 * countries and rankings. PlaceRacers gives each racer a frame and remembers the note above it by
 * player id, which ShowLeader looks up when UpdateTeamRaceUI reports a new state of the race.
 */
#include "src/features/match/broadcast/BroadcastUI.h"

#include "engine/draw/RichText.h"
#include "src/client/audio/Audio.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/features/match/broadcast/BroadcastScreen.h"
#include "src/features/match/broadcast/Tournament.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(BroadcastUI)
REGISTER_COMPONENT(BroadcastTeamReference)

void BroadcastUI::OnCreate() {
    teamRanking.emplace(
        *this, *teamRankingLayoutSorter->object, *teamRankingLayoutSorter,
        [](const TeamRaceTeamItemData& team) { return team.id; });
}

void BroadcastUI::Open(BroadcastScreen& screen) {
    // Set before anything else, since UpdateTimerUI below reads the offset of the clock from it.
    broadcastScreen = &screen;
    BaseUI::Open();
    ShowScore();
    // ShowTeamRaceFinished hides this parent, so a page opened again after a race has to bring it
    // back.
    timerLabel->object->Parent()->SetActive(true);
    UpdateTimerUI();
    statusAnimController->object->SetActive(false);
    const LocalData& data = LocalData::Instance();
    const Country countries[] = {data.zptTeam1, data.zptTeam2};
    // Stops at the shorter of both lists, so a layout with fewer than two sides is filled as far
    // as it goes.
    for (size_t n = 0; n < teamReferences.size() && n < std::size(countries); ++n) {
        const BroadcastTeamReference& team = *teamReferences[n];
        Tournament::ShowCountry(*team.countryLabel, *team.flagIcon, countries[n]);
    }
    const auto& race = Context::Instance()->teamRace;
    // Without a race both rankings are emptied, so that no rows of an earlier one remain.
    playerRanking->Set(race ? Standings::Of(*race) : Standings::Rows());
    teamRanking->Set(race ? TeamRaceTeamItemData::Of(*race) : std::vector<TeamRaceTeamItemData>());
}

void BroadcastUI::Close(std::function<void()> callback) {
    BaseUI::Close(std::move(callback));
    // PlaceRacers only adds to or overwrites the notes; without clearing them here, a racer of the
    // last race would keep a note that may now belong to another.
    for (const auto& [playerId, note] : notes) note->Hide();
    notes.clear();
}

// Fewer racers have larger pictures.
std::vector<BroadcastUI::PlacedRacer> BroadcastUI::PlaceRacers() {
    std::vector<PlacedRacer> placed;
    const auto& race = Context::Instance()->teamRace;
    for (size_t n = 0; n < teamReferences.size(); ++n) {
        const BroadcastTeamReference& side = *teamReferences[n];
        // Side n shows team n of the race, while its country comes from the local data by the same
        // index, so both orders have to agree.
        const TeamRaceTeam* team = race && n < race->teams.size() ? &race->teams[n] : nullptr;
        for (size_t slot = 0; slot < side.transforms.size(); ++slot) {
            // With two players and three places, places 0 and 1 are taken and place 2 is switched
            // off. Players beyond the last place get no picture.
            const bool isTaken = team && slot < team->players.size();
            side.transforms[slot]->object->SetActive(isTaken);
            if (!isTaken) continue;
            const TeamRacePlayer& player = team->players[slot];
            side.displayNameLabels[slot]->SetText(player.displayName);
            notes[player.playerId] = side.slideToasts[slot];
            placed.push_back({player, side.transforms[slot].Get()});
        }
    }
    // Switching places on and off changes the layout; it is brought up to date before the caller
    // gets the frames.
    Get<Rectangle>()->UpdateLayout();
    return placed;
}

// --- The race ---------------------------------------------------------------------------------------------

void BroadcastUI::Update() {
    if (IsOpen() && broadcastScreen->Running) UpdateTimerUI();
}

void BroadcastUI::UpdateTimerUI() {
    timerLabel->SetText(MatchTexts::RemainingTime(broadcastScreen->TimerOffset));
}

void BroadcastUI::ShowScore() {
    const LocalData& data = LocalData::Instance();
    scoreLabel->SetText(std::to_string(data.zptTeam1Score) + " - " + std::to_string(data.zptTeam2Score));
}

void BroadcastUI::ShowTeamRaceFinished() {
    timerLabel->object->Parent()->SetActive(false);  // with its icon
    statusLabel->SetText(Localization::Get("race_complete"));
    statusAnimController->PlayAnimation("Show");
}

void BroadcastUI::UpdateTeamRaceUI(const TeamRace& race, const TeamRace* prevRace) {
    playerRanking->Follow(Standings::Of(race));
    teamRanking->Update(TeamRaceTeamItemData::Of(race));
    ShowScore();  // the last update has changed it
    if (prevRace && race.state == TeamRaceState::RUNNING) ShowLeader(race, *prevRace);
}

// Over the picture of whoever has taken the lead.
void BroadcastUI::ShowLeader(const TeamRace& race, const TeamRace& prevRace) {
    const Player *leader = FindLeader(race), *previous = FindLeader(prevRace);
    // Nothing is shown while the same player leads. If nobody led before, the first leader counts
    // as a change.
    if (!leader || (previous && previous->playerId == leader->playerId)) return;
    auto note = notes.find(leader->playerId);
    // A leader for whom there was no place has no picture to put the note over.
    if (note == notes.end()) return;
    // The name is the player's own text, so its tags are escaped before it goes into the message.
    note->second->Show({Localization::Get("top_player_change", EscapeTags(leader->displayName)), [this] {
                            Audio::PlaySound(positionChangeAudioPreset);
                        }});
}

void BroadcastUI::Back() {
    if (!IsOpen()) return;
    // Holds the screen itself rather than this page, as a lobby calls it only once leaving has
    // been agreed to.
    auto end = [screen = broadcastScreen] { screen->EndPracticeSession(); };
    Context::Instance()->origin == ContextOrigin::LOBBY ? broadcastScreen->lobbyGame.AskToLeave(end) : end();
}

}
