// Reports against players, levels and clubs, and how many of them wait for a moderator.
#pragma once

#include <string>

#include "src/server/store/Collections.h"

namespace Brastel {

// A moderator has looked at them: whoever reports the same again is counted again.
inline void ForgetReports(Store& store, const std::string& targetId, int& pendingReports) {
    for (const std::string& id : store.List("reports.pending", {.scope = targetId})) {
        store.Edit<Report>(id)._isPending = false;
    }
    pendingReports = 0;
}

}
