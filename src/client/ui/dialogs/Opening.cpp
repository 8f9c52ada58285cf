#include "src/client/ui/dialogs/Opening.h"

#include "engine/controls/ScrollView.h"
#include "engine/widgets/FadeGroup.h"
#include "src/client/ui/dialogs/NavigationController.h"

namespace Brastel::Opening {

void Show(Object& element, AnimController* animController) {
    Object& shown = animController ? *animController->object : element;
    auto* group = animController ? animController->Get<FadeGroup>() : nullptr;
    const bool isHidden = !shown.IsActive();
    if (isHidden || (group && group->isClosing)) {
        std::vector<ScrollView*> lists;
        shown.CollectInTree(lists, true);
        // What opens again while it closes says something else, as the next message does. Lists keep their
        // place then: a chat follows what is said only from its end.
        for (ScrollView* list : lists) {
            if (isHidden || list->IsText()) list->SetOffset({});
        }
    }
    if (!animController) return element.SetActive(true);
    if (group) group->isClosing = false;
    animController->PlayAnimation("Open");
}

namespace {

// What has hardly come would first have to show fully to fade from there.
bool IsStillOpening(const AnimController& animController) {
    return animController.IsPlaying() && animController.LastAnimation() == "Open";
}

bool IsChangingScreen() {
    const auto* navigation = NavigationController::FindInstance();
    return navigation && navigation->IsChangingScreen();
}

}

void Hide(Object& element, AnimController* animController, std::function<void()> callback) {
    if (animController && !IsStillOpening(*animController) && !IsChangingScreen()) {
        animController->object->GetOrAdd<FadeGroup>()->isClosing = true;
        return animController->PlayAnimation("Close", true, std::move(callback));
    }
    (animController ? *animController->object : element).SetActive(false);
    if (callback) callback();
}

}
