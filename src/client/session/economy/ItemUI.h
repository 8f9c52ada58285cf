// The base of the dialogs that show one thing large, and beside it what there is to say and do: information
// and purchases. Skins and trails are seen on a character, all else as a picture.
#pragma once

#include "engine/controls/Button.h"
#include "src/client/render/previews/SkinPreview.h"
#include "src/client/render/previews/TrailPreview.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/rewards/RarityBadge.h"
#include "src/client/ui/rewards/RewardPicture.h"

namespace Brastel {

struct Blueprint;
struct Skin;

class ItemUI : public BaseUI {
public:
    void OnClickAuthorInfo();  // the profile of whoever has designed the skin

protected:
    DESCRIBED_PRIVATELY(ItemUI)

    // To be called once the dialog is open.
    void ShowSkin(const Skin& skin);
    void ShowTrail(const Blueprint& blueprint);
    RewardPicture& ShowPicture(const std::string& title);  // its caller says which
    RarityBadge& ShowBadge();

    Ref<Label> titleLabel;
    Ref<RarityBadge> rarityBadge;
    Ref<Button> authorButton;
    Ref<RewardPicture> picture;
    Ref<SkinPreview> skinPreview;
    Ref<TrailPreview> trailPreview;
    Ref<Object> nightLabel;
    Ref<Label> descriptionLabel;

private:
    void Clear();

    std::string authorId;
};
DESCRIBE_DERIVED(
    ItemUI, BaseUI, titleLabel, rarityBadge, authorButton, picture, skinPreview, trailPreview, nightLabel,
    descriptionLabel, OnClickAuthorInfo)

}
