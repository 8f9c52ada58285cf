// Tells from which advertisement a player has come. It takes the library of its maker and a token of the
// deployment; without them nobody is asked and nothing is known.
#pragma once

#include <functional>
#include <string>

#include "src/client/backend/platform/OutsideService.h"

namespace Brastel {

class Attribution : public OutsideService<Attribution> {
public:
    // Calls back whenever it has learned more: all of it as JSON, and the name of the campaign.
    using Callback = std::function<void(const std::string& json, const std::string& campaign)>;
    virtual void Start(const std::string&, Callback) {}

    // What the player does, by the tokens of the deployment, and what it has brought in dollars.
    virtual void LogEvent(const std::string& /*token*/, double /*revenue*/) {}
    virtual void ForgetDevice() {}  // after an account was deleted

    // Some devices want the player's permission for it. The status is 0 until they have decided.
    virtual bool NeedsPermission() const { return false; }
    virtual int GetTrackingStatus() { return 0; }
    virtual void RequestTracking(std::function<void(int status)> callback) { callback(0); }
};

}
