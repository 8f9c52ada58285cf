/*
 * Opens `url` when the button on its object is clicked, reading it only then.
 */
#include "src/client/ui/widgets/OpenLinkButton.h"

#include "engine/controls/Button.h"
#include "engine/platform/Desktop.h"

namespace Brastel {

REGISTER_COMPONENT(OpenLinkButton)

void OpenLinkButton::OnCreate() {
    Get<Button>()->onClick.Add(this, [this] {
        if (!url.empty()) Desktop::OpenWebAddress(url);
    });
}

}
