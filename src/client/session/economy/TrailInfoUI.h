// What a trail looks like, and what it is crafted from.
#pragma once

#include <optional>

#include "src/client/session/economy/ItemUI.h"
#include "src/client/session/economy/TrailInfoMaterialItem.h"

namespace Brastel {

class TrailInfoUI final : public ItemUI {
public:
    static constexpr std::string_view VIEW = "views/trail_info";
    using BaseUI::Open;
    // Without the using above, this overload would hide the Open of BaseUI.
    void Open(const Blueprint& blueprint);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(TrailInfoUI)

    Ref<Label> trailCategoryLabel;
    Ref<Object> blueprintMaterialContainer;
    // Empty until OnCreate, because the pool needs the container. Open dereferences it unchecked,
    // so OnCreate must have run before.
    std::optional<ItemPool<TrailInfoMaterialItem, BlueprintMaterial>> blueprintMaterialPool;
};
DESCRIBE_DERIVED(TrailInfoUI, ItemUI, trailCategoryLabel, blueprintMaterialContainer)

}
