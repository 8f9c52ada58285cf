// Tells that the levels of the races change soon, or have changed.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

class NewGenerationUI final : public PromptUI {
public:
    static constexpr std::string_view VIEW = "views/new_generation";
    bool ShouldShow() override;
    void Open() override;

private:
    DESCRIBED_PRIVATELY(NewGenerationUI)
    Ref<Label> generationLabel, titleLabel, descriptionLabel;
};
DESCRIBE_DERIVED(NewGenerationUI, BaseUI, generationLabel, titleLabel, descriptionLabel)

}
