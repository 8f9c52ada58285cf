/*
 * Fills the rows of the rankings and opens the profile of what is tapped. The constructors bring
 * the different records of players and clubs into one form each, with the value already written as
 * text and the league as a LeagueRef. Initialize then copies that data and shows it, and the click
 * handlers use the copy later to find the id. Teams hold a small pool of their own for their
 * users.
 */
#include "src/features/leaderboards/LeaderboardItems.h"

#include "src/client/session/levels/RankedLevelItem.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/Leaderboard.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

REGISTER_COMPONENT(LeaderboardUserItem)
REGISTER_COMPONENT(LeaderboardClubItem)
REGISTER_COMPONENT(Competitive2v2LeaderboardTeamUserItem)
REGISTER_COMPONENT(Competitive2v2LeaderboardTeamItem)
REGISTER_COMPONENT(LeaderboardPrevWinnerItem)

namespace {

// How many places a ranking lists; the tile of one's own row is told this along with the position.
constexpr int LISTED = Constants::LEADERBOARD_ENTRY_COUNT;

// Puts a sprite tag behind the number, so 120 with "trophy" reads as 120, a space and the picture
// of that name.
std::string Count(const std::string& number, const char* sprite) {
    return number + " <sprite name=\"" + sprite + "\">";
}
std::string Count(int number, const char* sprite) { return Count(std::to_string(number), sprite); }

void ShowPlace(PlaceTile& place, int position, bool isOwn) {
    // One's own row can stand outside the listed places, so its tile is set up in another way than
    // those of the list.
    isOwn ? place.InitializeOwn(position, LISTED) : place.Initialize(position);
}

}

void ShowOrHide(Label& label, const std::string& text) {
    label.SetText(text);
    label.object->SetActive(!text.empty());
}

// Trophy leagues are looked up by id, the other two by number. A new kind needs a case here, as
// there is no default.
void LeagueRef::Show(LeagueIcon& icon) const {
    switch (kind) {
        case NONE:
            return icon.object->SetActive(false);
        case TROPHIES:
            return icon.InitializeLeague(id);
        case CLUBS:
            return icon.InitializeClubLeague(num);
        case COMPETITIVE:
            return icon.InitializeCompetitiveLeague(num);
    }
}

// --- Players ----------------------------------------------------------------------------------------------

LeaderboardUserItemData::LeaderboardUserItemData(int position, const LeaderboardUser& user)
    : position(position),
      id(user.id),
      displayName(user.displayName),
      clubName(user.clubName),
      playerIcon(user.playerIcon),
      skin(user.skin),
      league{LeagueRef::TROPHIES, user.league},
      value(Count(user.trophies, "trophy")) {}

// The league is filled in the order of its fields, so the empty id has to stand before the number.
LeaderboardUserItemData::LeaderboardUserItemData(int position, const Competitive1v1LeaderboardUser& user)
    : position(position),
      id(user.id),
      displayName(user.displayName),
      clubName(user.clubName),
      playerIcon(user.playerIcon),
      skin(user.skin),
      league{LeagueRef::COMPETITIVE, "", user.leagueNum},
      value(Count(user.elo, "elo")) {}

// No league is set here, so it stays NONE and the icon is hidden. The points get their own text
// form before the picture is added.
LeaderboardUserItemData::LeaderboardUserItemData(int position, const RankedLeaderboardUser& user)
    : position(position),
      id(user.id),
      displayName(user.displayName),
      clubName(user.clubName),
      playerIcon(user.playerIcon),
      skin(user.skin),
      value(Count(GetSpeedPointsText(user.speedPoints), "speed_point")) {}

void LeaderboardUserItem::Initialize(const LeaderboardUserItemData& newData) {
    // Kept whole, because the taps come later and need the id and isOwn.
    data = newData;
    ShowPlace(*place, data.position, data.isOwn);
    playerIconView->Initialize(data.playerIcon);
    skinView->Initialize(data.skin);
    displayNameLabel->SetText(data.displayName);
    // Rows are reused by the pool, so the club is shown or hidden each time and not only when
    // there is one.
    ShowOrHide(*clubLabel, data.clubName);
    valueLabel->SetText(data.value);
    data.league.Show(*leagueIcon);
}

void LeaderboardUserItem::OnClickSelect() {
    // A tap on one's own row does nothing, and neither does a long press.
    if (!data.isOwn) TooltipBuilder::ShowUser(data.id);
}
void LeaderboardUserItem::OnLongPressTooltip() {
    if (!data.isOwn) TooltipBuilder::ShowUserTooltip(data.id, *object);
}

// --- Clubs ------------------------------------------------------------------------------------------------

LeaderboardClubItemData::LeaderboardClubItemData(
    int position, const ClubLeaderboardClub& club, bool isOfClubLeague)
    : position(position),
      id(club.id),
      name(club.name),
      clubIcon(club.clubIcon),
      memberCount(club.memberCount) {
    // A club row has either a badge or a value: the club league sets the league and leaves the
    // value empty, any other ranking does the opposite.
    if (isOfClubLeague) {
        league = {LeagueRef::CLUBS, "", club.leagueNum};
    } else {
        value = Count(club.trophies, "trophy");
    }
}

void LeaderboardClubItem::Initialize(const LeaderboardClubItemData& newData) {
    data = newData;
    ShowPlace(*place, data.position, data.isOwn);
    clubIconView->Initialize(data.clubIcon);
    nameLabel->SetText(data.name);
    // Members against the most a club can have: 27 with a limit of 30 would read 27/30.
    memberLabel->SetText(
        std::to_string(data.memberCount) + "/" + std::to_string(Constants::MAX_CLUB_MEMBERS));
    // Hides the label in the club league, where the value is empty.
    ShowOrHide(*valueLabel, data.value);
    data.league.Show(*leagueIcon);
}

void LeaderboardClubItem::OnClickSelect() {
    if (!data.isOwn) TooltipBuilder::ShowClub(data.id);
}
void LeaderboardClubItem::OnLongPressTooltip() {
    if (!data.isOwn) TooltipBuilder::ShowClubTooltip(data.id, *object);
}

// --- Teams of two -----------------------------------------------------------------------------------------

void Competitive2v2LeaderboardTeamUserItem::Initialize(const Competitive2v2LeaderboardTeamUser& user) {
    // The id is all that the taps need later, so the rest of the user is not kept.
    userId = user.id;
    skinView->Initialize(user.skin);
    displayNameLabel->SetText(user.displayName);
    ShowOrHide(*clubLabel, user.clubName);
}

// Unlike the rows of single players, this one has no mark for one's own, so every tap opens the
// profile.
void Competitive2v2LeaderboardTeamUserItem::OnClickSelect() { TooltipBuilder::ShowUser(userId); }
void Competitive2v2LeaderboardTeamUserItem::OnLongPressTooltip() {
    TooltipBuilder::ShowUserTooltip(userId, *object);
}

void Competitive2v2LeaderboardTeamItem::Initialize(const Competitive2v2LeaderboardTeamItemData& data) {
    place->Initialize(data.position);
    // Made on the first use and kept after that, so a row that is reused for another team fills
    // the same pool again.
    if (!userPool) userPool.emplace(*users);
    // The team is read without a check, so the data must carry one.
    userPool->Set(data.team->users);
    leagueIcon->InitializeCompetitiveLeague(data.team->leagueNum);
    valueLabel->SetText(Count(data.team->elo, "elo"));
}

// --- Winners of the season before -------------------------------------------------------------------------

void LeaderboardPrevWinnerItem::Initialize(const LeaderboardWinner& newWinner) {
    winner = newWinner;
    nameLabel->SetText(winner.name);
    // An empty slot still shows its name, but no trophies, not even a 0.
    trophyLabel->SetText(winner.id.empty() ? "" : Count(winner.trophies, "trophy"));
}

void LeaderboardPrevWinnerItem::OnClickSelect() {
    // There is no profile to open for an empty slot.
    if (winner.id.empty()) return;
    // Clubs and players share this item, so isClub decides which profile the id belongs to.
    winner.isClub ? TooltipBuilder::ShowClub(winner.id) : TooltipBuilder::ShowUser(winner.id);
}

}
