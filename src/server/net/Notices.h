// What the host has to know and may happen thousands of times: one line a minute for each reason.
//
//     server.notices.Tell("the server is full, and refuses", "192.168.1.7");
//     catch (...) { notices.TellError("a job of the server failed"); }
#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/data/DateTime.h"

namespace Brastel {

class Notices {
public:
    // The reasons are the program's own, so there are few; whom it concerns is an address or a player's id.
    void Tell(const std::string& reason, const std::string& whom) {
        if (const auto more = Count(reason))
            Log::Warning(reason + " " + (whom.empty() ? "this machine" : whom) + *more);
    }
    // With the exception being handled. On a full disk the same ones come each second.
    void TellError(const std::string& what) {
        const std::string reason = what + ": " + Log::CurrentException();
        if (const auto more = Count(reason)) Log::Error(reason + *more);
    }

private:
    // The end of its line, when it is time for one.
    std::optional<std::string> Count(const std::string& reason) {
        Reason& known = reasons[reason];
        const DateTime now = DateTime::Now();
        const TimeSpan passed = now - known.date;
        if (passed >= TimeSpan{} && passed < TimeSpan::FromMinutes(1)) {
            ++known.untold;
            return std::nullopt;
        }
        const std::string more =
            known.untold > 0 ? " (" + std::to_string(known.untold) + " more since the last time)" : "";
        known = {now};
        return more;
    }

    struct Reason {
        DateTime date;
        int untold = 0;
    };
    std::unordered_map<std::string, Reason> reasons;
};

}
