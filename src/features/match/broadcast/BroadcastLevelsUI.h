// Presents the levels of a tournament round, and which of them a team has banned. They are played from the
// player's own levels.
#pragma once

#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/match/broadcast/Tournament.h"

namespace Brastel {

struct LocalLevel;

struct ZPTLevelItemData {
    std::string levelId, authorDisplayName;
};
DESCRIBE(ZPTLevelItemData, levelId, authorDisplayName)

class ZPTLevelItem final : public Component, public IPoolItem<ZPTLevelItemData> {
public:
    void Initialize(const ZPTLevelItemData& data) override;
    void OnClickPlay();

private:
    DESCRIBED_PRIVATELY(ZPTLevelItem)
    void FindLevel(const std::string& levelId);
    void ShowBan(const std::string& levelId);

    Ref<Image> thumbnailImage, banFlagIcon;
    Ref<ThumbnailView> shippedThumbnailView;  // over it, for a level that comes with the game
    Ref<Label> nameLabel, authorLabel;
    Ref<Object> banGo, playGo;

    // Without both it can't be played.
    std::shared_ptr<LocalLevel> localLevel;
    std::shared_ptr<LevelData> levelData;
};
DESCRIBE(
    ZPTLevelItem, thumbnailImage, shippedThumbnailView, banFlagIcon, nameLabel, authorLabel, banGo, playGo,
    OnClickPlay)

class BroadcastLevelsUI final : public BroadcastLevelsUIBase {
public:
    void Open() override;
    void Back() override;  // to the play tab
    void UpdateUI();       // after the settings of the tournament have changed

    void OnCreate() override { levelPool.emplace(*levelContainer); }

private:
    DESCRIBED_PRIVATELY(BroadcastLevelsUI)
    void AddShippedLevels();

    Ref<Label> titleLabel, team1CountryLabel, team2CountryLabel;
    Ref<Image> team1FlagIcon, team2FlagIcon;
    Ref<Object> teamsGo, levelContainer;

    std::vector<ZPTLevelItemData> levels;
    std::optional<ItemPool<ZPTLevelItem, ZPTLevelItemData>> levelPool;
};
DESCRIBE_DERIVED(
    BroadcastLevelsUI, BaseUI, titleLabel, team1CountryLabel, team2CountryLabel, team1FlagIcon, team2FlagIcon,
    teamsGo, levelContainer)

}
