/*
 * Shows a box large with a text on what can be in it. The picture comes from a reward that carries
 * only the type.
 */
#include "src/client/session/economy/BoxInfoUI.h"

#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(BoxInfoUI)

namespace {

// The text's key comes from the type's name, but the epic mega box borrows that of the mega box
// and adds a line.
std::string GetBoxInfo(ClaimableRewardType type) {
    if (type != ClaimableRewardType::MEGA_BOX_EPIC) return Localization::Get(LowerCaseName(type) + "_info");
    return Localization::Get("mega_box_info") + "<br><br>" +
           Localization::Get("guaranteed_epic_blueprint_last_draw");
}

}

void BoxInfoUI::Open(ClaimableRewardType type) {
    BaseUI::Open();
    const ClaimableReward box{.type = type};
    ShowPicture(box.GetText()).Show(box);
    // ShowPicture has just hidden the description, so it is switched on after that call.
    descriptionLabel->object->SetActive(true);
    descriptionLabel->SetText(GetBoxInfo(type));
}

}
