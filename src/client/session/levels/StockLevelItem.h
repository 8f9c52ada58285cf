// A level that came with the game, as a card. A tap plays it; in the level picker it chooses it.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/MedalIcon.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/levels/StockLevels.h"

namespace Brastel {

class StockLevelItem final : public Component, public IPoolItem<StockLevel> {
public:
    void Initialize(const StockLevel& level) override;

    void OnClickPlay();
    void OnLongPressTooltip();
    void OnClickAuthorInfo() { ShowUser(); }

    void Play();
    void ShowUser();

private:
    DESCRIBED_PRIVATELY(StockLevelItem)

    Ref<ThumbnailView> thumbnailView;
    Ref<Label> nameLabel, authorLabel, authorTimeLabel;
    Ref<Object> officialGo, authorGo;
    Ref<MedalIcon> medalIcon;
    StockLevel stockLevel;
};
DESCRIBE(
    StockLevelItem, thumbnailView, nameLabel, authorLabel, authorTimeLabel, officialGo, authorGo, medalIcon,
    OnClickPlay, OnLongPressTooltip, OnClickAuthorInfo)

}
