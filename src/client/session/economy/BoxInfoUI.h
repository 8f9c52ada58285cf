// What can be in a box.
#pragma once

#include "src/client/session/economy/ItemUI.h"

namespace Brastel {

class BoxInfoUI final : public ItemUI {
public:
    static constexpr std::string_view VIEW = "views/box_info";
    using BaseUI::Open;
    void Open(ClaimableRewardType type);  // of a box
};
DESCRIBE_DERIVED(BoxInfoUI, ItemUI)

}
