// The cards and rows of events: active ones, those to come, and past ones.
#pragma once

#include "engine/controls/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/GameEvent.h"

namespace Brastel {

// What they have in common. Events that the player hasn't unlocked tell how to get there.
class EventItem : public Component, public IPoolItem<std::shared_ptr<GameEvent>> {
public:
    void Initialize(const std::shared_ptr<GameEvent>& newEvent) override;
    void ShowTime() { timeLabel->SetText(GetTimeText()); }  // as it passes

protected:
    DESCRIBED_PRIVATELY(EventItem)
    virtual std::string GetTimeText() const = 0;
    virtual bool IsNew() const { return false; }

    Ref<Image> icon;
    Ref<Label> nameLabel, timeLabel, descriptionLabel, lockedLabel;
    Ref<Object> timeGo, lockedGo, newGo;
    Ref<Object> arrow;  // of what opens; null on events to come
    std::shared_ptr<GameEvent> event;
};
DESCRIBE(EventItem, icon, nameLabel, timeLabel, descriptionLabel, lockedLabel, timeGo, lockedGo, newGo, arrow)

class ActiveEventItem final : public EventItem {
public:
    void OnClickSelect();

private:
    std::string GetTimeText() const override;
    bool IsNew() const override;
};
DESCRIBE_DERIVED(ActiveEventItem, EventItem, OnClickSelect)

class UpcomingEventItem final : public EventItem {
    std::string GetTimeText() const override;
    bool IsNew() const override;
};
DESCRIBE_DERIVED(UpcomingEventItem, EventItem)

class PastEventItem final : public EventItem {
public:
    void Initialize(const std::shared_ptr<GameEvent>& newEvent) override;
    void OnClickSelect();

private:
    std::string GetTimeText() const override;
};
DESCRIBE_DERIVED(PastEventItem, EventItem, OnClickSelect)

}
