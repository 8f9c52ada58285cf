// Lobbies. They themselves come as live values; these calls only change them.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

// Describes the lobby calls as typed constants that pair a path with argument names in the order
// of their types. Joining, rejecting and deleting name a lobby by its id, while the calls made
// from inside one, such as leaving, chatting, inviting and the host's, take no lobby id. Just the
// listing has an answer of its own.
struct GameParams;
struct LobbyInfo;

template <template <class...> class Side>
struct LobbyCalls {
    template <class... Types>
    using Call = Side<LobbyServiceResult, Types...>;

    static constexpr Call<Takes<std::string>, std::vector<LobbyInfo>> GetLobbies{
        "lobby/getLobbies", {"appVersion"}, {"lobbies"}};
    // Takes the same four values in the same order as UpdateLobby, so an update passes the whole
    // set again, even when a single value changes.
    static constexpr Call<Takes<std::string, bool, int32_t, std::shared_ptr<GameParams>>> CreateLobby{
        "lobby/createLobby", {"name", "privateLobby", "maxMemberCount", "gameParams"}};
    static constexpr Call<Takes<std::string>> JoinLobby{"lobby/joinLobby", {"lobbyId"}};
    static constexpr Call<Takes<>> LeaveLobby{"lobby/leaveLobby"};
    static constexpr Call<Takes<std::string>> RejectLobbyInvitation{
        "lobby/rejectLobbyInvitation", {"lobbyId"}};
    static constexpr Call<Takes<std::string>> InviteUserToLobby{"lobby/inviteUserToLobby", {"invitedUserId"}};
    static constexpr Call<Takes<std::string>> SendLobbyChatMessage{"lobby/sendLobbyChatMessage", {"text"}};

    // The host.
    static constexpr Call<Takes<std::string, bool, int32_t, std::shared_ptr<GameParams>>> UpdateLobby{
        "lobby/updateLobby", {"name", "privateLobby", "maxMemberCount", "gameParams"}};
    // Spectator and team travel together, so a caller who wants to change one must also pass the
    // other.
    static constexpr Call<Takes<std::string, bool, int32_t>> UpdateLobbyMember{
        "lobby/updateLobbyMember", {"memberUserId", "spectator", "teamId"}};
    static constexpr Call<Takes<std::string>> RemoveUserFromLobby{
        "lobby/removeUserFromLobby", {"memberUserId"}};
    static constexpr Call<Takes<std::string>> SetLobbyHost{"lobby/setLobbyHost", {"memberUserId"}};
    static constexpr Call<Takes<>> StartGame{"lobby/startGame"};
    static constexpr Call<Takes<>> StopGame{"lobby/stopGame"};
    static constexpr Call<Takes<>> HostPing{"lobby/hostPing"};  // still there

    // Moderators.
    static constexpr Call<Takes<std::string>> DeleteLobby{"lobby/deleteLobby", {"lobbyId"}};
};

}
