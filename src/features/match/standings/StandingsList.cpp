/*
 * Shows the rows of a match and passes clicks on them to onClickPlayer. All access goes through
 * Players(), which creates the ranking on first use and matches rows to players by playerId.
 */
#include "src/features/match/standings/StandingsList.h"

#include "src/client/ui/widgets/ResizeBasedOnChild.h"

namespace Brastel {

REGISTER_COMPONENT(StandingsList)

StandingsList::Ranking& StandingsList::Players() {
    if (players) return *players;
    auto idOf = [](const RacePlayerItemData& row) { return row.player.playerId; };
    players.emplace(*this, *rows, *layoutSorter, idOf, [this](RacePlayerItem& item) {
        item.onClick = [this](const RacePlayerItemData& data) {
            // Looked up at the time of the click, so onClickPlayer may be set after the rows were
            // made.
            if (onClickPlayer) onClickPlayer(data);
        };
    });
    players->onBound = [this] {
        if (noPlayersGo) noPlayersGo->SetActive(Items().empty());
        if (auto* panel = Get<ResizeBasedOnChild>()) panel->UpdateSize();
    };
    return *players;
}

void StandingsList::Set(const Rows& data) { Players().Set(data); }

void StandingsList::Follow(Rows data) { Players().Update(std::move(data)); }

void StandingsList::Hide() {
    for (const auto& item : Items()) item->Hide();
}

void StandingsList::ShowEmote(int playerId, const std::string& emote) {
    for (const auto& item : Items()) {
        if (item->Data.player.playerId == playerId) return item->ShowEmote(emote);
    }
}

Routine StandingsList::Reveal() {
    // A copy, because the list can change during the pauses; an item that has gone by then is
    // skipped.
    const auto items = Items();
    for (const auto& item : items) {
        if (item) item->Show();
        co_await RealSeconds(REVEAL_PAUSE);
    }
}

}
