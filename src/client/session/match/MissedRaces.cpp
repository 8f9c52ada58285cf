/*
 * Remembers races that the player's room no longer holds and fetches the player's data once one of
 * them must be over. Follow compares each new state of the room with the race id of the last one
 * and notes the race that is gone. AreDue drops the race that was seen to its end and keeps the
 * pause between two tries, so it is to be asked before Fetch.
 */
#include "src/client/session/match/MissedRaces.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/object/Runtime.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

namespace {

constexpr double LONGEST_RACE = 150, FETCH_PAUSE = 15;  // seconds; the latter until another try

}

// The servers let go of the player when the race is over. Who joins a queue before that leaves it, too.
void MissedRaces::Follow(const UserRoom* room) {
    const std::string now = room ? room->raceId : "";
    const std::string before = std::exchange(raceId, now);
    if (before.empty() || before == now) return;
    const bool mayGoOn = room && room->queueType != QueueType::NONE;
    // Whoever is in a queue again may have left a race that still runs, so it gets the longest
    // time: left at 1000, it is due at 1150. Otherwise it is due at once.
    races.push_back({before, GetClock().realTime + (mayGoOn ? LONGEST_RACE : 0)});
}

void MissedRaces::Forget() {
    raceId.clear();
    races.clear();
}

bool MissedRaces::AreDue() {
    const double now = GetClock().realTime;
    // Checked here and not in Follow, as the result may be noted as seen only after the room has
    // let go of the race.
    std::erase_if(races, [&](const Race& race) { return race.id == seenRaceId; });
    return now >= nextFetch && std::ranges::any_of(races, [&](const Race& race) { return race.end <= now; });
}

void MissedRaces::Fetch(std::function<bool()> mayShow, std::function<void()> onFetched) {
    Log::Info("a race has ended without the player");
    const double now = GetClock().realTime;
    // Set before the call, so that a failed one is followed by a pause as well.
    nextFetch = now + FETCH_PAUSE;
    const LocalData& local = LocalData::Instance();
    UserService::InitializeUser(
        local.settings.general.language, std::string(APP_VERSION), local.attribution,
        [=, this](UserServiceResult result, const std::shared_ptr<InitialData>& data) {
            if (result != UserServiceResult::SUCCESS || !data || !mayShow()) return;
            // Read before Apply, which replaces the player's data.
            const int season = Session().SeasonNumber(), trophies = Session().User->trophies;
            if (!Session().Apply(*data)) return;
            const int change = Session().User->trophies - trophies;
            // Across a change of season the difference wouldn't come from the race alone. From 500
            // to 512 shows "+12"; a loss brings its own minus sign.
            if (change != 0 && season == Session().SeasonNumber())
                ShowToast("race_ended_without_you", (change > 0 ? "+" : "") + std::to_string(change));
            // `now` is the time of asking: a race that ended while the answer was on its way may
            // not be in it, and stays for the next try.
            std::erase_if(races, [&](const Race& race) { return race.end <= now; });
            Session().UpdateLocalCache();
            Session().OnDataInitialized.Raise();
            onFetched();
        });
}

}
