// The shops that sell skins for what players win: for stars, and for platinum trophies.
#pragma once

#include <optional>

#include "src/client/local/LocalData.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/shop/OfferTile.h"
#include "src/shared/records/economy/Cosmetics.h"

namespace Brastel {

// Defined in the source file; a declaration is enough here because the header only refers to it.
struct SkinShop;

class SkinShopItem final : public Component, public IPoolItem<Skin> {
public:
    void Initialize(const Skin& data) override;
    void OnClickBuy();

private:
    DESCRIBED_PRIVATELY(SkinShopItem)

    Ref<OfferTile> tile;
    // A copy from Initialize, which the click and the confirmation work with later.
    Skin skin;
};
DESCRIBE(SkinShopItem, tile, OnClickBuy)

class SkinShopUI : public BaseUI {
public:
    void Open() override;
    void UpdateUI();
    // How the items learn the prices and currency of the shop they are in.
    const SkinShop& Shop() const { return shop; }

    void OnCreate() override;

protected:
    DESCRIBED_PRIVATELY(SkinShopUI)
    explicit SkinShopUI(const SkinShop& shop) : shop(shop) {}

private:
    // Only referred to, so the record has to outlive the dialog. Both derived classes pass
    // constants.
    const SkinShop& shop;
    Ref<Label> remainingLabel;
    Ref<Object> skinContainer;
    // Empty until OnCreate, since it needs skinContainer, which isn't set yet during construction.
    // UpdateUI relies on it being there.
    std::optional<ItemPool<SkinShopItem, Skin>> skinPool;
};
DESCRIBE_DERIVED(SkinShopUI, BaseUI, remainingLabel, skinContainer)

class StarShopUI final : public SkinShopUI {
public:
    static constexpr std::string_view VIEW = "views/star_shop";
    StarShopUI();
};
DESCRIBE_DERIVED(StarShopUI, SkinShopUI)

class PlatinumShopUI final : public SkinShopUI {
public:
    static constexpr std::string_view VIEW = "views/platinum_shop";
    PlatinumShopUI();
};
DESCRIBE_DERIVED(PlatinumShopUI, SkinShopUI)

// "Remaining: 5", with the sign of what is counted.
std::string GetOwnedText(int count, VirtualCurrency currency);

}
