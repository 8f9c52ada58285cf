/*
 * Shows one of several level lists under a row of tabs. Initialize and OnChoose settle `current`,
 * and UpdateUI then draws tabs, locks and the visible list from it. Toggles, `tabTexts` and
 * `views` are matched by position, so each view needs a toggle and a text at its own index.
 */
#include "src/features/levels/LevelPages.h"

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureLocks.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LevelPages)

// Another player may have signed in, who hasn't unlocked what the last one looked at.
void LevelPages::Initialize() {
    if (!IsOpen(current)) current = 0;
    for (const Ref<LevelListView>& view : views) view->Initialize();
    UpdateUI();
}

bool LevelPages::IsOpen(int index) const {
    const std::optional<Feature> feature = views[size_t(index)]->GetRequiredFeature();
    return !feature || HasFeature(*feature);
}

void LevelPages::UpdateUI() {
    std::vector<Toggle*> toggles;
    tabs->object->CollectInTree(toggles, true);
    for (size_t n = 0; n < views.size(); ++n) {
        const std::string lock = IsOpen(int(n)) ? "" : "<sprite name=\"lock\"> ";
        toggles[n]->object->GetInTree<Label>(true)->SetText(lock + Localization::Get(tabTexts[n]));
        views[n]->object->SetActive(int(n) == current);
    }
    tabs->ChooseWithoutNotify(current);
    views[size_t(current)]->UpdateUI();
}

void LevelPages::OnChoose(int index) {
    if (IsOpen(index)) {
        current = index;
    } else {
        // `current` stays as it was, so UpdateUI puts the tab row back on the open page.
        CheckFeature(*views[size_t(index)]->GetRequiredFeature());
    }
    UpdateUI();
}

}
