// Offers, what the player owns, lobbies, links, and the replays of old installs.
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/backend/calls/ShopService.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/features/debug/DebugController.h"
#include "src/features/debug/commands/DebugCommands.h"
#include "src/shared/core/Pool.h"
#include "src/shared/records/GameSettings.h"

namespace Brastel {

namespace {

// The screens are swapped in the callback, not here, so what is open stays open while the request
// runs. Inside it the order counts: opened before CloseAllUIs, the lobby would be closed along
// with the rest.
void JoinLobby(const std::string& lobbyId) {
    LobbyService::JoinLobby(lobbyId, Done([] {
                                NavigationController::Instance().CloseAllUIs();
                                Dialogs::Get<LobbyUIBase>().Open();
                            }));
}

// For a day, if the servers have the event switched on.
void EnableSecretSkinPortal(int32_t index) {
    // Works on the record that the running session holds, which must be there by now. Nothing here
    // saves the change or sends it anywhere.
    GameSettings& settings = *Session().GameSettings;
    settings.secretSkinCurrentIndex = index;
    settings.secretSkinStartDate = ServerTime::Now();
    // Reckoned from the stored start, not from a second look at the clock, so the span is exactly
    // one day: a start at 15:00 ends at 15:00 on the next day.
    settings.secretSkinEndDate = settings.secretSkinStartDate + TimeSpan::FromDays(1);
    // An open home panel has to be told of the change. When none is open there is nothing to
    // refresh.
    if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
}

}

// Each entry has a name, a help text, the names of its arguments and a handler. The names in the
// braces must match the handler's parameters in number and order, as "lobbyId" does for the one
// string of JoinLobby.
void AddServerCommands(LogConsole& console) {
    console.Add("forceOfferRefresh", "Force refresh of offers (needs restart)", {}, [] {
        ShopService::ForceOfferRefresh(Confirm("offer timers refreshed"));
    });
    console.Add("forceAdOffer", "Force setting an ad offer (needs restart)", {}, [] {
        ShopService::ForceAdOffer(Confirm("ad offer created"));
    });
    console.Add("fillCosmetics", "Fill all cosmetics", {}, [] {
        InventoryService::FillCosmetics(Confirm("cosmetics filled"));
    });
    console.Add("fillMaterials", "Fill all materials", {}, [] {
        InventoryService::FillMaterials(Confirm("materials filled"));
    });
    console.Add("dynamicLink", "Simulates a dynamic link", {"link"}, [](const std::string& link) {
        FirebaseManager::Instance().ProcessDynamicLink(link);
    });
    console.Add("joinLobby", "Join a lobby", {"lobbyId"}, JoinLobby);
    console.Add("leaveLobby", "Leave your current lobby", {}, [] {
        Session().LeaveLobby([] { Log::Info("lobby left"); });
    });
    console.Add("enableSecretSkinPortal", "Enable secret skin portal", {"index"}, EnableSecretSkinPortal);
    // Shares its handler with migrateReplays below. Only the flag differs: false for one replay,
    // true for all of them.
    console.Add("migrateOneReplay", "Migrate one replay", {}, [] {
        DebugController::Instance().MigrateReplays(false);
    });
    console.Add(
        "migrateReplays", "Migrate replays", {}, [] { DebugController::Instance().MigrateReplays(true); });
    console.Add("poolInfo", "Print pool info", {}, Pool::DumpInfo);
}

}
