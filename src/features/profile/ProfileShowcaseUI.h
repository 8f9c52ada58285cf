// Dresses one of the characters of the profile: with a skin, a trail and a second trail that the player owns.
#pragma once

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Label.h"
#include "src/client/render/previews/TrailPreview.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/profile/ChoiceItem.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

DESCRIBED_ENUM(ProfileShowcaseTab, SKIN, TRAIL, SECONDARY_TRAIL)

class ProfileShowcaseUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/profile_showcase";

    void Open(int index);  // 0: what the player wears
    void Close(std::function<void()> callback = nullptr) override;

    // The pool needs the container object, so it is made here and not together with the dialog;
    // code that fills the list relies on OnCreate having run.
    void OnCreate() override { cosmeticPool.emplace(*cosmeticContainer); }

private:
    DESCRIBED_PRIVATELY(ProfileShowcaseUI)
    using BaseUI::Open;
    void OnChooseTab(int tab);
    void OnClickSave();
    void OnClickDisable();
    void SaveCosmetics();
    void SaveShowcase(bool enabled);

    // `part` points to one string member of a showcase, so the same method can serve
    // &CosmeticShowcase::skin, &CosmeticShowcase::trail and &CosmeticShowcase::secondaryTrail.
    void Choose(std::string CosmeticShowcase::* part, const std::string& id);
    std::vector<ChoiceItemData> GetSkins();
    // Takes the member rather than the tab, since both trails of a showcase are strings of the
    // same type.
    std::vector<ChoiceItemData> GetTrails(std::string CosmeticShowcase::* part);
    void UpdateHeaderUI();
    void UpdateUI();
    void UpdateProfile();

    Ref<TrailPreview> trailPreview;
    Ref<ToggleGroup> tabs;
    Ref<Label> secondaryTrailToggleLabel;
    Ref<Object> cosmeticContainer;
    Ref<Button> disableButton;

    int index = 0;
    CosmeticShowcase draft;  // it counts once it is saved
    ProfileShowcaseTab currentTab{};
    // Stays empty until OnCreate, because the pool cannot be built without its container.
    std::optional<ChoiceItemPool> cosmeticPool;
};
DESCRIBE_DERIVED(
    ProfileShowcaseUI, BaseUI, trailPreview, tabs, secondaryTrailToggleLabel, cosmeticContainer,
    disableButton, OnChooseTab, OnClickSave, OnClickDisable)

}
