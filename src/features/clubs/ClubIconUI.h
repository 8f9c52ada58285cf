// The shields that a club can have.
#pragma once

#include <functional>

#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

// A tap goes up to the ClubIconUI among the row's parents, so the row works only inside that
// dialog.
class ClubIconItem final : public Component, public IPoolItem<ClubIcon> {
public:
    void Initialize(const ClubIcon& icon) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(ClubIconItem)

    Ref<ClubIconView> clubIconView;
    // A copy, so the tap can still name the icon after Initialize has returned.
    ClubIcon clubIcon;
};
DESCRIBE(ClubIconItem, clubIconView, OnClickSelect)

class ClubIconUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/club_icon";
    using Callback = std::function<void(const std::string& clubIcon)>;

    // The base's Open is private here, because without a callback a tap would have nothing to
    // call.
    void Open(Callback callback);  // which is called once, unless the player goes back
    void Select(const std::string& clubIcon);

    // A pool can't be made without its container, so it starts empty; Open relies on this having
    // run.
    void OnCreate() override { clubIconPool.emplace(*clubIconContainer); }

private:
    DESCRIBED_PRIVATELY(ClubIconUI)
    using BaseUI::Open;

    Ref<Object> clubIconContainer;

    Callback callback;
    std::optional<ItemPool<ClubIconItem, ClubIcon>> clubIconPool;
};
DESCRIBE_DERIVED(ClubIconUI, BaseUI, clubIconContainer)

}
