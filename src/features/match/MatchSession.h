// What makes a run one of several: the line to the match server, what the server says, the ghosts of the
// others, and the course of each mode from the first record to the result.
//
// It stands beside the game screen, which asks it in each step and frame. What is known of the match stands
// in the current Context.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "src/client/backend/MatchConnection.h"
#include "src/client/render/OnlineGhost.h"

namespace Brastel {

class GameScreen;

class MatchSession final : public Component {
public:
    // Every mode but a practice of one's own.
    static bool IsOnline();

    // The line.
    bool IsConnected() const { return connection && connection->IsConnected(); }
    void Reconnect();
    void LeaveLobby(std::function<void()> callback = nullptr);
    void SendEmoteMessage(const std::string& emote);
    void SendCupSpectateMessage(int division, int playerId);
    float TimerOffset = 0;  // seconds by which the server's clock is ahead

    // The others.
    bool IsPlayerEnded(int playerId) const;
    bool IsPlayerDead(int playerId) const;
    void UpdateFollowCamera();     // after the next was changed
    int FollowCameraPlayerId = 0;  // whom a spectator watches; 0: nobody, the camera is free
    std::map<int, OnlineGhost> Ghosts;

    Ref<GameScreen> gameScreen;
    Ref<MatchConnection> connection;
};
DESCRIBE(MatchSession, gameScreen, connection)

}
