// The players of a match, one below the other.
//
// While the match goes on the list follows it: when only the order changes, the rows move to their new places
// before everybody's eyes. What comes meanwhile waits, and of that only the newest counts.
#pragma once

#include <optional>

#include "src/client/ui/widgets/LayoutSorter.h"
#include "src/features/match/RacePlayerItem.h"

namespace Brastel {

class StandingsList final : public Component {
public:
    static constexpr double REVEAL_PAUSE = 0.3;  // seconds of real time from row to row
    using Rows = std::vector<RacePlayerItemData>;

    void Set(const Rows& data);  // at once, whatever was moving
    void Update(Rows data);

    const std::vector<Ref<RacePlayerItem>>& Items() { return Pool().GetActiveItems(); }
    void Hide();       // the rows wait
    Routine Reveal();  // and come, one after the other
    void ShowEmote(int playerId, const std::string& emote);

    std::function<void(const RacePlayerItemData&)> onClickPlayer;

private:
    DESCRIBED_PRIVATELY(StandingsList)
    using Players = ItemPool<RacePlayerItem, RacePlayerItemData>;

    Players& Pool();
    Routine ShowUpdates();
    void Bind(const Rows& data);

    Ref<Object> rows;  // holds them
    Ref<LayoutSorter> layoutSorter;
    Ref<Object> noPlayersGo;  // seen instead of rows

    std::optional<Players> players;  // made when it is first needed: blocks of teams are copied with their lists
    std::optional<Rows> next;
    RoutineHandle updating;
};
DESCRIBE(StandingsList, rows, layoutSorter, noPlayersGo)

}
