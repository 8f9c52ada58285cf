// What the records of the signed-in player ask and tell while they mirror what the backend has just done. The
// session implements it; the records know no screen and no service.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/data/DateTime.h"

namespace Brastel {

class PlayerSession {
public:
    virtual ~PlayerSession() = default;

    virtual int SeasonNumber() const = 0;
    virtual DateTime Now() const = 0;  // by the clock that dates the records

    // A setting that the backend can change at any time; empty when there is none.
    virtual std::string GetStringRemoteConfig(const std::string& key) const = 0;

    // Lights the dots that lead to something new: "skins_" and an id. A persistent one outlives the program.
    virtual void SetAlert(const std::string& key, int value, bool persistent) = 0;

    // Counts something in the statistics.
    virtual void LogEvent(
        const std::string& name, const std::vector<std::pair<std::string, int>>& parameters) = 0;
};

}
