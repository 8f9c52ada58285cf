/*
 * Fills the card of one material and opens its tooltip on a tap.
 */
#include "src/client/session/economy/TrailInfoMaterialItem.h"

#include "src/client/ui/popups/TooltipController.h"

namespace Brastel {

REGISTER_COMPONENT(TrailInfoMaterialItem)

void TrailInfoMaterialItem::Initialize(const BlueprintMaterial& data) {
    // Kept as a member, since the tap comes long after this call, when the reference may no longer
    // be valid.
    blueprintMaterial = data;
    icon->Show(data);
    infoLabel->SetText(data.GetInfoText());
    amountLabel->SetText(std::to_string(data.amount));
    rarityFrame->Show(data.GetRarity());
}

void TrailInfoMaterialItem::OnClickInfo() {
    TooltipController::Instance().Open(
        *object, TooltipSide::TOP, false,
        {{.text = blueprintMaterial.GetTooltipText(), .type = TooltipOptionType::TEXT}});
}

}
