/*
 * Sets objects active or inactive when they are enabled. ObjectSwitch::Initialize asks the
 * IsWanted of its subclass, which judges by season or platform; the seasons go by the time of the
 * server.
 */
#include "src/client/ui/widgets/ObjectSwitches.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/local/LocalData.h"
#include "src/shared/records/GameSettings.h"

namespace Brastel {

REGISTER_COMPONENT(BlurOverlay)
REGISTER_COMPONENT(EnableForChristmasMenu)
REGISTER_COMPONENT(EnableForHalloweenMenu)
REGISTER_COMPONENT(EnableInPlatform)
REGISTER_COMPONENT(DisableOnStart)

void BlurOverlay::OnEnable() {
    // Read only here, so a changed setting shows when the overlay is next enabled.
    const bool blurs = LocalData::Instance().settings.video.useBlur;
    blurGo->SetActive(blurs);
    noBlurGo->SetActive(!blurs);
}

// With a target the own object stays as it is, and can judge again when next enabled.
void ObjectSwitch::Initialize() { (targetGo ? *targetGo : *object).SetActive(IsWanted()); }

bool EnableForChristmasMenu::IsWanted() const {
    // Without game settings neither season's object is shown.
    const GameSettings* settings = GetGameSettings().get();
    return settings && settings->IsChristmasMenuActive(ServerTime::Now());
}

bool EnableForHalloweenMenu::IsWanted() const {
    const GameSettings* settings = GetGameSettings().get();
    return settings && settings->IsHalloweenMenuActive(ServerTime::Now());
}

bool EnableInPlatform::IsWanted() const {
    // An empty list matches no platform, so the object is hidden.
    return std::ranges::find(platforms, CurrentPlatform()) != platforms.end();
}

}
