// Invites players who have been here for a day to the place where the others talk. Once.
#pragma once

#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

class JoinDiscordUI final : public JoinDiscordUIBase {
public:
    void Open() override;
    bool ShouldShow() override;

private:
    DESCRIBED_PRIVATELY(JoinDiscordUI)
    void OnClickJoin();
};
DESCRIBE_DERIVED(JoinDiscordUI, BaseUI, OnClickJoin)

}
