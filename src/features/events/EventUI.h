// A race of teams on the level of an event, or a season of the rated queues: what it is about, the way into
// its queue, and its results.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/shared/records/GameEvent.h"

namespace Brastel {

class EventUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/event";
    using BaseUI::Open;
    void Open(std::shared_ptr<GameEvent> newEvent);

    void OnClickPlay();
    void OnClickLeaderboard();

private:
    DESCRIBED_PRIVATELY(EventUI)
    Routine FollowTime();

    Ref<Image> sceneImage, rewardImage;
    Ref<Label> titleLabel, endsInLabel, descriptionLabel, rewardLabel;
    Ref<Object> rewardGo, playButton;
    std::shared_ptr<GameEvent> event;
};
DESCRIBE_DERIVED(
    EventUI, BaseUI, sceneImage, rewardImage, titleLabel, endsInLabel, descriptionLabel, rewardLabel,
    rewardGo, playButton, OnClickPlay, OnClickLeaderboard)

}
