// A ranked level as a card, with the speed points that the player has on it, and could have.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/images/MedalIcon.h"
#include "src/client/ui/images/RemoteImageLoader.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/levels/Ranked.h"

namespace Brastel {

// Speed points as they are shown everywhere: whole ones, half of one rounded to the even neighbour.
std::string GetSpeedPointsText(float speedPoints);

class RankedLevelItem final : public Component, public IPoolItem<RankedLevel> {
public:
    void Initialize(const RankedLevel& level) override;

    void OnClickPlay();
    void OnLongPressTooltip();
    void OnClickAuthorInfo() { ShowUser(); }

    void Play();
    void ShowUser();

private:
    DESCRIBED_PRIVATELY(RankedLevelItem)

    Ref<RemoteImageLoader> thumbnail;
    Ref<Label> nameLabel, authorLabel, speedPointsLabel, maxSpeedPointsLabel;
    Ref<Object> officialGo, authorGo;
    Ref<MedalIcon> medalIcon;
    RankedLevel rankedLevel;
};
DESCRIBE(
    RankedLevelItem, thumbnail, nameLabel, authorLabel, speedPointsLabel, maxSpeedPointsLabel, officialGo,
    authorGo, medalIcon, OnClickPlay, OnLongPressTooltip, OnClickAuthorInfo)

}
