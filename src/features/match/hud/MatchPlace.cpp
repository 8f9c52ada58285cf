/*
 * Shows the place of the player who is followed, announces a new leader and opens the standings.
 * Records of the match come in through the Show overloads, one for each kind, and an announcement
 * needs the previous record to compare with. Update draws the current record again without a
 * previous one, so it changes the label but announces nobody.
 */
#include "src/features/match/hud/MatchPlace.h"

#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/CurrentRecord.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/core/Find.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(MatchPlace)

namespace {

const Spectating& Watched() { return *GameScreen::Instance().match->spectating; }

// Position 0 is the first place. The templates below call FindLeader for other kinds of record
// too; a cup is searched among its top players.
const Player* FindLeader(const Cup& cup) { return FindBy(cup.topPlayers, &CupPlayer::position, 0); }

}

void MatchPlace::Open() {
    object->SetActive(MatchSession::IsOnline());
    const bool isTeam = MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE;
    positionIconImage->SetSprite(isTeam ? membersSprite : rankingSprite);
    positionLabel->SetText("--");  // until the match is known
    Hide();
}

void MatchPlace::Update() {
    WithCurrentRecord(*Context::Instance(), [this](const auto& record) { Show(record); });
}

void MatchPlace::Hide() { slideToast->Hide(); }

// Positions count from zero and a negative one is unknown: 2 of 8 reads "3/8", -1 of 8 reads
// "--/8", with the total in smaller type.
void MatchPlace::ShowPosition(int position, int total) {
    positionLabel->SetText(
        (position < 0 ? "--" : std::to_string(position + 1)) + "<size=60%>/" + std::to_string(total) +
        "</size>");
}

template <class Record>
void MatchPlace::ShowPositionIn(const Record& record) {
    const Context& context = *Context::Instance();
    const int followed = context.spectator ? Watched().FollowedPlayerId : context.playerId;
    // The position stays -1 if the one followed isn't among the players, for instance before
    // anyone is chosen; the total is counted all the same.
    int position = -1, total = 0;
    ForEachPlayer(record, [&](const auto& player) {
        ++total;
        if (player.playerId == followed) position = player.position;
    });
    ShowPosition(position, total);
}

template <class Record>
void MatchPlace::ShowNewLeader(const Record& record, const Record& previous) {
    const Player *leader = FindLeader(record), *before = FindLeader(previous);
    // Compares players, not their times: a leader who only gets faster isn't announced. If nobody
    // led before, the first to lead is.
    if (!leader || (before && before->playerId == leader->playerId)) return;
    // The sound goes along as a callback, so the toast decides when it is heard.
    slideToast->Show({Localization::Get("top_player_change", leader->displayName), [this] {
                          Audio::PlaySound(positionChangeAudioPreset);
                      }});
}

void MatchPlace::Show(const Practice& practice, const Practice* previous) {
    ShowPositionIn(practice);
    if (previous) ShowNewLeader(practice, *previous);
}

void MatchPlace::Show(const Race& race, const Race* previous) {
    ShowPositionIn(race);
    // Changes at the top are news only while the race runs.
    if (previous && race.state == RaceState::RUNNING) ShowNewLeader(race, *previous);
}

void MatchPlace::Show(const TeamRace& race, const TeamRace* previous) {
    ShowPositionIn(race);
    if (previous && race.state == TeamRaceState::RUNNING) ShowNewLeader(race, *previous);
}

// The members of a team have no places among themselves, so their number is shown, beside the icon
// that Open has chosen.
void MatchPlace::Show(const TeamSurvivalRace& race, const TeamSurvivalRace*) {
    positionLabel->SetText(std::to_string(race.players.size()));
}

void MatchPlace::Show(const RoundsRace& race, const RoundsRace*) { ShowPositionIn(race); }

void MatchPlace::Show(const Cup& cup, const Cup* previous) {
    int position = cup.position;
    if (const auto& watched = Watched().CupChoice) {
        // The list in the record has the newer place of the player watched; if he isn't in it, the
        // place kept with the choice has to do.
        const auto* known = FindBy(cup.spectateList, &CupPlayerSpectateInfo::playerId, watched->playerId);
        position = known ? known->position : watched->position;
    }
    ShowPosition(position, cup.playerCount);
    const bool isRace = cup.state == CupState::QUALIFICATION || cup.state == CupState::ROUND;
    const bool isSeen = cup.IsPlayingOrSpectating();  // else the last result lies over it
    // The first record after the end of the qualification isn't compared, so a different leader
    // there goes unannounced.
    if (previous && isRace && isSeen && previous->state != CupState::QUALIFICATION_END)
        ShowNewLeader(cup, *previous);
}

void MatchPlace::OnClickPositions() {
    // The empty type_identity value only carries the page's type, so each case can name its page
    // in a plain call. A second click closes the page that the first has opened.
    auto toggle = []<class Page>(std::type_identity<Page>) {
        Page* open = Dialogs::FindOpen<Page>();
        open ? open->Close() : Dialogs::Get<Page>().Open();
    };
    switch (MatchSession::Mode()) {
        case GameMode::PRACTICE:
            return toggle(std::type_identity<PracticePositionsUIBase>());
        case GameMode::RACE:
            return toggle(std::type_identity<RacePositionsUIBase>());
        case GameMode::TEAM_RACE:
            return toggle(std::type_identity<TeamRacePositionsUIBase>());
        case GameMode::TEAM_SURVIVAL_RACE:
            return toggle(std::type_identity<TeamSurvivalRacePositionsUIBase>());
        case GameMode::CUP:
            return toggle(std::type_identity<CupPositionsUIBase>());
        case GameMode::ROUNDS_RACE:
            return;  // its standings come after each round
    }
}

}
