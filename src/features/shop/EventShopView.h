// The shops of the events in which races hide something to collect. Each is a dialog of its own, with this in
// it: what the player has collected, the time that is left, and the offers.
#pragma once

#include <optional>

#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/shop/OfferTile.h"
#include "src/shared/records/GameEvent.h"

namespace Brastel {

// What one row is built from. It is held by value, so a row that keeps it stays valid when the
// list it came from changes; of the event itself just the type and the end travel along.
struct EventShopOfferItemData {
    EventType eventType{};
    DateTime endDate;  // of the event
    int index = 0;     // in the player's own shop
    UserEventShopOffer offer;
};

class EventShopOfferItem final : public Component, public IPoolItem<EventShopOfferItemData> {
public:
    void Initialize(const EventShopOfferItemData& newData) override;
    void OnClickBuy();

private:
    DESCRIBED_PRIVATELY(EventShopOfferItem)

    Ref<OfferTile> tile;
    // The row's own copy. OnClickBuy takes no arguments, so which offer was clicked has to come
    // from here.
    EventShopOfferItemData data;
};
DESCRIBE(EventShopOfferItem, tile, OnClickBuy)

class EventShopView final : public Component {
public:
    // The dialogs below call this right after BaseUI::Open and move the event in, so the dialog is
    // already open when the view gets its event.
    void Open(std::shared_ptr<GameEvent> newEvent);
    void UpdateUI();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(EventShopView)
    Routine FollowTime();

    Ref<Label> currencyLabel, secondCurrencyLabel, hintLabel, endsInLabel;
    Ref<Object> offerContainer;

    // Shared, so the event lives on for as long as the view holds it. Null until one has been set.
    std::shared_ptr<GameEvent> gameEvent;
    // FollowTime is a coroutine and can outlast the call that starts it; this is the view's hold
    // on it.
    RoutineHandle following;
    // Empty at construction, as a pool needs its container; nothing may reach through it before it
    // is filled.
    std::optional<ItemPool<EventShopOfferItem, EventShopOfferItemData>> offerPool;
};
DESCRIBE(EventShopView, currencyLabel, secondCurrencyLabel, hintLabel, endsInLabel, offerContainer)

#define BRASTEL_EVENT_SHOP_DIALOG(Type)                        \
    class Type final : public Type##Base {                     \
    public:                                                    \
        using BaseUI::Open;                                    \
        void Open(std::shared_ptr<GameEvent> event) override { \
            BaseUI::Open();                                    \
            shopView->Open(std::move(event));                  \
        }                                                      \
        EventShopView& View() { return *shopView; }            \
                                                               \
    private:                                                   \
        DESCRIBED_PRIVATELY(Type)                              \
        Ref<EventShopView> shopView;                           \
    };                                                         \
    DESCRIBE_DERIVED(Type, BaseUI, shopView)

BRASTEL_EVENT_SHOP_DIALOG(PirateShopUI)
BRASTEL_EVENT_SHOP_DIALOG(HalloweenShopUI)
BRASTEL_EVENT_SHOP_DIALOG(ChristmasShopUI)
BRASTEL_EVENT_SHOP_DIALOG(EasterShopUI)

#undef BRASTEL_EVENT_SHOP_DIALOG

}
