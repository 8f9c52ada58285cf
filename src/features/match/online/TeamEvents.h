// What members of a team do to each other's games: they revive each other, press buttons, set off scripts and
// hit enemies, and each of it happens in every game of the team.
//
// An event is told until the server knows it, and every event that comes in is acknowledged. It takes effect
// when the ghost of whoever did it is seen doing it.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/object/Object.h"
#include "src/shared/records/match/MatchMessages.h"

namespace Brastel {

class GameScreen;
class MatchConnection;
class MatchSession;
class OnlineGhost;

class TeamEvents final : public Component {
public:
    void Listen();  // to the own game
    void Send(GameEventType type, Json data = Json::Record());
    void ReviveTeamMates();
    void TellDeath();
    void RunBegins() { isDeathTold = false; }
    void ShowFrame();
    void ResetState();

    void Receive(const Json& message);
    void Acknowledge(const std::string& id);  // the server knows it
    void ProcessDue(OnlineGhost& ghost);

private:
    DESCRIBED_PRIVATELY(TeamEvents)

    Routine Repeat(GameEventType type, Json data);
    void Process(const Json& message);
    void StopListening();

    Ref<GameScreen> gameScreen;
    Ref<MatchSession> match;
    Ref<MatchConnection> connection;

    std::vector<std::string> acknowledged, processed;  // by id
    bool isDeathTold = false;
};
DESCRIBE(TeamEvents, gameScreen, match, connection)

}
