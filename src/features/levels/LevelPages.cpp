#include "src/features/levels/LevelPages.h"

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureLocks.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LevelPages)

void LevelPages::Initialize() {
    for (const Ref<LevelListView>& view : views) view->Initialize();
    UpdateUI();
}

void LevelPages::UpdateUI() {
    std::vector<Toggle*> toggles;
    tabs->object->CollectInTree(toggles, true);
    for (size_t n = 0; n < views.size(); ++n) {
        const std::optional<Feature> feature = views[n]->GetRequiredFeature();
        const std::string lock = feature && !HasFeature(*feature) ? "<sprite name=\"lock\"> " : "";
        toggles[n]->object->GetInTree<Label>(true)->SetText(lock + Localization::Get(tabTexts[n]));
        views[n]->object->SetActive(int(n) == current);
    }
    tabs->ChooseWithoutNotify(current);
    views[size_t(current)]->UpdateUI();
}

void LevelPages::OnChoose(int index) {
    const std::optional<Feature> feature = views[size_t(index)]->GetRequiredFeature();
    if (!feature || CheckFeature(*feature)) current = index;
    UpdateUI();
}

}
