// The characters that run beside each other in the player's profile: the one that the player wears, and
// others to show off.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

// What one slot needs to draw itself. The showcase is a copy, so the item does not depend on the
// user's record staying unchanged.
struct ProfileShowcaseItemData {
    int index = 0;  // 0 is what the player wears
    CosmeticShowcase showcase;
};

// One slot in the list. Initialize may run again with another slot's data, so it sets every part
// anew.
class ProfileShowcaseItem final : public Component, public IPoolItem<ProfileShowcaseItemData> {
public:
    void Initialize(const ProfileShowcaseItemData& data) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(ProfileShowcaseItem)

    Ref<Label> titleLabel, lockedLabel;
    Ref<SkinView> skinView;
    Ref<TrailView> trailView, secondaryTrailView;
    Ref<Object> noSecondaryTrailGo, selectedGo, lockedGo;

    // Both are kept from the last Initialize, because the click comes later and brings no data:
    // index says which slot to edit, isLocked whether to react at all.
    int index = 0;
    bool isLocked = false;
};
DESCRIBE(
    ProfileShowcaseItem, titleLabel, lockedLabel, skinView, trailView, secondaryTrailView, noSecondaryTrailGo,
    selectedGo, lockedGo, OnClickSelect)

class ProfileShowcaseListUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/profile_showcase_list";

    // Builds the slots from the session's user on each opening, so saved changes show up the next
    // time.
    void Open() override;

    void OnCreate() override { profileShowcasePool.emplace(*profileShowcaseContainer); }

private:
    DESCRIBED_PRIVATELY(ProfileShowcaseListUI)

    Ref<Object> profileShowcaseContainer;

    // Made in OnCreate, which has to run before Open fills it.
    std::optional<ItemPool<ProfileShowcaseItem, ProfileShowcaseItemData>> profileShowcasePool;
};
DESCRIBE_DERIVED(ProfileShowcaseListUI, BaseUI, profileShowcaseContainer)

}
