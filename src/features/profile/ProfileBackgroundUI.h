// The backgrounds of profiles, to choose the one that others see behind the player, or none.
#pragma once

#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/profile/ChoiceItem.h"

namespace Brastel {

class ProfileBackgroundUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/profile_background";

    void Open() override;

    void OnCreate() override { profileBackgroundPool.emplace(*profileBackgroundContainer); }

private:
    DESCRIBED_PRIVATELY(ProfileBackgroundUI)
    void Select(const std::string& profileBackground);  // empty: none

    Ref<Object> profileBackgroundContainer;

    std::optional<ChoiceItemPool> profileBackgroundPool;
};
DESCRIBE_DERIVED(ProfileBackgroundUI, BaseUI, profileBackgroundContainer)

}
