// A player's result on a ranked level, as their profile lists the best ones. A tap plays the level.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/images/PlaceTile.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/levels/Ranked.h"

namespace Brastel {

struct UserRankedLevelItemData {
    int position = 0;  // in the list, from 0
    std::string levelId;
    int levelVersion = 0;
    UserRankedLevel userRankedLevel;
};

class UserRankedLevelItem final : public Component, public IPoolItem<UserRankedLevelItemData> {
public:
    void Initialize(const UserRankedLevelItemData& newData) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(UserRankedLevelItem)

    Ref<PlaceTile> place;
    Ref<Label> levelNameLabel, timeLabel, dateLabel, speedPointsLabel;
    UserRankedLevelItemData data;
};
DESCRIBE(UserRankedLevelItem, place, levelNameLabel, timeLabel, dateLabel, speedPointsLabel, OnClickSelect)

}
