// What developers see of the line to a match: how long it takes, what comes and goes, and how many snapshots
// of each runner are still to be shown.
#pragma once

#include <string>
#include <utility>

#include "engine/data/NumberText.h"
#include "src/client/backend/MatchConnection.h"
#include "src/client/render/OnlineGhost.h"
#include "src/client/ui/debug/DebugInfo.h"

namespace Brastel {

// `ghostOf` gives the ghost of a runner, or null.
template <class Runners, class GhostOf>
void ShowConnection(const MatchConnection& connection, const Runners& runners, GhostOf&& ghostOf) {
    DebugInfo* info = DebugInfo::Shown();
    if (!info) return;
    info->AddGeneralInfo("Ping: " + std::to_string(connection.Latency()));
    if (info->Mode() != DebugInfoMode::ALL) return;
    std::string text = "R: " + FormatNumber(connection.ReceivedBandwidth(), "0.0") +
                       " S: " + FormatNumber(connection.SentBandwidth(), "0.0") + " BC:";
    const char* separator = " ";
    for (const auto& [playerId, runner] : runners) {
        const OnlineGhost* ghost = ghostOf(runner);
        if (ghost) text += std::exchange(separator, ", ") + std::to_string(ghost->AvailableSnapshots());
    }
    info->AddDetailedInfo(text);
}

}
