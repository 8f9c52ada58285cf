// Thanks those who were waiting for the game with a skin of their choice.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

class PreregistrationSkinItem final : public Component, public IPoolItem<std::string> {
public:
    void Initialize(const std::string& skinId) override;
    // How OnClickClaim gets from the chosen toggle to a skin: the group knows just toggles, and
    // the row is looked up from there.
    const std::string& Skin() const { return skin; }

private:
    DESCRIBED_PRIVATELY(PreregistrationSkinItem)

    Ref<SkinView> skinView;
    std::string skin;
};
DESCRIBE(PreregistrationSkinItem, skinView)

class PreregistrationUI final : public PreregistrationUIBase {
public:
    bool ShouldShow() override;
    void Open() override;
    // Does nothing, so going back does not close the dialog.
    void Back() override {}
    void OnClickClaim();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(PreregistrationUI)
    void Claim(const std::string& skin);
    Routine CloseWhenSeen();

    // Its object is also the container that skinPool fills, which makes the rows one group to
    // choose from.
    Ref<ToggleGroup> skinContainer;
    Ref<Button> claimButton;
    // Made in OnCreate and filled anew by each Open.
    std::optional<ItemPool<PreregistrationSkinItem, std::string>> skinPool;
};
DESCRIBE_DERIVED(PreregistrationUI, BaseUI, skinContainer, claimButton, OnClickClaim)

}
