/*
 * Opens the dialog on one blueprint, listing its materials through a pool that OnCreate builds on
 * the container.
 */
#include "src/client/session/economy/TrailInfoUI.h"

namespace Brastel {

REGISTER_COMPONENT(TrailInfoUI)

void TrailInfoUI::OnCreate() { blueprintMaterialPool.emplace(*blueprintMaterialContainer); }

void TrailInfoUI::Open(const Blueprint& blueprint) {
    BaseUI::Open();
    ShowTrail(blueprint);
    trailCategoryLabel->SetText(GetText(blueprint.category));
    blueprintMaterialPool->Set(blueprint.materials);
}

}
