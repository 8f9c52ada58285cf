// The club's part in the club league: how it stands in its group, and the levels that count this season.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/LeagueIcon.h"
#include "src/client/ui/images/MedalIcon.h"
#include "src/client/ui/images/PlaceTile.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

// A club in the group.
struct ClubLeagueClubItemData {
    int position = 0;  // from 0
    // A whole copy, so a row doesn't depend on the list that was sorted for it.
    Club club;
};

// Draws one club of the group with its points in the season of the session's club data, which need
// not be the club's current standing.
class ClubLeagueClubItem final : public Component, public IPoolItem<ClubLeagueClubItemData> {
public:
    void Initialize(const ClubLeagueClubItemData& data) override;
    void OnClickSelect();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(ClubLeagueClubItem)

    Ref<PlaceTile> place;
    Ref<ClubIconView> clubIconView;
    // Active if this club's standing has fillPromotion; the page has one of the same name for the
    // group as a whole.
    Ref<Object> fillPromotionGo;
    Ref<Label> nameLabel, memberLabel, pointsLabel;

    std::string clubId;
};
DESCRIBE(
    ClubLeagueClubItem, place, clubIconView, fillPromotionGo, nameLabel, memberLabel, pointsLabel,
    OnClickSelect, OnLongPressTooltip)

// A level of the season, with the three best clubs on it.
class ClubLeagueLevelItem final : public Component, public IPoolItem<ClubLeagueLevel> {
public:
    // Medal and best clubs are read from the session at this moment, so the row must be
    // initialized again to follow a change.
    void Initialize(const ClubLeagueLevel& level) override;
    void OnClickPlay();
    void OnLongPressTooltip();
    void OnClickAuthorInfo();

private:
    DESCRIBED_PRIVATELY(ClubLeagueLevelItem)

    Ref<Image> thumbnailImage;
    Ref<Label> nameLabel, versionLabel, authorLabel, bestClubsLabel;
    Ref<MedalIcon> medalIcon;

    // Kept whole, because playing, the menu and the author's tooltip need it after Initialize.
    ClubLeagueLevel level;
};
DESCRIBE(
    ClubLeagueLevelItem, thumbnailImage, nameLabel, versionLabel, authorLabel, bestClubsLabel, medalIcon,
    OnClickPlay, OnLongPressTooltip, OnClickAuthorInfo)

class ClubLeaguePage final : public Component {
public:
    // Redraws the whole page. The session must have its ClubData, and OnCreate must have made the
    // pools, as neither is checked.
    void UpdateUI();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ClubLeaguePage)
    void OnClickClubPromotionInfo();
    // Sends nothing while the club has more members than allowed.
    void OnClickJoinClubLeague();
    void OnClickLeaveClubLeague();
    void UpdateGroup(const ClubLeagueData* standing);  // null: the club doesn't take part
    void UpdatePromotion(const ClubLeagueData* past);  // null: the season isn't over for it
    // A season that is only starting counts as running too.
    void UpdateButtons(bool isParticipating, bool isRunning);

    Ref<Label> seasonLabel, seasonInfoLabel, promotionLabel, promotionLeagueLabel, groupLeagueLabel,
        groupLabel, statusLabel;
    // After a season the two can differ: the group keeps the league that was played in, while the
    // promotion shows the one that the club is in now.
    Ref<LeagueIcon> promotionLeagueIcon, groupLeagueIcon;
    Ref<Object> infoGo, promotionGo, groupGo, clubContainer, fillPromotionGo, levelsGo, levelContainer,
        joinButton, leaveButton;

    // Both are empty until OnCreate, as a pool needs its container.
    std::optional<ItemPool<ClubLeagueClubItem, ClubLeagueClubItemData>> clubPool;
    std::optional<ItemPool<ClubLeagueLevelItem, ClubLeagueLevel>> levelPool;
};
DESCRIBE(
    ClubLeaguePage, seasonLabel, seasonInfoLabel, promotionLabel, promotionLeagueLabel, groupLeagueLabel,
    groupLabel, statusLabel, promotionLeagueIcon, groupLeagueIcon, infoGo, promotionGo, groupGo,
    clubContainer, fillPromotionGo, levelsGo, levelContainer, joinButton, leaveButton,
    OnClickClubPromotionInfo, OnClickJoinClubLeague, OnClickLeaveClubLeague)

}
