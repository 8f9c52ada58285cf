/*
 * Shows the state of a list that comes in pages. Show works out every part anew from the load
 * state, whether there are rows and whether more can be had, so no part is left over from an
 * earlier state.
 */
#include "src/client/ui/lists/PagedList.h"

#include "engine/controls/ScrollView.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/popups/AlertController.h"

namespace Brastel {

REGISTER_COMPONENT(PagedListView)

void PagedListView::Show(PagesState state, bool isEmpty, bool hasMore) {
    const bool isLoading = state == PagesState::LOADING;
    rows->SetActive(!isEmpty);
    // The spinner is for an empty list; once there are rows, the busy button tells of loading.
    spinnerGo->SetActive(isEmpty && isLoading);
    noResultsGo->SetActive(isEmpty && !hasMore && state == PagesState::READY);
    failedGo->SetActive(isEmpty && state == PagesState::FAILED);
    // An empty list offers more only when READY, as when a page brought no rows but others follow.
    loadMoreGo->SetActive(hasMore && (!isEmpty || state == PagesState::READY));
    loadMoreButton->SetBusy(isLoading);
}

void PagedListView::SetEmptyText(const char* key) {
    noResultsGo->GetInTree<Label>(true)->SetText(Localization::Get(key));
}

void PagedListView::ShowProblem(const std::string& problem) {
    failedLabel->SetText(problem);
    // The rows are active only when Show had some to list. The failure label is hidden then, so an
    // alert tells the problem instead.
    if (rows->IsActiveInTree()) AlertController::Instance().Open(problem, {AlertButton::Ok()});
}

void PagedListView::Appear() {
    ScrollToTop();
    content->PlayAnimation("Open");
}

void PagedListView::ScrollToTop() { ScrollViewExtensions::ScrollToTop(*Get<ScrollView>()); }
Vector2 PagedListView::Offset() const { return Get<ScrollView>()->Offset(); }
void PagedListView::SetOffset(Vector2 value) { Get<ScrollView>()->SetOffset(value); }

}
