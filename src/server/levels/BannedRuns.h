// Runs of players who are banned for ever: they stay, but in no ranking, and a ban that is lifted brings all
// of them back. A player may have thousands, so each of them is marked after the call, some at a time.
#pragma once

#include <string>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Whose penalties have changed, and when, under their id.
struct JudgedRunner {
    DateTime date;
};
DESCRIBE(JudgedRunner, date)
template <>
struct Collection<JudgedRunner> {
    static constexpr const char* NAME = "judgedRunners";
    static Places GetPlaces(const JudgedRunner& runner) {
        return {{"judgedRunners", "", Moment(runner.date)}};
    }
};

// Rankings follow the player's penalties: that of the speed points now, those of levels in a moment.
void JudgeRuns(Server& server, const std::string& userId);
void JudgeOldBans(Server& server);  // an older version has let their runs stand

class JudgedRunsJob {
public:
    bool GoOn(Server& server);  // false once nothing is left

private:
    DateTime date;  // of the change it is at
    ListWalk runs{"runs.user"};
};

}
