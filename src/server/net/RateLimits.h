// How often somebody may do something: so much at once, and then so much a second.
#pragma once

#include <algorithm>
#include <string>
#include <unordered_map>

#include "engine/data/DateTime.h"

namespace Brastel {

class RateLimit {
public:
    RateLimit(double atOnce, double aSecond) : atOnce(atOnce), aSecond(aSecond), left(atOnce) {}

    // Whether it may happen now, which then counts.
    bool Take(DateTime now) {
        left = GetLeft(now);
        last = now;
        if (left < 1) return false;
        --left;
        return true;
    }
    // More than was taken for it, also when that isn't left: then the next one waits longer.
    void Charge(double cost, DateTime now) {
        left = GetLeft(now) - cost;
        last = now;
    }
    bool IsFull(DateTime now) const { return GetLeft(now) >= atOnce; }
    bool IsSpent(DateTime now) const { return GetLeft(now) < 1; }

private:
    double GetLeft(DateTime now) const {
        const double seconds = std::max((now - last).TotalSeconds(), 0.0);  // clocks are set back, too
        return std::min(left + seconds * aSecond, atOnce);
    }

    double atOnce, aSecond, left;
    DateTime last;
};

// The same for everybody apart, by name.
class RateLimits {
public:
    RateLimits(double atOnce, double aSecond) : fresh(atOnce, aSecond) {}

    bool Take(const std::string& name, DateTime now) {
        if (limits.size() > 10000)
            std::erase_if(limits, [&](auto& entry) { return entry.second.IsFull(now); });
        return Of(name).Take(now);
    }
    void Charge(const std::string& name, double cost, DateTime now) { Of(name).Charge(cost, now); }
    bool IsSpent(const std::string& name, DateTime now) const {
        const auto limit = limits.find(name);
        return limit != limits.end() && limit->second.IsSpent(now);
    }
    void Forget(const std::string& name) { limits.erase(name); }

private:
    RateLimit& Of(const std::string& name) { return limits.try_emplace(name, fresh).first->second; }

    RateLimit fresh;
    std::unordered_map<std::string, RateLimit> limits;
};

}
