// The menu: the levels that come with the game, each a tap away.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "src/client/audio/AudioPreset.h"
#include "src/client/session/Screen.h"
#include "src/client/ui/ItemPool.h"
#include "src/client/ui/MedalIcon.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/shared/records/StockLevels.h"

namespace Brastel {

class Game;

// A level in the menu's list.
class StockLevelItem final : public Component, public IPoolItem<StockLevel> {
public:
    void Initialize(const StockLevel& data) override;
    void OnClickPlay();

private:
    DESCRIBED_PRIVATELY(StockLevelItem)

    StockLevel level;
    Ref<Label> nameLabel, timeLabel;
    Ref<ThumbnailView> thumbnailView;
    Ref<MedalIcon> medalIcon;
};
DESCRIBE(StockLevelItem, nameLabel, timeLabel, thumbnailView, medalIcon, OnClickPlay)

class MenuScreen final : public MenuScreenBase {
public:
    void Open() override;
    void Open(std::function<void()> callback) override;
    void Close(const std::shared_ptr<LevelData>& nextScreenLevelData,
               std::function<void()> callback = nullptr) override;
    void Back() override;  // asks whether to quit

    void OnClickPlay();  // the first level without a medal
    void UpdateUI();

private:
    DESCRIBED_PRIVATELY(MenuScreen)
    std::vector<StockLevel> Levels(int tab) const;

    Ref<Game> game;  // shows what lies behind the page
    Ref<Object> pageGo;
    std::vector<Ref<Toggle>> tabs;  // tutorial, easy, medium, hard
    Ref<ScrollView> levelList;
    std::shared_ptr<const AudioPreset> musicAudioPreset;

    std::optional<ItemPool<StockLevelItem, StockLevel>> levelPool;
};
DESCRIBE(MenuScreen, game, pageGo, tabs, levelList, musicAudioPreset, OnClickPlay, UpdateUI)

}
