/*
 * Writes APP_VERSION after a "v" once at the start, if its object has a label.
 */
#include "src/client/ui/widgets/AppVersionLabel.h"

#include "engine/widgets/Label.h"
#include "src/shared/core/VersionUtils.h"

namespace Brastel {

REGISTER_COMPONENT(AppVersionLabel)

void AppVersionLabel::OnStart() {
    if (auto* label = Get<Label>()) label->SetText("v" + std::string(APP_VERSION));
}

}
