// A present for those who knew the game before it had advertisements.
#pragma once

#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

class AdsUpdateUI final : public AdsUpdateUIBase {
public:
    bool ShouldShow() override;

private:
    DESCRIBED_PRIVATELY(AdsUpdateUI)
    void OnClickClaim();
};
DESCRIBE_DERIVED(AdsUpdateUI, BaseUI, OnClickClaim)

}
