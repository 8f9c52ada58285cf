// The picture of anything that can be won or bought: cosmetics as they look, all else by its sign.
//
//     <Object id="picture" template="widgets/reward_picture" width="120" height="120"/>
//     picture->Show(offer.reward);
#pragma once

#include "src/client/ui/images/ImageLoader.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

struct BlueprintMaterial;

class RewardPicture final : public ImageLoader {
public:
    void Show(const ClaimableReward& reward);
    void Show(const RewardItem& item);
    void Show(const BlueprintMaterial& ingredient);
    void ShowSprite(const std::string& spriteAddress, Color color = Color::White());
    void Fade();  // what is taken; until it shows something again
};
DESCRIBE_DERIVED(RewardPicture, ImageLoader)

}
