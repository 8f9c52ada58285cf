/*
 * Shows one penalty and keeps its state current while the dialog is open. Open fills in what stays
 * the same, starts a routine that renews the remaining time and the buttons every second, and
 * marks the penalty as seen both on the server and in the session's own record. Whether the player
 * may dismiss it or only log out depends on whether the ban holds at that moment.
 */
#include "src/features/moderation/PenaltyUI.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/ReportService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/start/StartController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/core/Find.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(PenaltyUI)

void PenaltyUI::Open(const UserPenalty& newPenalty) {
    PenaltyUIBase::Open();
    penalty = newPenalty;
    titleLabel->SetText(Localization::Get("penalty_" + LowerCaseName(penalty.type)));
    textLabel->SetText(penalty.text);
    textGo->SetActive(!penalty.text.empty());
    // Without this a routine from an earlier Open would run on beside the new one, both writing
    // the same labels.
    StopRoutines();
    Run(ShowState());

    ReportService::MarkPenaltyAsSeen(penalty.id);
    // Else the start would show it for ever.
    UserPenalty* own = FindBy(Session().User->penalties, &UserPenalty::id, penalty.id);
    if (own) own->seen = true;
}

// A ban may end while the player looks at it.
Routine PenaltyUI::ShowState() {
    const std::string name = LowerCaseName(penalty.type);
    for (;;) {
        const TimeSpan left = penalty.endDate - ServerTime::Now();
        // Only types whose lower-case name starts with "temporary_" can end. Exactly 0 ticks left
        // already counts as ended.
        const bool hasEnded = name.starts_with("temporary_") && left.ticks <= 0;
        // Those that last for ever have no place for the time that is left.
        statusLabel->SetText(
            hasEnded ? Localization::Get("penalty_ended")
                     : Localization::Get(
                           "penalty_" + name + "_description",
                           StringUtils::GetDurationString(left, DurationFormat::ABBREVIATION)));
        const bool isBanned = penalty.IsCurrentlyBanned(ServerTime::Now());
        dismissButton->SetActive(!isBanned);
        logoutButton->SetActive(isBanned);
        co_await RealSeconds(1);
    }
}

void PenaltyUI::OnClickDismiss() {
    // Asked again here, since the button's state may be up to a second old.
    if (!penalty.IsCurrentlyBanned(ServerTime::Now())) Close();
}

void PenaltyUI::OnClickLogout() {
    Ask("logout_confirm", [] { StartController::Instance().Logout(true); });
}

}
