/*
 * Shows the rows of a match and keeps them up to date. Set binds new data at once and cuts off any
 * movement, while Update leaves the data in next for the ShowUpdates routine, which slides the
 * rows to their places before it binds. Both end in Bind, which fills the pool of items.
 */
#include "src/features/match/StandingsList.h"

#include <algorithm>

#include "src/client/ui/widgets/ResizeBasedOnChild.h"

namespace Brastel {

REGISTER_COMPONENT(StandingsList)

namespace {

int32_t PlaceOf(int playerId, const StandingsList::Rows& rows) {
    auto found = std::ranges::find(rows, playerId, [](const auto& row) { return row.player.playerId; });
    return found == rows.end() ? -1 : int32_t(found - rows.begin());
}

}

StandingsList::Players& StandingsList::Pool() {
    if (!players) {
        players.emplace(*rows, [this](RacePlayerItem& item) {
            // Looks onClickPlayer up at the click, so it may be set after the rows were made.
            item.onClick = [this](const RacePlayerItemData& data) {
                if (onClickPlayer) onClickPlayer(data);
            };
        });
    }
    return *players;
}

void StandingsList::Set(const Rows& data) {
    // The waiting data and the routine go first; otherwise older rows could be bound over these.
    next.reset();
    updating.Stop();
    layoutSorter->Finish();
    Bind(data);
}

void StandingsList::Bind(const Rows& data) {
    Pool().Set(data, true);
    if (noPlayersGo) noPlayersGo->SetActive(data.empty());
    if (auto* panel = Get<ResizeBasedOnChild>()) panel->UpdateSize();
}

void StandingsList::Update(Rows data) {
    next = std::move(data);
    // A routine that is still running finds next by itself; a second one would sort the same rows
    // at the same time.
    if (updating.HasEnded()) updating = Run(ShowUpdates());
}

Routine StandingsList::ShowUpdates() {
    while (next) {
        // Emptied before the waits below, so data that arrives during them brings another round.
        const Rows data = *std::exchange(next, std::nullopt);
        std::vector<int32_t> order;
        // The new place of each row now shown: A, B, C becoming B, A, C gives 1, 0, 2, and a
        // player who has left gives -1.
        for (const auto& item : Items()) order.push_back(PlaceOf(item->Data.player.playerId, data));
        if (LayoutSorter::IsValid(order)) {  // nobody has left or stepped between
            RoutineHandle sort = layoutSorter->Sort(order, Pool().siblingIndexOffset);
            co_await sort;
        }
        Bind(data);
        co_await NextFrame();
    }
}

void StandingsList::Hide() {
    for (const auto& item : Items()) item->Hide();
}

void StandingsList::ShowEmote(int playerId, const std::string& emote) {
    for (const auto& item : Items()) {
        if (item->Data.player.playerId == playerId) return item->ShowEmote(emote);
    }
}

Routine StandingsList::Reveal() {
    // A copy, since the pool's list may change during the pauses.
    const auto items = Items();
    for (const auto& item : items) {
        if (item) item->Show();
        co_await RealSeconds(REVEAL_PAUSE);
    }
}

}
