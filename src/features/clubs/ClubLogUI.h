// What has happened in the player's club, the latest first.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/lists/LongList.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

// One line of the log. Its age is worked out in Initialize and doesn't count on by itself.
class ClubLogItem final : public Component, public IPoolItem<ClubLogEntry> {
public:
    void Initialize(const ClubLogEntry& entry) override;

private:
    DESCRIBED_PRIVATELY(ClubLogItem)

    Ref<Label> textLabel, timeLabel;
};
DESCRIBE(ClubLogItem, textLabel, timeLabel)

class ClubLogUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/club_log";

    // The entries may come in any order. They are taken by value because they are sorted and then
    // moved into the list.
    void Open(std::vector<ClubLogEntry> newEntries);

    void OnCreate() override { entries.emplace(*entryList); }

private:
    DESCRIBED_PRIVATELY(ClubLogUI)
    using BaseUI::Open;

    Ref<Object> entryList;

    // Empty until OnCreate has bound it to entryList, which must have happened before Open fills
    // it.
    std::optional<LongList<ClubLogItem, ClubLogEntry>> entries;
};
DESCRIBE_DERIVED(ClubLogUI, BaseUI, entryList)

}
