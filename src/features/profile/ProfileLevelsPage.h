// The levels that a player has uploaded, the most liked or the newest first. What was fetched stays while the
// profile is open.
#pragma once

#include <map>

#include "src/client/session/levels/LevelItem.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/shared/records/levels/Level.h"

namespace Brastel {

class ProfileLevelsPage final : public Component {
public:
    void Show(const std::string& authorId);
    void ClearCache() { levels.clear(); }

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ProfileLevelsPage)
    using LevelPages = Pages<LevelItemData>;
    void OnClickSortTop() { Sort(LevelSortOrder::TOP); }
    void OnClickSortNew() { Sort(LevelSortOrder::NEW); }
    void Sort(LevelSortOrder order);
    std::shared_ptr<LevelPages> MakePages() const;

    Ref<Object> sortTopArrow, sortNewArrow;
    Ref<PagedListView> levelList;

    std::string authorId;
    LevelSortOrder currentSortOrder{};
    bool currentSortOrderDesc = true;
    std::map<std::pair<LevelSortOrder, bool>, std::shared_ptr<LevelPages>> levels;
    std::optional<PagedList<LevelItem, LevelItemData>> list;
};
DESCRIBE(ProfileLevelsPage, sortTopArrow, sortNewArrow, levelList, OnClickSortTop, OnClickSortNew)

}
