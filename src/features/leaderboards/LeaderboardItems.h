// The rows of the rankings: players, teams of two and clubs. What a ranking counts stands at the end of its
// rows.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/LeagueIcon.h"
#include "src/client/ui/images/PlaceTile.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

// Named only, as they are used here by reference, by pointer or as a template argument. Code that
// reads their fields has to include the records itself.
struct ClubLeaderboardClub;
struct Competitive1v1LeaderboardUser;
struct Competitive2v2LeaderboardTeam;
struct Competitive2v2LeaderboardTeamUser;
struct LeaderboardUser;
struct RankedLeaderboardUser;

// The badge of a league, or none.
struct LeagueRef {
    // Tells which field counts: TROPHIES uses the id, CLUBS and COMPETITIVE the number, and NONE
    // neither.
    enum Kind { NONE, TROPHIES, CLUBS, COMPETITIVE } kind = NONE;
    std::string id;  // of those of the trophies,
    int num = 0;     // the others are numbered

    void Show(LeagueIcon& icon) const;
};

// One form for three kinds of player rankings, so that a single row class can show them all. It
// owns copies of the texts and does not depend on the record it was made from.
struct LeaderboardUserItemData {
    int position = 0;  // from 0
    std::string id, displayName, clubName, playerIcon, skin;
    LeagueRef league;
    std::string value;   // with the picture of what is counted
    bool isOwn = false;  // the fixed row below the list, whose position may be unknown

    LeaderboardUserItemData() = default;
    // The constructors leave isOwn false; whoever makes the fixed row has to set it afterwards.
    LeaderboardUserItemData(int position, const LeaderboardUser& user);
    LeaderboardUserItemData(int position, const Competitive1v1LeaderboardUser& user);
    // Leaves the league at NONE, as these rows carry no badge.
    LeaderboardUserItemData(int position, const RankedLeaderboardUser& user);
};

void ShowOrHide(Label& label, const std::string& text);  // hidden without a text

// A player's row, used for the list as well as for one's own place; isOwn changes the tile and
// turns the taps off.
class LeaderboardUserItem final : public Component, public IPoolItem<LeaderboardUserItemData> {
public:
    // Sets every part anew, since the pool may hand over a row that showed someone else.
    void Initialize(const LeaderboardUserItemData& newData) override;
    void OnClickSelect();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(LeaderboardUserItem)

    Ref<PlaceTile> place;
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel, valueLabel;
    Ref<LeagueIcon> leagueIcon;
    // What is shown now; the taps read the id from here.
    LeaderboardUserItemData data;
};
DESCRIBE(
    LeaderboardUserItem, place, playerIconView, skinView, displayNameLabel, clubLabel, valueLabel, leagueIcon,
    OnClickSelect, OnLongPressTooltip)

struct LeaderboardClubItemData {
    // Passed to the tile as it is, like that of the players.
    int position = 0;
    std::string id, name, clubIcon;
    int memberCount = 0;
    // Set only in the club league, so a row shows either this or the value.
    LeagueRef league;
    std::string value;  // its trophies; empty in the club league
    bool isOwn = false;

    LeaderboardClubItemData() = default;
    // The last argument picks between the league's badge and the trophies.
    LeaderboardClubItemData(int position, const ClubLeaderboardClub& club, bool isOfClubLeague);
};

// The counterpart of LeaderboardUserItem for clubs, with the number of members in place of the
// club's name.
class LeaderboardClubItem final : public Component, public IPoolItem<LeaderboardClubItemData> {
public:
    void Initialize(const LeaderboardClubItemData& newData) override;
    void OnClickSelect();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(LeaderboardClubItem)

    Ref<PlaceTile> place;
    Ref<ClubIconView> clubIconView;
    Ref<Label> nameLabel, memberLabel, valueLabel;
    Ref<LeagueIcon> leagueIcon;
    // Kept for the taps, which need the id and isOwn.
    LeaderboardClubItemData data;
};
DESCRIBE(
    LeaderboardClubItem, place, clubIconView, nameLabel, memberLabel, valueLabel, leagueIcon, OnClickSelect,
    OnLongPressTooltip)

struct Competitive2v2LeaderboardTeamItemData {
    int position = 0;
    // Shared with whoever made the data and not copied; const, so a row cannot change it. It must
    // be set before Initialize.
    std::shared_ptr<const Competitive2v2LeaderboardTeam> team;
};

// One of the two, who is tapped alone.
class Competitive2v2LeaderboardTeamUserItem final : public Component,
                                                    public IPoolItem<Competitive2v2LeaderboardTeamUser> {
public:
    void Initialize(const Competitive2v2LeaderboardTeamUser& user) override;
    void OnClickSelect();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(Competitive2v2LeaderboardTeamUserItem)

    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel;
    // Of the user shown now; replaced when the pool uses the item for another one.
    std::string userId;
};
DESCRIBE(
    Competitive2v2LeaderboardTeamUserItem, skinView, displayNameLabel, clubLabel, OnClickSelect,
    OnLongPressTooltip)

class Competitive2v2LeaderboardTeamItem final : public Component,
                                                public IPoolItem<Competitive2v2LeaderboardTeamItemData> {
public:
    // Takes no tap for the team as a whole; those go to the items of its users.
    void Initialize(const Competitive2v2LeaderboardTeamItemData& data) override;

private:
    DESCRIBED_PRIVATELY(Competitive2v2LeaderboardTeamItem)

    Ref<PlaceTile> place;
    // The object that the pool of the team's users is built on.
    Ref<Object> users;
    Ref<LeagueIcon> leagueIcon;
    Ref<Label> valueLabel;
    // Empty until the first Initialize, then kept for as long as the row lives.
    std::optional<ItemPool<Competitive2v2LeaderboardTeamUserItem, Competitive2v2LeaderboardTeamUser>>
        userPool;
};
DESCRIBE(Competitive2v2LeaderboardTeamItem, place, users, leagueIcon, valueLabel)

// One who won the season before. An empty slot has no id.
struct LeaderboardWinner {
    // The name is shown even for an empty slot, so it can hold a text to stand there.
    std::string id, name;
    int trophies = 0;
    // Says whether the id is that of a club or of a player.
    bool isClub = false;
};

// Not an item of a pool: its owner calls Initialize directly.
class LeaderboardPrevWinnerItem final : public Component {
public:
    void Initialize(const LeaderboardWinner& newWinner);
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(LeaderboardPrevWinnerItem)

    Ref<Label> nameLabel, trophyLabel;
    // A copy, read again by the tap to choose the profile.
    LeaderboardWinner winner;
};
DESCRIBE(LeaderboardPrevWinnerItem, nameLabel, trophyLabel, OnClickSelect)

}
