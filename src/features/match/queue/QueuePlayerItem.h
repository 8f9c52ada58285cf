// A player who is introduced before a race: drops onto the stage, with a plate that tells who it is.
#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/animation/AnimController.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/level/AudioPreset.h"
#include "src/shared/records/match/Player.h"

namespace Brastel {

class QueuePlayerItem final : public Component, public IPoolItem<Player> {
public:
    void Initialize(const Player& player) override;
    void Show();
    void Hide();

private:
    DESCRIBED_PRIVATELY(QueuePlayerItem)

    Ref<AnimController> animController;
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> nameLabel, clubLabel;
    Ref<StyledBox> plate;
    Ref<Object> glowGo;  // the player's own character
    std::shared_ptr<const AudioPreset> showAudioPreset;
};
DESCRIBE(
    QueuePlayerItem, animController, playerIconView, skinView, nameLabel, clubLabel, plate, glowGo,
    showAudioPreset)

}
