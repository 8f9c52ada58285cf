// What players are given. The records' own functions book it, so that the client's copy comes out the same;
// each reward waits in the inventory until the client has shown it.
//
//     return Json::Record({{"reward", ToJson(Give(server, inventory, step.reward, chosenMaterialId))}});
#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "src/shared/records/economy/Reward.h"
#include "src/shared/records/players/PlayerSession.h"

namespace Brastel {

class Server;

// What the records ask and tell: nobody looks at a screen here.
class ServerSession : public PlayerSession {
public:
    explicit ServerSession(const Server& server) : server(server) {}
    int SeasonNumber() const override;
    DateTime Now() const override;
    std::string GetStringRemoteConfig(const std::string&) const override { return ""; }
    void SetAlert(const std::string&, int, bool) override {}
    void LogEvent(const std::string&, const std::vector<std::pair<std::string, int>>&) override {}

private:
    const Server& server;
};

// As the numbers hold one: {"type", "subType" or "rarity", "amount"}. A rarity stands for one thing of it.
ClaimableReward ReadReward(const Json& json);
// One of the lines, each with a member "chance"; together they make 1.
const Json& Draw(const Json& lines);

// Opens, draws and converts what was claimed, and books it. A material must have been chosen where the reward
// leaves the choice: else CHOSEN_MATERIAL_LOCKED.
Reward Give(
    Server& server, UserInventory& inventory, const ClaimableReward& claimed,
    const std::string& chosenMaterialId = "");
// Several claims as one reward, which the client then shows once, with their sums.
Reward Give(Server& server, UserInventory& inventory, const std::vector<ClaimableReward>& claimed);
// Several things as one reward.
Reward Give(
    Server& server, UserInventory& inventory, ClaimableRewardType claimed, std::vector<RewardItem> items);

}
