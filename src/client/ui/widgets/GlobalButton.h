// A floating button that several pages share: it is seen while at least one of them asks for it.
//
//     groupButton->AddRequest("home");   while the page is open
//     groupButton->RemoveRequest("home");
//
// ShellButtons.h has the two that there are.
#pragma once

#include "src/client/animation/AnimController.h"

namespace Brastel {

class GlobalButton final : public Component {
public:
    void AddRequest(const std::string& code);
    void RemoveRequest(const std::string& code);

private:
    DESCRIBED_PRIVATELY(GlobalButton)
    void UpdateUI();

    Ref<AnimController> animController;
    Ref<Object> layer;  // lies over the page that asked last, and below what opens later
    std::vector<std::string> requests;
};
DESCRIBE(GlobalButton, animController, layer)

}
