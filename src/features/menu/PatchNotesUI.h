// What is new in this version: shown once by itself, later on demand.
#pragma once

#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

class PatchNotesUI final : public PromptUI {
public:
    static constexpr std::string_view VIEW = "views/patch_notes";

    bool ShouldShow() override;
    void Open() override;
    void OnClickClose() { Back(); }

private:
    DESCRIBED_PRIVATELY(PatchNotesUI)
};
DESCRIBE_DERIVED(PatchNotesUI, BaseUI, OnClickClose)

}
