// Asks once whether the player wants to be reminded.
#pragma once

#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

class EnableNotificationsUI final : public EnableNotificationsUIBase {
public:
    void Open() override;
    bool ShouldShow() override;
    bool ShouldShowAfterClaimDailyOffer() override;  // once all of them are claimed

private:
    DESCRIBED_PRIVATELY(EnableNotificationsUI)
    bool CanShow() const;
    void OnClickNext();
};
DESCRIBE_DERIVED(EnableNotificationsUI, BaseUI, OnClickNext)

}
