// A list that grows page by page: the rows, and below them what waits, failed, is missing or can be loaded.
//
//     <PagedList id="clubList" row="rows/club" text="no_results"/>
//
//     clubs.emplace(*clubList);   // PagedList<ClubItem, ClubItemData>
//     clubs->Show(pages);         // Pages.h; what was fetched before is there at once
//
// What is written into the element stands above the rows, and scrolls with them.
#pragma once

#include <memory>
#include <utility>

#include "engine/widgets/BusyDots.h"
#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/client/ui/lists/LongList.h"
#include "src/client/ui/lists/Pages.h"

namespace Brastel {

// The parts around the rows.
class PagedListView final : public Component {
public:
    void Show(PagesState state, bool isEmpty, bool hasMore);
    void SetEmptyText(const char* key);  // in place of rows, when there are none
    // In place of rows, or in an alert over those that are there already.
    void ShowProblem(const std::string& problem);
    void ScrollToTop();
    void Appear();  // another list
    Vector2 Offset() const;
    void SetOffset(Vector2 value);

    std::function<void()> onLoad;

    void OnClickLoadMore() { onLoad(); }

private:
    DESCRIBED_PRIVATELY(PagedListView)

    Ref<Object> rows, spinnerGo, noResultsGo, failedGo, loadMoreGo;
    Ref<Label> failedLabel;
    Ref<BusyButton> loadMoreButton;
    Ref<AnimController> content;
};
DESCRIBE(
    PagedListView, rows, spinnerGo, noResultsGo, failedGo, failedLabel, loadMoreGo, loadMoreButton, content,
    OnClickLoadMore)

// T is a component and an IPoolItem<P>.
template <class T, class P>
class PagedList {
public:
    explicit PagedList(PagedListView& view) : view(&view), list(*view.object) {
        view.onLoad = [this] {
            if (!pages) return;
            pages->Load();
            ShowState();
        };
    }
    PagedList(const PagedList&) = delete;
    ~PagedList() { LetGo(); }

    // The same list, fetched anew: as far as it was known, and at the same place. Until the answer comes, and
    // when there is none, what is known stays.
    void Renew(std::shared_ptr<Pages<P>> fresh) {
        if (!pages) return Show(std::move(fresh));
        LetGoOfRenewed();
        renewed = std::move(fresh);
        renewed->onAnswer = [this](const std::string& problem) { TakeRenewed(problem.empty()); };
        renewed->Load();
    }

    // Another list, from its first row. The first page is fetched when nothing is known yet.
    void Show(std::shared_ptr<Pages<P>> shown) {
        const bool isOther = shown != pages;
        Take(std::move(shown));
        if (isOther) view->Appear();
    }

    const std::shared_ptr<Pages<P>>& Shown() const { return pages; }  // null at first
    std::vector<T*> GetActiveItems() const { return list.GetActiveItems(); }
    void ScrollToTop() { view->ScrollToTop(); }

    std::function<void()> onShow;  // the rows have changed

private:
    bool IsEmpty() const { return pages->Rows().empty(); }
    void Take(std::shared_ptr<Pages<P>> shown) {
        LetGo();
        rowsBefore = 0;
        pages = std::move(shown);
        pages->onAnswer = [this](const std::string& problem) {
            if (problem.empty()) {
                ShowMoreRows();
            } else {
                view->ShowProblem(problem);
                ShowState();
            }
        };
        list.Set(pages->Rows());
        if (pages->State() == PagesState::UNKNOWN || (pages->State() == PagesState::FAILED && IsEmpty())) {
            pages->Load();
        }
        ShowAround();
    }
    void TakeRenewed(bool hasCome) {
        if (!hasCome) {
            LetGoOfRenewed();
            if (onShow) onShow();
            return;
        }
        const size_t rows = pages->Rows().size();
        const Vector2 offset = view->Offset();
        Take(std::exchange(renewed, nullptr));
        rowsBefore = rows;
        offsetBefore = offset;
        if (rowsBefore > 0) GoBack();
    }
    // Those that are seen stay as they are.
    void ShowMoreRows() {
        const std::vector<P>& rows = pages->Rows();
        const size_t known = list.Records().size();
        if (known > rows.size()) {
            list.Set(rows);  // they were cleared meanwhile
        } else {
            list.AddRange({rows.begin() + std::ptrdiff_t(known), rows.end()});
        }
        ShowAround();
    }
    void ShowAround() {
        ShowState();
        if (onShow) onShow();
        if (rowsBefore > 0 && pages->State() == PagesState::READY) GoBack();
    }
    void GoBack() {
        if (pages->HasMore() && pages->Rows().size() < rowsBefore) return pages->Load();
        rowsBefore = 0;
        view->SetOffset(offsetBefore);
    }
    void ShowState() { view->Show(pages->State(), IsEmpty(), pages->HasMore()); }
    void LetGo() {
        if (pages) pages->onAnswer = nullptr;
        LetGoOfRenewed();
    }
    void LetGoOfRenewed() {
        if (renewed) renewed->onAnswer = nullptr;
        renewed = nullptr;
    }

    Ref<PagedListView> view;
    LongList<T, P> list;
    std::shared_ptr<Pages<P>> pages, renewed;  // what is shown, what will take its place
    size_t rowsBefore = 0;                     // above 0 while a renewed list isn't as long again
    Vector2 offsetBefore;
};

}
