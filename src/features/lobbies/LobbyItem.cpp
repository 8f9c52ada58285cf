/*
 * Shows one lobby as a row and carries out what can be done with it: joining, looking at the host
 * and, from the tooltip, the moderators' actions. Initialize stores a copy of the lobby's data,
 * and the click handlers read from that copy. Requests take the lobby's id by value, since the row
 * may hold another lobby by the time the answer comes.
 */
#include "src/features/lobbies/LobbyItem.h"

#include "engine/data/Text.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/match/Farewells.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Colors.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LobbyItem)

namespace {

// The rows get other lobbies every few seconds, so what follows a tap knows its own.
void JoinLobby(const std::string& lobbyId) {
    // A success closes the list, if it is open, and opens the lobby. A player who is still in
    // another lobby is asked first, and on agreement leaves it with a second JoinLobby for the
    // same id as the continuation.
    LobbyService::JoinLobby(lobbyId, WhileCovered([=](LobbyServiceResult result) {
                                if (result == LobbyServiceResult::YOU_ARE_ALREADY_IN_LOBBY) {
                                    const auto change = [=] {
                                        Session().LeaveLobby([=] { JoinLobby(lobbyId); });
                                    };
                                    return Ask("already_in_lobby_leave_confirm", change);
                                }
                                if (result != LobbyServiceResult::SUCCESS) {
                                    // The answer alone may have been lost.
                                    if (!IsRefusal(result)) Farewells::Instance().LeaveLobby(lobbyId);
                                    return ShowProblem(result);
                                }
                                if (auto* list = Dialogs::FindOpen<LobbyListUIBase>()) list->Close();
                                Dialogs::Get<LobbyUIBase>().Open();
                            }));
}

}

void LobbyItem::Initialize(const LobbyInfo& newLobbyInfo) {
    lobbyInfo = newLobbyInfo;
    nameLabel->SetText(lobbyInfo.name);
    hostLabel->SetText(lobbyInfo.hostDisplayName);
    std::string mode = lobbyInfo.gameParams ? GetText(lobbyInfo.gameParams->gameMode) : "";
    // The note is part of the same label, so its size and colour are set by markup within the
    // text.
    if (lobbyInfo.state == LobbyState::OPEN_GAME) {
        mode += " <size=75%><color=#B194FF>(" + ToLower(Localization::Get("in_game")) + ")</color></size>";
    }
    gameModeLabel->SetText(mode);
    memberLabel->SetText(
        std::to_string(lobbyInfo.memberCount) + "/" + std::to_string(lobbyInfo.maxMemberCount));
    // Reaching the maximum is enough: 8/8 is shown in the colour for full lobbies, 7/8 in the
    // ordinary one.
    const bool isFull = lobbyInfo.memberCount >= lobbyInfo.maxMemberCount;
    const Color color = isFull ? GetColors().redTimerColor : GetColors().secondaryTextColor;
    memberLabel->SetColor(color);
    memberIcon->SetColor(color);
}

void LobbyItem::OnClickJoin() {
    // These counts date from the last Initialize. A lobby that has filled up since then still
    // passes, and the result of the request is then handled in JoinLobby.
    if (lobbyInfo.memberCount < lobbyInfo.maxMemberCount) return JoinLobby(lobbyInfo.id);
    ShowToast("lobby_full");
}

void LobbyItem::OnClickHostInfo() {
    if (!lobbyInfo.hostId.empty()) TooltipBuilder::ShowUser(lobbyInfo.hostId);
}

void LobbyItem::OnLongPressTooltip() {
    const auto option = [](const char* key, TooltipOrder order, std::function<void()> callback,
                           TooltipOptionType type = TooltipOptionType::NEUTRAL_BUTTON) {
        return TooltipOption{key, "", std::move(callback), type, TooltipOptionRole::MODERATOR, int(order)};
    };
    // Returns a callback that holds its own copy of the text, so the option copies the id that was
    // shown when the tooltip opened.
    const auto copy = [](const std::string& text) { return [=] { TooltipBuilder::Copy(text); }; };
    using enum TooltipOrder;
    TooltipBuilder::ShowGenericTooltip(
        *object,
        {option("copy_lobby_id", MOD_COPY_IDS, copy(lobbyInfo.id)),
         option("copy_player_id", MOD_COPY_IDS, copy(lobbyInfo.hostId)),
         option(
             "delete", MOD_SPECIFIC, [this, info = lobbyInfo] { DeleteLobby(info); },
             TooltipOptionType::DANGER_BUTTON),
         option(
             "penalties", MOD_SPECIFIC,
             [hostId = lobbyInfo.hostId] { TooltipBuilder::OpenPenalties(hostId); })},
        TooltipSide::RIGHT);
}

// Asks first and sends the request only on agreement. The id is copied for both callbacks.
void LobbyItem::DeleteLobby(const LobbyInfo& deleted) {
    const auto hide = [self = Ref(this), id = deleted.id] {
        // The row may be gone, or may show another lobby by now. It is hidden only if it still has
        // the deleted one, while the toast is shown in either case.
        if (self && self->lobbyInfo.id == id) self->object->SetActive(false);
        ShowToast("delete_lobby_success");
    };
    Ask(
        "delete_lobby_confirm",
        [=, id = deleted.id] { LobbyService::DeleteLobby(id, WhenAnswered(nullptr, hide)); }, deleted.name);
}

}
