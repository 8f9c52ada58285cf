/*
 * Shows or hides a dot by the count that BadgeController holds for a key. Badge follows each
 * change while it is enabled, StaticBadge doesn't subscribe; without a controller the count is 0.
 */
#include "src/client/session/Badge.h"

#include "src/client/session/BadgeController.h"

namespace Brastel {

REGISTER_COMPONENT(Badge)
REGISTER_COMPONENT(StaticBadge)

namespace {

int GetAlert(const std::string& key) {
    const BadgeController* badges = BadgeController::FindInstance();
    return badges ? badges->GetAlert(key) : 0;
}

}

bool Badge::IsOpen() const { return animController->object->IsActiveInTree(); }

void Badge::OnEnable() {
    if (auto* badges = BadgeController::FindInstance())
        badges->OnAlertsChanged.Add(this, [this] { Refresh(); });
    Refresh();
}

void Badge::OnDisable() {
    // The handler points to this badge, so it must not stay behind.
    if (BadgeController::HasInstance()) BadgeController::Instance().OnAlertsChanged.Remove(this);
}

void Badge::Refresh() {
    const int count = GetAlert(key);
    if (count > 0) {
        // A dot that was last told to close is opened again; one already open only gets its new
        // number.
        if (!IsOpen() || animController->LastAnimation() == "Close") animController->PlayAnimation("Open");
        if (label) label->SetText(std::to_string(count));
    } else if (IsOpen() && animController->LastAnimation() != "Close") {
        animController->PlayAnimation("Close", true);
    }
}

void StaticBadge::SetKey(const std::string& newKey) {
    key = newKey;
    Refresh();
}

void StaticBadge::Refresh() { dot->SetActive(GetAlert(key) > 0); }

}
