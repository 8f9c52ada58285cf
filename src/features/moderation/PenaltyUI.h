// Tells the player of a penalty, before the menu opens. A ban that is in force stays on the screen.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

class PenaltyUI final : public PenaltyUIBase {
public:
    void Open(const UserPenalty& penalty) override;
    void Back() override {}

private:
    DESCRIBED_PRIVATELY(PenaltyUI)
    using PenaltyUIBase::Open;
    Routine ShowState();
    void OnClickDismiss();
    void OnClickLogout();

    Ref<Label> titleLabel, statusLabel, textLabel;
    Ref<Object> textGo, dismissButton, logoutButton;

    UserPenalty penalty;
};
DESCRIBE_DERIVED(
    PenaltyUI, BaseUI, titleLabel, statusLabel, textLabel, textGo, dismissButton, logoutButton,
    OnClickDismiss, OnClickLogout)

}
