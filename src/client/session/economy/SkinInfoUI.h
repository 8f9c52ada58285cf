// What a skin looks like, in all that it can do.
#pragma once

#include "src/client/session/economy/ItemUI.h"

namespace Brastel {

class SkinInfoUI final : public ItemUI {
public:
    static constexpr std::string_view VIEW = "views/skin_info";
    using BaseUI::Open;
    void Open(const Skin& skin, bool showUseButton);  // the button wears it

    void OnClickUse();

private:
    DESCRIBED_PRIVATELY(SkinInfoUI)

    Ref<Button> useButton;
    std::string skinId;
};
DESCRIBE_DERIVED(SkinInfoUI, ItemUI, useButton, OnClickUse)

}
