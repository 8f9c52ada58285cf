// An award of a player: in the profile, which shows the favourites, and in the list of all.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/session/Badge.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/players/UserBadge.h"

namespace Brastel {

struct UserProfile;

namespace UserBadges {

// Takes the dots from the favourites, or from the others, and tells the server that the player knows them.
void MarkAsSeen(UserProfile& profile, bool favorite);

}

class UserBadgeItem final : public Component, public IPoolItem<UserBadge> {
public:
    void Initialize(const UserBadge& badge) override;
    void UpdateUI();
    void OnClickFavorite();

private:
    DESCRIBED_PRIVATELY(UserBadgeItem)

    Ref<StyledBox> containerImage;
    Ref<Image> iconImage;
    Ref<Label> label;
    Ref<StaticBadge> newBadge;
    Ref<Object> favoriteGo, favoriteSelectedGo;
    bool showFavoriteForLocalUser = false;  // in the list of all

    UserBadge badge;
};
DESCRIBE(
    UserBadgeItem, containerImage, iconImage, label, newBadge, favoriteGo, favoriteSelectedGo,
    showFavoriteForLocalUser, OnClickFavorite)

}
