// A level that a player has made, as a card: picture, medal, author and likes. A tap plays it; in the level
// picker it chooses it.
#pragma once

#include <memory>

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/images/MedalIcon.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

struct Level;

struct LevelItemData {
    std::shared_ptr<const Level> level;
    int likes = 0;            // of all time, or of the time that the list is about
    bool dailyLevel = false;  // today's
};

class LevelItem final : public Component, public IPoolItem<LevelItemData> {
public:
    void Initialize(const LevelItemData& newData) override;

    void OnClickPlay();
    void OnLongPressTooltip();
    void OnClickAuthorInfo() { ShowUser(); }

    void Play();
    void ShowUser();

private:
    DESCRIBED_PRIVATELY(LevelItem)

    Ref<Image> thumbnailImage;
    Ref<Label> nameLabel, versionLabel, dateLabel, authorLabel, authorTimeLabel, likesLabel;
    Ref<MedalIcon> medalIcon;
    LevelItemData data;
};
DESCRIBE(
    LevelItem, thumbnailImage, nameLabel, versionLabel, dateLabel, authorLabel, authorTimeLabel, likesLabel,
    medalIcon, OnClickPlay, OnLongPressTooltip, OnClickAuthorInfo)

}
