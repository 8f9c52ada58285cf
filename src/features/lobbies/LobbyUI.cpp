/*
 * Turns each lobby change into what the player sees and where they are taken. Open subscribes to
 * the session and feeds the current lobby through OnLobbyChanged at once; that method compares the
 * new lobby with the previous one and redraws, goes back to the list or starts a game. A start
 * runs through GameStarted, CompleteLevel and GoToGame, and since loading takes time, the
 * callbacks check IsStillPlayed before they go on. lastGameId keeps a later change of the same
 * game from starting it twice.
 */
#include "src/features/lobbies/LobbyUI.h"

#include "engine/base/Log.h"
#include "src/client/backend/CacheManager.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/client/session/match/Farewells.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/features/lobbies/LobbyFormUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LobbyUI)

namespace {

bool HasPlayer(const Lobby& lobby) {
    return FindBy(lobby.members, &LobbyMember::id, Session().User->id) != nullptr;
}

// In a match that isn't the lobby's, or about to be: nobody is taken out of it.
bool IsRacingElsewhere() {
    // A match with the origin LOBBY doesn't count, so the lobby's next game can still take over
    // from it.
    return LinkController::IsOnlineGameNear() && Context::Instance()->origin != ContextOrigin::LOBBY;
}

}

// --- Coming and going -------------------------------------------------------------------------------------

void LobbyUI::Open() {
    LobbyUIBase::Open();
    DataController& data = Session();
    prevLobby = nullptr;
    leaving = false;
    Farewells::Instance().EnterLobby();
    CurrentTab = LobbyTab::CHAT;
    // Close leaves this subscription in place, which is how a closed room still hears of a
    // starting game.
    data.OnLobbyChanged.Add(this, [this](std::shared_ptr<Lobby> lobby, const std::vector<LobbyEvent>&) {
        OnLobbyChanged(std::move(lobby));
    });
    // With prevLobby just cleared, this first pass can't report a closed lobby or a removal; it
    // draws the room and may enter a game that is already running, unless lastGameId names it.
    OnLobbyChanged(data.Lobby);
    resetting.Stop();
    if (data.IsLobbyHost() && data.Lobby->InGame()) resetting = Run(StopGame(data.Lobby->gameId));
    Screens::Instance().Menu().ShowPendingRewards();
}

void LobbyUI::Close(std::function<void()> callback) {
    resetting.Stop();
    LobbyUIBase::Close(std::move(callback));
}

void LobbyUI::Back() {
    const auto leave = [this] {
        // Set before the request, so that the changes which leaving brings about aren't taken for
        // a removal or a closed lobby.
        leaving = true;
        Session().LeaveLobby([self = Ref(this)] {
            if (self) self->GoToList();
        });
    };
    Ask("leave_lobby_confirm", leave);
}

// reason names the alert shown after the list has opened; it is null when the player left by
// choice.
void LobbyUI::GoToList(const char* reason) {
    // The settings of a lobby that the player isn't in any more, and the choice of its level.
    if (auto* settings = Dialogs::FindOpen<UpdateLobbyUI>()) {
        if (auto* levels = Dialogs::FindOpen<LevelPickerUIBase>()) levels->Close();
        settings->Close();
    }
    TooltipController::Instance().Close();
    Close();
    Dialogs::Get<LobbyListUIBase>().Open();
    if (reason) ShowAlert(reason);
}

// The host who comes back from a running game brings the others back too.
Routine LobbyUI::StopGame(const std::string& gameId) {
    // The condition holds as long as the player is host and the lobby still plays this very game;
    // it runs later, so gameId is captured by value.
    return UntilHeard(
        [](Heard heard) { LobbyService::StopGame(heard); },
        [gameId] { return Session().IsLobbyHost() && Session().Lobby->gameId == gameId; }, 1);
}

// --- What the live database tells -------------------------------------------------------------------------

void LobbyUI::OnLobbyChanged(std::shared_ptr<Lobby> lobby) {
    if (leaving) return;
    const std::shared_ptr<Lobby> before = std::exchange(prevLobby, lobby);
    // A removal needs both sides: the player was among the members before and isn't now. A lobby
    // first seen without the player doesn't count.
    const bool isRemoved = lobby && !HasPlayer(*lobby) && before && HasPlayer(*before);
    if (IsOpen()) {
        if (!lobby && before) return GoToList("lobby_closed");
        if (isRemoved) return GoToList("removed_from_lobby");
        UpdateUI();
    } else if (isRemoved) {
        return ShowAlert("removed_from_lobby");
    }
    // An empty lastGameId differs from any id, so the first game passes this test. After game A,
    // further changes of A are ignored and game B is entered.
    if (lobby && lobby->InGame() && lobby->gameId != lastGameId && !IsRacingElsewhere()) GameStarted();
}

void LobbyUI::OnChooseTab(int index) {
    CurrentTab = LobbyTab(index);
    UpdateUI();
}

void LobbyUI::UpdateUI() {
    const DataController& data = Session();
    const Lobby* lobby = data.Lobby.get();
    const LobbyMember* host = lobby ? lobby->GetHost() : nullptr;
    // While the lobby waits, the host sees the start button and the others the waiting note, never
    // both; without a lobby both stay hidden along with the settings.
    const bool isHost = lobby && data.IsLobbyHost(), isWaiting = lobby && lobby->state == LobbyState::MENU;
    titleLabel->SetText(lobby ? lobby->name : Localization::Get("loading"));
    hostGo->SetActive(host != nullptr);
    hostLabel->SetText(host ? host->displayName : "");
    settingsButton->SetActive(isHost);
    shareButton->SetActive(isWaiting);
    startButton->SetActive(isWaiting && isHost);
    waitingForHostGo->SetActive(isWaiting && !isHost);
    queueGo->SetActive(lobby && lobby->state == LobbyState::QUEUE);
    gameParamsView->Initialize(lobby ? lobby->gameParams.get() : nullptr);
    peopleView->UpdateUI(int(CurrentTab));
}

// --- Into the game ----------------------------------------------------------------------------------------

// While a level loads, the player may be removed, the lobby may close or go on to another game.
bool LobbyUI::IsStillPlayed(const std::string& gameId) const {
    const auto& lobby = Session().Lobby;
    return !leaving && lobby && lobby->gameId == gameId && !IsRacingElsewhere();
}

void LobbyUI::GameStarted() {
    Log::Info("lobby game started");
    const std::shared_ptr<Lobby> lobby = Session().Lobby;
    // Noted before the early returns and the load, so a failure isn't tried again at each lobby
    // change; the retry below calls this method directly and passes by that test.
    lastGameId = lobby->gameId;
    if (!lobby->gameParams || !HasPlayer(*lobby)) return;
    const auto [levelId, levelVersion] = lobby->gameParams->GetLevelIdAndVersion();
    if (levelId.empty()) return;
    LevelLoaderController::Instance().LoadLevel(
        levelId, levelVersion,
        WhileCovered([self = Ref(this), lobby](
                         LevelLoaderResult result, std::shared_ptr<LevelData> levelData,
                         std::exception_ptr exception) {
            if (!self || !self->IsStillPlayed(lobby->gameId)) return;
            if (result == LevelLoaderResult::SUCCESS) return self->CompleteLevel(*lobby, levelData);
            ErrorHandler::HandleLevelLoaderErrorWithRetry(
                result, exception,
                [self, gameId = lobby->gameId] {
                    if (self && self->IsStillPlayed(gameId)) self->GameStarted();
                },
                nullptr);
        }));
}

// Its name and author stand elsewhere. The game doesn't wait for those that can't be had.
void LobbyUI::CompleteLevel(const Lobby& lobby, std::shared_ptr<LevelData> levelData) {
    const auto [levelId, levelVersion] = lobby.gameParams->GetLevelIdAndVersion();
    // The catalogue answers at once; other levels have to wait for the cache.
    if (const StockLevel* stock = GetCatalogues().levels.Find(levelId)) {
        levelData->UpdateLevelInfo(*stock);
        return GoToGame(lobby, levelData);
    }
    // The lambda copies the lobby, as the caller's reference may not outlive the request.
    CacheManager::Instance().GetLevel(
        levelId, levelVersion,
        [self = Ref(this), lobby, levelData](bool isFound, std::shared_ptr<Level> level) {
            if (!self || !self->IsStillPlayed(lobby.gameId)) return;
            if (isFound && level) levelData->UpdateLevelInfo(*level);
            self->GoToGame(lobby, levelData);
        });
}

void LobbyUI::GoToGame(const Lobby& lobby, std::shared_ptr<LevelData> levelData) {
    // playerId and token come from the member's entry in this lobby, so without an entry there is
    // nothing to join with.
    const LobbyMember* player = FindBy(lobby.members, &LobbyMember::id, Session().User->id);
    if (!player) return;
    if (Dialogs::Exists(JoiningGameUIBase::VIEW)) Dialogs::Get<JoiningGameUIBase>().Open();
    auto context = std::make_shared<Context>();
    context->origin = ContextOrigin::LOBBY;
    context->gameParams = lobby.gameParams;
    context->playerId = player->playerId;
    context->webSocketUrl = lobby.webSocketUrl;
    context->token = player->token;
    Screens::Instance().OpenGame(std::move(levelData), std::move(context));
}

// --- Buttons ----------------------------------------------------------------------------------------------

void LobbyUI::OnClickSettings() {
    const auto& lobby = Session().Lobby;
    if (lobby && lobby->state == LobbyState::MENU) return Dialogs::Get<UpdateLobbyUI>().Open();
    ShowToast("lobby_already_in_game");
}

void LobbyUI::OnClickStartGame() {
    const auto& lobby = Session().Lobby;
    // Looks for a member with spectator false; a single one is enough to start.
    if (!lobby || !FindBy(lobby->members, &LobbyMember::spectator, false)) {
        return ShowToast("all_spectators");
    }
    // The empty callback is enough: the game is entered when the changed lobby reaches
    // OnLobbyChanged.
    LobbyService::StartGame(WhenAnswered(nullptr, [] {}));
}

void LobbyUI::OnClickShareLink() {
    if (const auto& lobby = Session().Lobby) LinkController::Instance().ShareLobby(*lobby);
}

void LobbyUI::OnClickFriends() { Dialogs::Get<FriendsUIBase>().Open(); }

}
