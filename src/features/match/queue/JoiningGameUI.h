// The wait for a game that was started from a lobby or a cup: covers the change of screens until its level is
// there.
#pragma once

#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

class JoiningGameUI final : public JoiningGameUIBase {
public:
    void Back() override {}
    bool KeepOnScreenChange() const override { return true; }

    void OnClickCancel();
};
DESCRIBE_DERIVED(JoiningGameUI, BaseUI, OnClickCancel)

}
