// Those who race against the player that brastel-look shows: each member of the match who hasn't come has a
// connection of their own, and runs as the level's author did, only slower. They also join the queues that
// wait for other people, and the cup that the player is in.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "src/server/ServerThread.h"

namespace Brastel {

class Rival;

class Rivals {
public:
    Rivals(ServerThread& server, std::string player);
    ~Rivals();

    // Server and rivals go on by as much as the picture, whatever the real time is.
    void Step(double seconds);
    // Ends the connection of somebody in the match. The player's own comes back, as it does for players.
    bool Cut(const std::string& name);

private:
    void Advance(Server& own, double seconds);

    ServerThread& server;
    const std::string player;
    std::map<std::string, std::shared_ptr<Rival>> rivals;  // by token
};

}
