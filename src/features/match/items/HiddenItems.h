// What events hide in the levels of races: things to collect, and the portal to the secret skin.
#pragma once

#include <memory>
#include <vector>

#include "engine/object/Object.h"
#include "src/features/match/items/EventItemController.h"
#include "src/features/match/items/SecretSkinEventController.h"

namespace Brastel {

class GameScreen;
class MatchSession;

class HiddenItems final : public Component {
public:
    static std::vector<EventType> Find();  // what the current race hides for collection events

    void LevelBuilt();
    void ResetState();
    std::shared_ptr<const AudioPreset> PortalMusic() const;  // null without a portal that is open

private:
    DESCRIBED_PRIVATELY(HiddenItems)

    Ref<GameScreen> gameScreen;
    Ref<MatchSession> match;
    Ref<SecretSkinEventController> secretSkinEventController;
    Ref<EventItemController> eventItems;
    std::shared_ptr<const AudioPreset> portalActiveMusicAudioPreset;

    std::unique_ptr<SecretSkinRace> portalRace;
};
DESCRIBE(HiddenItems, gameScreen, match, secretSkinEventController, eventItems, portalActiveMusicAudioPreset)

}
