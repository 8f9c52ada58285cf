#include "src/client/ui/dialogs/Opening.h"

namespace Brastel::Opening {

void Show(Object& element, AnimController* animController) {
    animController ? animController->PlayAnimation("Open") : element.SetActive(true);
}

void Hide(Object& element, AnimController* animController, std::function<void()> callback) {
    if (animController) return animController->PlayAnimation("Close", true, std::move(callback));
    element.SetActive(false);
    if (callback) callback();
}

}
