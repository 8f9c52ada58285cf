/*
 * Opens the button with the first request and closes it when the last one is withdrawn. The
 * requests are a list of codes, and UpdateUI plays an animation only if it isn't the last one
 * played.
 */
#include "src/client/ui/widgets/GlobalButton.h"

#include <algorithm>

namespace Brastel {

REGISTER_COMPONENT(GlobalButton)

void GlobalButton::AddRequest(const std::string& code) {
    // A code counts once, so one RemoveRequest is enough to withdraw it.
    if (std::ranges::find(requests, code) != requests.end()) return;
    requests.push_back(code);
    if (layer) layer->SetChildIndex(int(layer->Parent()->Children().size()));
    UpdateUI();
}

void GlobalButton::RemoveRequest(const std::string& code) {
    if (std::erase(requests, code) > 0) UpdateUI();
}

void GlobalButton::UpdateUI() {
    const bool isWanted = !requests.empty();
    const char* animation = isWanted ? "Open" : "Close";
    if (animController->LastAnimation() != animation) animController->PlayAnimation(animation, !isWanted);
}

}
