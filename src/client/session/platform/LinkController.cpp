/*
 * Opens links that have come from outside and makes the ones that players share. Waiting links lie
 * in FirebaseManager's list; Update passes them to ProcessLinks once the menu's start flow is
 * done, and PROCESSORS picks a function by the link's type. Levels and profiles are looked up
 * first, and since an online game may begin meanwhile, their answers go through HasToWait, which
 * can put the link back on the list. Sharing goes the other way: parameters are gathered, turned
 * into a link and given to the desktop.
 */
#include "src/client/session/platform/LinkController.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Log.h"
#include "engine/opengl/Window.h"
#include "engine/platform/Desktop.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/records/social/Lobby.h"

namespace Brastel {

REGISTER_COMPONENT(LinkController)

namespace {

// A missing and an empty parameter count alike. The exception ends in ProcessLink, which shows the
// alert, so processors need no check of their own.
const std::string& GetParameter(const LinkWithParams& link, std::string_view name) {
    const std::string* value = link.parameters.Find(name);
    if (!value || value->empty()) throw InvalidDataError("the link has no " + std::string(name));
    return *value;
}

// An online game may have begun since the link was opened. Then the link waits for its end.
bool HasToWait(const LinkWithParams& link) {
    if (!LinkController::IsOnlineGameNear()) return false;
    // The whole link goes back, not the answer that has just arrived, so it is looked up anew when
    // its turn comes again.
    FirebaseManager::Instance().links.push_back(link);
    return true;
}

// --- Levels

void OpenLevel(
    const LinkWithParams& link, const std::string& id, int32_t version,
    std::function<void(LevelData&)> addInfo) {
    LevelLoaderController::Instance().LoadLevel(
        id, version,
        [=](LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr exception) {
            // This stands before the check of the result, so that an error doesn't pop up over an
            // online game either; a load that failed is then tried again with the link.
            if (HasToWait(link)) return;
            if (result != LevelLoaderResult::SUCCESS) {
                return ErrorHandler::HandleLevelLoaderError(result, exception);
            }
            addInfo(*level);
            // The same lookup as in ProcessLevelLink, here just to tell the game where the level
            // came from.
            const bool isStock = GetCatalogues().levels.Find(id);
            Screens::Instance().OpenGame(
                level, Context::ForPractice(
                           isStock ? ContextOrigin::PRACTICE : ContextOrigin::LEVEL_BROWSER, id, version));
        });
}

// The id becomes the name of a file: only that of a level which exists may go on.
void ProcessLevelLink(const LinkWithParams& link) {
    const std::string id = GetParameter(link, "levelId"), text = GetParameter(link, "levelVersion");
    int32_t version = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), version);
    // The number has to fill the whole text. With "12" the end lies behind the 2 and the version
    // is 12; with "12a" reading stops at the a and the link is refused, as is a number too large
    // for 32 bits.
    if (error != std::errc() || end != text.data() + text.size()) {
        throw InvalidDataError("the link's level has no version " + text);
    }
    // Levels of the catalogue are loaded without asking the server about them. The lambda keeps a
    // pointer to the entry, which therefore has to stay in place until loading ends.
    if (const StockLevel* stock = GetCatalogues().levels.Find(id)) {
        return OpenLevel(link, id, version, [stock](LevelData& level) { level.UpdateLevelInfo(*stock); });
    }
    LevelService::GetSpecificLevels({id}, [=](LevelServiceResult result, const std::vector<Level>& levels) {
        if (result != LevelServiceResult::SUCCESS) return ShowProblem(result);
        // A successful answer can still lack the level, so the id is searched for in it. The entry
        // is copied into the next lambda, because the list is just borrowed for the length of this
        // callback.
        const auto found = std::ranges::find(levels, id, &Level::id);
        if (found == levels.end()) return ShowProblem(LevelServiceResult::LEVEL_NOT_FOUND);
        OpenLevel(link, id, version, [entry = *found](LevelData& level) { level.UpdateLevelInfo(entry); });
    });
}

// --- People

// What a link shows lies over the menu, or over the room of the player's lobby, in which they stay.
void OpenMenuBelow() {
    // Called before the dialog that the link is about, so that this one opens on top.
    if (Session().Lobby) return Dialogs::Get<LobbyUIBase>().Open();
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
}

void ProcessLobbyLink(const LinkWithParams& link) { Session().JoinLobby(GetParameter(link, "lobbyId")); }

void ProcessPlayerLink(const LinkWithParams& link) {
    const std::string userId = GetParameter(link, "userId");
    // The answer comes later, hence the second look at online games. A null profile stands for a
    // player who doesn't exist.
    UserService::GetUserProfile(userId, WhenAnswered(nullptr, [link](std::shared_ptr<UserProfile> profile) {
                                    if (HasToWait(link)) return;
                                    if (!profile) return ShowProblem(UserServiceResult::USER_NOT_FOUND);
                                    Screens::Instance().OpenMenu([profile] {
                                        OpenMenuBelow();
                                        Dialogs::Get<ProfileUIBase>().Open(profile, false);
                                    });
                                }));
}

// --- Shops of events. A link to one that is over, or hasn't been visited, does nothing.

template <EventType TYPE, auto PART, class ShopUI>
void ProcessShopLink(const LinkWithParams&) {
    const DataController& data = Session();
    // Takes the first event of this type that is active by the server's time, so a wrong clock on
    // the device doesn't matter. PART names the member of the inventory that belongs to the event;
    // while it is empty, the link is dropped without a message.
    const auto found = std::ranges::find_if(data.Events, [](const auto& event) {
        return event->type == TYPE && event->IsActive(ServerTime::Now());
    });
    if (found == data.Events.end() || !((*data.UserInventory).*PART)) return;
    Screens::Instance().OpenMenu([event = *found] {
        OpenMenuBelow();
        Dialogs::Get<ShopUI>().Open(event);
    });
}

using LinkProcessor = void (*)(const LinkWithParams& link);
// Each value of FirebaseLinkType has its entry here, and a new one needs one too. The three shops
// share a single template and differ in event type, inventory member and dialog.
const OrderedMap<FirebaseLinkType, LinkProcessor> PROCESSORS{
    {FirebaseLinkType::HALLOWEEN,
     ProcessShopLink<EventType::HALLOWEEN, &UserInventory::halloweenEvent, HalloweenShopUIBase>},
    {FirebaseLinkType::CHRISTMAS,
     ProcessShopLink<EventType::CHRISTMAS, &UserInventory::christmasEvent, ChristmasShopUIBase>},
    {FirebaseLinkType::EASTER,
     ProcessShopLink<EventType::EASTER, &UserInventory::easterEvent, EasterShopUIBase>},
    {FirebaseLinkType::LEVEL, ProcessLevelLink},
    {FirebaseLinkType::LOBBY, ProcessLobbyLink},
    {FirebaseLinkType::PLAYER, ProcessPlayerLink},
};

// Says with false that the link can't be used.
bool ProcessLink(const LinkWithParams& link) {
    try {
        // True means that the processor returned without throwing, not that something has opened:
        // a shop link without a running event also gives true. Errors that arrive with a later
        // answer are shown by the callbacks themselves.
        PROCESSORS.At(link.type)(link);
        return true;
    } catch (...) {
        Log::Error("a link can't be opened: " + Log::CurrentException());
        ShowAlert("invalid_link");
        return false;
    }
}

void Share(FirebaseLinkType type, OrderedMap<std::string, std::string> parameters) {
    // The type goes in first under "link", then the parameters. ShareLevel("abc", 3) thus gives
    // link=LEVEL, levelId=abc and levelVersion=3, the names that ProcessLevelLink reads.
    OrderedMap<std::string, std::string> all{{"link", std::string(EnumName(type))}};
    for (const auto& [name, value] : parameters) all.Set(name, value);
    Desktop::ShareText(FirebaseManager::Instance().GenerateLink(all));
    ShowToast("copied");
}

}

void LinkController::StartProcessingLinks() { isProcessing = true; }
void LinkController::StopProcessingLinks() { isProcessing = false; }

void LinkController::Update() {
    if (isProcessing && Screens::Instance().Menu().StartFlowDone()) ProcessLinks();
}

bool LinkController::ProcessLinks() {
    std::vector<LinkWithParams>& links = FirebaseManager::Instance().links;
    if (links.empty() || IsOnlineGameNear()) return false;
    if (Window* window = Window::Current()) window->Raise();
    // The list is emptied before the links are processed, because HasToWait may add to it during
    // the loop.
    const std::vector<LinkWithParams> waiting = std::exchange(links, {});
    // any_of stops at the first true. Of three links whose first throws, the second is opened and
    // the third is dropped.
    return std::ranges::any_of(waiting, ProcessLink);
}

bool LinkController::IsInOnlineGame() {
    // The context is asked just when a level is on the screen; an address of a web socket in it
    // marks the game as online.
    return dynamic_cast<LevelScreen*>(Screens::Instance().CurrentScreen()) &&
           !Context::Instance()->webSocketUrl.empty();
}

bool LinkController::IsOnlineGameNear() { return IsInOnlineGame() || Dialogs::FindOpen<QueueUIBase>(); }

void LinkController::ShareLevel(const std::string& levelId, int32_t levelVersion) {
    Share(FirebaseLinkType::LEVEL, {{"levelId", levelId}, {"levelVersion", std::to_string(levelVersion)}});
}

void LinkController::ShareLobby(const Lobby& lobby) {
    Share(FirebaseLinkType::LOBBY, {{"lobbyId", lobby.id}});
}

void LinkController::SharePlayer(const std::string& userId) {
    Share(FirebaseLinkType::PLAYER, {{"userId", userId}});
}

}
