// The course of the club league: when its seasons start and end, and what each club has reached.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Announces the first season, which makes all others follow.
void FoundClubLeague(Server& server);
// Starts and ends seasons when they are due, some clubs at a time.
class ClubLeagueCourse {
public:
    bool GoOn(Server& server);  // false once nothing is left to do for now

private:
    struct Seed {
        int leagueNum, trophies;
        std::string clubId;
    };

    bool FormGroups(Server& server);
    bool CountOldRuns(Server& server, const ClubLeagueSeason& season);
    bool ScoreAllGroups(Server& server);
    bool EndGroups(Server& server, const ClubLeagueSeason& season);

    std::optional<ListWalk> clubs;  // where the current one of these four is
    bool isScored = false;          // or will be, whatever was waiting for it before the server's start
    std::vector<Seed> seeds;
    size_t groupsFormed = 0;
    std::map<int, int> groupsInLeague;
};

// Works out the points of a group whose runs have changed. False when no other one waits.
bool ScoreClubLeague(Server& server);
// The others of its group in that season, the older clubs first.
std::vector<Club> GetRivals(Server& server, const Club& club, const ClubLeagueSeason& season);

}
