/*
 * Shows the level behind an id as the card of its kind, or one of three other parts: loading,
 * error or no level. Initialize looks in the built-in catalogue first, then among the session's
 * ranked levels, and asks CacheManager when neither knows the id. One of the six parts is on at a
 * time.
 */
#include "src/client/session/levels/LevelView.h"

#include "src/client/backend/CacheManager.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/levels/Level.h"

namespace Brastel {

REGISTER_COMPONENT(LevelView)

void LevelView::ShowOnly(const Object& part) {
    for (Object* each :
         {stockLevelItem->object, rankedLevelItem->object, levelItem->object, loadingGo.Get(), errorGo.Get(),
          noLevelGo.Get()}) {
        each->SetActive(each == &part);
    }
}

void LevelView::InitializeEmpty() {
    awaited.Drop();
    loadedLevelId.clear();
    ShowOnly(*noLevelGo);
}

void LevelView::Initialize(const std::string& levelId, int32_t levelVersion) {
    awaited.Drop();
    // Taken out here and put back by a successful answer alone, so after another kind of card or
    // an error the next call starts with the loading part.
    const bool isShown = std::exchange(loadedLevelId, "") == levelId;  // its medal may be new
    if (const StockLevel* stock = GetCatalogues().levels.Find(levelId)) {
        ShowOnly(*stockLevelItem->object);
        return stockLevelItem->Initialize(*stock);
    }
    if (const RankedLevel* ranked = Session().TryGetRankedLevel(levelId)) {
        ShowOnly(*rankedLevelItem->object);
        return rankedLevelItem->Initialize(*ranked);
    }
    // The card of the same level stays visible while it is asked for again.
    if (!isShown) ShowOnly(*loadingGo);
    CacheManager::Instance().GetLevel(
        levelId, levelVersion, awaited.Answer([this](bool isFound, std::shared_ptr<Level> level) {
            if (!isFound) return ShowOnly(*errorGo);
            ShowOnly(*levelItem->object);
            levelItem->Initialize({level, level->likes});
            loadedLevelId = level->id;
        }));
}

}
