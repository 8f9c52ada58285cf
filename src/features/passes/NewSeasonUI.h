// Announces a new season, once.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/images/CosmeticViews.h"

namespace Brastel {

class NewSeasonUI final : public NewSeasonUIBase {
public:
    void Open() override;
    bool ShouldShow() override;  // never to a player who starts in that season

private:
    DESCRIBED_PRIVATELY(NewSeasonUI)

    Ref<BackgroundView> backgroundView;
    Ref<Label> seasonLabel, titleLabel;
};
DESCRIBE_DERIVED(NewSeasonUI, BaseUI, backgroundView, seasonLabel, titleLabel)

}
