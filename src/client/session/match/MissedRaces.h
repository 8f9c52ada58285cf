// Races from queues that went on without the player. Who has left one early, slept through its end or started
// the program meanwhile has what it brought only on the servers: the menu fetches it.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Brastel {

struct UserRoom;

class MissedRaces {
public:
    void Follow(const UserRoom* room);  // whenever the player's room has changed
    void NoteSeen(const std::string& raceId) { seenRaceId = raceId; }  // the player was there at its end
    void Forget();  // they belong to somebody who signs out

    bool AreDue();  // whether one is over, and it is time to ask
    // Takes over the player's data, if `mayShow` still holds once it is there.
    void Fetch(std::function<bool()> mayShow, std::function<void()> onFetched);

private:
    struct Race {
        std::string id;
        double end;  // in real time, at the latest
    };
    std::string raceId, seenRaceId;  // the one that holds the player, and the last one whose result they have
    std::vector<Race> races;
    double nextFetch = 0;  // in real time
};

}
