/*
 * Switches objects on or off by the player's admin flag and the clean interface setting, when the
 * component is created and again whenever InitializeAll is called.
 */
#include "src/client/session/EnableForAdmin.h"

#include "engine/object/Runtime.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(EnableForAdmin)

void EnableForAdmin::Initialize() {
    if (!targetGo) targetGo = object;
    targetGo->SetActive(
        !needAdminBuild && Session().User->admin && !LocalData::Instance().settings.general.cleanInterface);
}

void EnableForAdmin::InitializeAll() {
    // Collected before the first is initialized, since that switches objects on and off.
    std::vector<EnableForAdmin*> found;
    for (const auto& scene : Runtime::Current().Scenes()) scene->Root().CollectInTree(found);
    for (EnableForAdmin* one : found) one->Initialize();
}

}
