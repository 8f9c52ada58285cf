// Shows one level of which only the id and version are known, as the card of its kind.
#pragma once

#include "src/client/session/levels/LevelItem.h"
#include "src/client/session/levels/RankedLevelItem.h"
#include "src/client/session/levels/StockLevelItem.h"
#include "src/client/ui/lists/Awaited.h"

namespace Brastel {

class LevelView final : public Component {
public:
    void Initialize(const std::string& levelId, int32_t levelVersion);
    void InitializeEmpty();  // no level is chosen

private:
    DESCRIBED_PRIVATELY(LevelView)
    void ShowOnly(const Object& part);

    Ref<StockLevelItem> stockLevelItem;
    Ref<RankedLevelItem> rankedLevelItem;
    Ref<LevelItem> levelItem;
    Ref<Object> loadingGo, errorGo, noLevelGo;
    std::string loadedLevelId;  // a player's level that is fully shown
    Awaited awaited;
};
DESCRIBE(LevelView, stockLevelItem, rankedLevelItem, levelItem, loadingGo, errorGo, noLevelGo)

}
