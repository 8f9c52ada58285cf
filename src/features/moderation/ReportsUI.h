// The moderators' work: players, levels and clubs with the most reports that nobody has handled yet.
#pragma once

#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/social/ClubItem.h"
#include "src/client/session/social/PlayerItem.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/shared/records/levels/Level.h"

namespace Brastel {

// The order is that of the toggles, because OnChooseTab casts their index to it.
DESCRIBED_ENUM(ReportsTab, USERS, LEVELS, CLUBS)

class ReportsLevelItem final : public Component, public IPoolItem<Level> {
public:
    void Initialize(const Level& level) override;
    void OnClickSelect();
    void OnClickAuthorInfo();
    // Offers the level's menu together with the moderator's option to reset its count.
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(ReportsLevelItem)

    Ref<Image> thumbnailImage;
    Ref<Label> nameLabel, versionLabel, dateLabel, authorLabel, pendingReportsLabel;

    // A copy for the handlers, which run long after Initialize has returned.
    Level level;
};
DESCRIBE(
    ReportsLevelItem, thumbnailImage, nameLabel, versionLabel, dateLabel, authorLabel, pendingReportsLabel,
    OnClickSelect, OnClickAuthorInfo, OnLongPressTooltip)

class ReportsUI final : public ReportsUIBase {
public:
    void Open() override;
    // Called when the server has answered a reset. Unlike Open it keeps the current tab.
    void Renew() override;

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ReportsUI)
    void OnChooseTab(int index);
    // Replaces the pages of all tabs but draws nothing, so Show or Renew has to follow.
    void ForgetPages();
    void UpdateUI();

    Ref<ToggleGroup> tabs;
    Ref<PagedListView> userList, levelList, clubList;

    ReportsTab currentTab{};
    // What has been fetched for each tab. They are null until the first Open and are always
    // replaced together.
    std::shared_ptr<Pages<PlayerItemData>> users;
    std::shared_ptr<Pages<Level>> levels;
    std::shared_ptr<Pages<ClubItemData>> clubs;
    // Optional because each is built on its list view in OnCreate.
    std::optional<PagedList<PlayerItem, PlayerItemData>> userRows;
    std::optional<PagedList<ReportsLevelItem, Level>> levelRows;
    std::optional<PagedList<ClubItem, ClubItemData>> clubRows;
};
DESCRIBE_DERIVED(ReportsUI, BaseUI, tabs, userList, levelList, clubList, OnChooseTab)

}
