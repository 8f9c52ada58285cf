/*
 * Shows an author's levels in pages, in one of two orders and either direction. Show looks up the
 * pages for the current order and direction, makes them if there are none yet, and hands them to
 * the list. Sort changes the order and goes through Show again, so going back to an earlier order
 * reuses what was fetched.
 */
#include "src/features/profile/ProfileLevelsPage.h"

#include "src/client/backend/calls/LevelService.h"
#include "src/client/session/WhenAnswered.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(ProfileLevelsPage)

void ProfileLevelsPage::OnCreate() { list.emplace(*levelList); }

void ProfileLevelsPage::Show(const std::string& author) {
    authorId = author;
    sortTopArrow->SetActive(currentSortOrder == LevelSortOrder::TOP);
    sortNewArrow->SetActive(currentSortOrder == LevelSortOrder::NEW);
    for (const Ref<Object>& arrow : {sortTopArrow, sortNewArrow}) {
        arrow->SetLocalAngle(currentSortOrderDesc ? -90 : 90);
    }
    // The key has no author in it, so ClearCache must come before Show for another author, or the
    // former one's levels appear.
    std::shared_ptr<LevelPages>& pages = levels[{currentSortOrder, currentSortOrderDesc}];
    if (!pages) pages = MakePages();
    list->Show(pages);
}

void ProfileLevelsPage::Sort(LevelSortOrder order) {
    // Choosing the current order again turns its direction round; the other order starts
    // descending.
    currentSortOrderDesc = order == currentSortOrder ? !currentSortOrderDesc : true;
    currentSortOrder = order;
    Show(authorId);
}

std::shared_ptr<ProfileLevelsPage::LevelPages> ProfileLevelsPage::MakePages() const {
    // The order and author are copied, so pages already made keep asking for their own even after
    // the page has changed.
    return std::make_shared<LevelPages>([authorId = authorId, order = currentSortOrder,
                                         descending = currentSortOrderDesc](const auto& known, auto answer) {
        std::optional<Level> last;
        if (!known.empty()) {
            // A copy, so that clearing the thumbnail leaves the listed level as it is.
            last = *known.back().level;
            last->thumbnail.clear();  // only its place is asked for
        }
        LevelService::GetAuthorLevels(
            authorId, GetSortOrder(order), descending ? "desc" : "asc", last,
            [answer](LevelServiceResult result, const std::vector<Level>& levels) {
                std::vector<LevelItemData> items;
                for (const Level& level : levels) {
                    items.push_back({std::make_shared<Level>(level), level.likes});
                }
                // A short answer marks the end. If a full page were 20 levels, 19 would end the
                // list, while 20 would leave it open and the next answer might be empty.
                answer(
                    result, std::move(items), levels.size() < size_t(Constants::LEVEL_BROWSER_ENTRY_COUNT));
            });
    });
}

}
