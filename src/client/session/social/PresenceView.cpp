/*
 * Shows a player's presence by looking it up in the session once a second for as long as the row
 * has a user id. Filling the row restarts that routine, and Clear ends it and puts the row back to
 * a neutral look.
 */
#include "src/client/session/social/PresenceView.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/social/UserPresence.h"

namespace Brastel {

REGISTER_COMPONENT(PresenceView)

void PresenceView::Initialize(const std::string& newUserId, bool newHideIfMissing) {
    userId = newUserId;
    hideIfMissing = newHideIfMissing;
    OnEnable();
}

// A row that is filled anew starts anew, so that there is never more than one routine.
void PresenceView::OnEnable() {
    refreshing.Stop();
    if (!userId.empty()) refreshing = Run(Refresh());
}

Routine PresenceView::Refresh() {
    for (;;) {
        // Drawn before the first wait, so a new row is right at once; repeated because the text
        // depends on the time.
        UpdateUI();
        co_await Seconds(1);
    }
}

void PresenceView::UpdateUI() {
    const UserPresence* presence = Session().UserPresences.Find(userId);
    if (presenceDot) {
        presenceDot->object->SetActive(presence != nullptr);
        if (presence) presenceDot->SetColor(presence->GetColor());
    }
    // Only a known offline state makes the portrait pale. With no presence it stays at 1.
    if (portrait) portrait->alpha = presence && presence->state == PresenceState::OFFLINE ? 0.5f : 1;
    if (!presenceLabel) return;
    // Without a presence the label is either hidden or, if `hideIfMissing` is false, active with
    // an empty text.
    presenceLabel->object->SetActive(presence || !hideIfMissing);
    presenceLabel->SetText(presence ? presence->GetText(ServerTime::Now()) : "");
    if (presence) presenceLabel->SetColor(presence->GetColor());
}

void PresenceView::Clear() {
    // Without an id, enabling the row later starts no routine.
    userId.clear();
    refreshing.Stop();
    if (presenceLabel) presenceLabel->object->SetActive(false);
    if (presenceDot) presenceDot->object->SetActive(false);
    if (portrait) portrait->alpha = 1;
}

}
