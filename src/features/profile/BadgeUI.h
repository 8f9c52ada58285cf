// All awards of the player whose profile is open. The player's own can be chosen as favourites.
#pragma once

#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/profile/UserBadgeItem.h"

namespace Brastel {

class BadgeUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/badges";

    void Open() override;

    void OnCreate() override { badgePool.emplace(*badgeContainer); }

private:
    DESCRIBED_PRIVATELY(BadgeUI)

    Ref<Label> countLabel;
    Ref<Object> badgeContainer;

    std::optional<ItemPool<UserBadgeItem, UserBadge>> badgePool;
};
DESCRIBE_DERIVED(BadgeUI, BaseUI, countLabel, badgeContainer)

}
