// A member's request for a material, to which the others give. The player's own has no buttons.
#pragma once

#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/popups/StepToast.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

// One row of a pool. It keeps the request that it shows now and the amount chosen for it.
class ClubMaterialRequestItem final : public Component, public IPoolItem<UserClubMaterialRequest> {
public:
    void Initialize(const UserClubMaterialRequest& request) override;

    void OnClickDecreaseAmount();
    void OnClickIncreaseAmount();
    void OnClickDonate();

private:
    DESCRIBED_PRIVATELY(ClubMaterialRequestItem)
    void Donate(const UserClubMaterialRequest& receiver, int amount);
    // Works out the maximum anew and sets the chosen amount to it, so what was picked with the
    // buttons is lost.
    void UpdateDonationUI();
    void UpdateDonationLabel();

    Ref<Image> materialIcon;
    Ref<StyledBox> rarityFrame;
    Ref<Label> displayNameLabel, timeLabel, progressLabel, ownedLabel, donatedLabel, donationAmountLabel;
    Ref<Slider> progressSlider;
    Ref<Object> donationGo;
    Ref<Button> donateButton;
    Ref<StepToast> stepToast;

    // A copy: changes to the session's request reach it only through another Initialize.
    UserClubMaterialRequest request;
    // If anything can be given, the amount stays from 1 to the maximum. Otherwise both are 0 or
    // less, and OnClickDonate does nothing.
    int donationAmount = 0, maxDonationAmount = 0;
};
DESCRIBE(
    ClubMaterialRequestItem, materialIcon, rarityFrame, displayNameLabel, timeLabel, progressLabel,
    ownedLabel, donatedLabel, donationAmountLabel, progressSlider, donationGo, donateButton, stepToast,
    OnClickDecreaseAmount, OnClickIncreaseAmount, OnClickDonate)

}
