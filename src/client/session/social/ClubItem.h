// A club in a list. A tap shows it.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

struct ClubItemData {
    Club club;
    std::optional<DateTime> date;                      // of the request or the invitation
    std::optional<int> reports;                        // that wait for a moderator
    std::function<TooltipBuilder::Options()> options;  // of the menu, before those that it always has
};

class ClubItem final : public Component, public IPoolItem<ClubItemData> {
public:
    void Initialize(const ClubItemData& data) override;
    void OnClickSelect();
    void OnLongPressTooltip();
    const ClubItemData& Data() const { return data; }

private:
    DESCRIBED_PRIVATELY(ClubItem)

    Ref<ClubIconView> clubIconView;
    Ref<Label> nameLabel, joinTypeLabel, memberLabel, trophyLabel, requiredTrophyLabel, dateLabel,
        reportLabel;
    Ref<Object> reportsGo;

    ClubItemData data;
};
DESCRIBE(
    ClubItem, clubIconView, nameLabel, joinTypeLabel, memberLabel, trophyLabel, requiredTrophyLabel,
    dateLabel, reportLabel, reportsGo, OnClickSelect, OnLongPressTooltip)

}
