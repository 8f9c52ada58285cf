// The players of a match, one below the other. While it goes on the list follows it.
#pragma once

#include <optional>

#include "src/client/ui/lists/RankedRows.h"
#include "src/features/match/standings/RacePlayerItem.h"

namespace Brastel {

class StandingsList final : public Component {
public:
    static constexpr double REVEAL_PAUSE = 0.3;  // seconds of real time from row to row
    using Rows = std::vector<RacePlayerItemData>;

    void Set(const Rows& data);  // at once, whatever was moving
    void Follow(Rows data);

    const std::vector<Ref<RacePlayerItem>>& Items() { return Players().GetActiveItems(); }
    void Hide();       // the rows wait
    Routine Reveal();  // and come, one after the other
    void ShowEmote(int playerId, const std::string& emote);

    std::function<void(const RacePlayerItemData&)> onClickPlayer;

private:
    DESCRIBED_PRIVATELY(StandingsList)
    using Ranking = RankedRows<RacePlayerItem, RacePlayerItemData>;

    Ranking& Players();

    Ref<Object> rows;  // holds them
    Ref<LayoutSorter> layoutSorter;
    Ref<Object> noPlayersGo;  // seen instead of rows

    std::optional<Ranking>
        players;  // made when it is first needed: blocks of teams are copied with their lists
};
DESCRIBE(StandingsList, rows, layoutSorter, noPlayersGo)

}
