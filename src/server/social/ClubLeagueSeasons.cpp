/*
 * Takes the club league through its seasons: it forms groups, picks levels, scores the groups
 * while a season runs, then hands out places and rewards and announces the next season. GoOn
 * drives this from the state kept in the season record and does a small piece per call, returning
 * true while the current work needs another call. Its steps share the cursor over participating
 * clubs, which has to be reset before another step begins. Scoring is queued per group in
 * server.clubLeagueGroupsToScore, and ScoreClubLeague empties that queue one group at a time.
 */
#include "src/server/social/ClubLeagueSeasons.h"

#include <algorithm>
#include <cmath>

#include "src/server/Server.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/Runs.h"
#include "src/server/social/ClubLeagues.h"
#include "src/shared/core/Find.h"

namespace Brastel {

namespace {

using enum ClubLeagueSeasonState;

const Json& RulesOf(const Server& server) { return server.numbers["clubs"]["league"]; }

// League and group joined with a dot, such as "3.0" for group 0 of league 3. The club lists are
// looked up by this text and the scope of league runs ends with it, so the form has to stay the
// same in all of them.
std::string GroupScope(int leagueNum, int group) {
    return std::to_string(leagueNum) + "." + std::to_string(group);
}

// Copies the promotion table from the rules into the season, and EndGroup reads it from there. A
// change to the rules therefore reaches only seasons announced afterwards.
void AnnounceSeason(Server& server, int number, DateTime start) {
    const Json& rules = RulesOf(server);
    ClubLeagueSeason season;
    season.season = number;
    season.startDate = start;
    season.endDate = start + TimeSpan::FromDays(rules["runningDays"].ToInt32());
    FromJson(rules["promotionTable"], season.promotionTable);
    server.store.Make<ClubLeagueSeason>(std::to_string(number), season);
}

// --- the start

// Who fills up a group of a higher league stays in its own one until it has run.
int OwnLeague(const ClubLeagueData& league) {
    if (!league.fillPromotion) return league.leagueNum;
    return league.ownLeagueNum > 0 ? league.ownLeagueNum : league.leagueNum - 1;  // before it was kept
}

// The season in which each level was the league's last.
std::map<std::string, int> GetLastSeasons(Store& store) {
    std::map<std::string, int> seasons;
    for (const std::string& id : store.List("clubLeagueSeasons")) {
        const ClubLeagueSeason& season = store.Get<ClubLeagueSeason>(id);
        for (const ClubLeagueLevel& level : season.levels) seasons[level.id] = season.season;
    }
    return seasons;
}

// The best reviewed levels that were kept for this, then those that come with the game: first what the league
// hasn't had for longest, as runs of before count, too, and would decide the season.
std::vector<ClubLeagueLevel> ChooseLevels(Server& server, int count) {
    Store& store = server.store;
    std::vector<const LevelSubmission*> submissions;
    for (const std::string& id : store.List("levelSubmissions.vault", {.scope = "clubLeague"})) {
        const LevelSubmission& submission = store.Get<LevelSubmission>(id);
        // A submission is passed over once an earlier season has used it, or when exactly its
        // version of the level can't be found.
        if (!submission.used && FindLevel(server, submission.levelId, submission.levelVersion)) {
            submissions.push_back(&submission);
        }
    }
    std::ranges::stable_sort(submissions, std::greater(), &LevelSubmission::GetAverageScore);
    std::vector<ClubLeagueLevel> levels;
    for (const LevelSubmission* submission : submissions) {
        if (int(levels.size()) == count) break;
        levels.push_back(
            {submission->levelId, submission->levelVersion, submission->levelName, submission->levelThumbnail,
             submission->userId, submission->displayName});
        // Marked as soon as it is chosen, so that no later season picks the same submission again.
        store.Edit<LevelSubmission>(submission->id).used = true;
    }
    const StockLevels& stock = GetCatalogues().levels;
    std::vector<const StockLevel*> shipped;
    for (const auto& [season, group] : stock.seasonLevels) {
        for (const StockLevel& level : group) shipped.push_back(&level);
    }
    for (const auto& [generation, official] : stock.officialLevels) {
        for (const auto* group : {&official.hardLevels, &official.mediumLevels, &official.easyLevels}) {
            for (const StockLevel& level : *group) shipped.push_back(&level);
        }
    }
    std::map<std::string, int> lastSeasons = GetLastSeasons(store);
    // A level that no season has had gets 0 from the map's operator[], which puts it before all
    // that have been played. Levels with the same last season keep the order in which they were
    // gathered, season levels before official ones.
    std::ranges::stable_sort(shipped, {}, [&](const StockLevel* level) { return lastSeasons[level->id]; });
    for (const StockLevel* level : shipped) {
        if (int(levels.size()) >= count) break;
        levels.push_back(
            {level->id, level->version, level->name, "", level->authorId, level->authorDisplayName});
    }
    return levels;
}

// --- points

// The sum of each club's fastest runs on a level; those that lack count as slow ones.
std::map<std::string, int> GetTotalTimes(
    Server& server, const ClubLeagueSeason& season, const std::vector<Club*>& clubs,
    const ClubLeagueLevel& level) {
    // Needs at least one club, and all of them from the same group, as the scope is built from the
    // first one.
    const Json& rules = RulesOf(server);
    const std::string scope = LevelVersion(level.id, level.version) + ".league." +
                              std::to_string(season.season) + "." +
                              GroupScope(clubs.front()->league.leagueNum, clubs.front()->league.group);
    const int count = rules["runsThatCount"].ToInt32(), missing = rules["missingRunSeconds"].ToInt32() * 1000;
    std::map<std::string, int> found, totals;
    for (const std::string& id : server.store.List("runs", {.scope = scope})) {
        const Run& run = server.store.Get<StoredRun>(id);
        // Only the first runs of each club are taken, up to runsThatCount, so this relies on the
        // list giving the fastest ones first.
        if (!run.global || found[run.clubLeagueClubId] == count) continue;
        ++found[run.clubLeagueClubId];
        // Adds what the run saves against a missing one, which is never above zero as slower runs
        // are capped. With 2 runs that count and 100 seconds for a missing one, a single run of 40
        // seconds gives -60000 here; the 200000 added below make it 140000, that is 40 seconds
        // plus one missing run.
        totals[run.clubLeagueClubId] += int(std::min<int64_t>(run.time, missing)) - missing;
    }
    // Goes through the clubs and not the runs, so that a club without any run has an entry, too,
    // which ScoreGroup needs for its lookup with at().
    for (const Club* club : clubs) totals[club->id] += count * missing;
    return totals;
}

// Without those that have ended the season already: they stand in their next league, which has groups, too.
std::vector<Club*> EditGroup(Server& server, const ClubLeagueSeason& season, int leagueNum, int group) {
    std::vector<Club*> clubs;
    for (const std::string& id : server.store.List("clubs.league", {.scope = GroupScope(leagueNum, group)})) {
        if (!server.store.Get<Club>(id).leagueSeasons.Has(season.season))
            clubs.push_back(&server.store.Edit<Club>(id));
    }
    return clubs;
}

// Works everything out anew from the stored runs, so it can be repeated at any time without
// counting anything twice. Points are the sum of a club's places over all levels, so fewer are
// better.
void ScoreGroup(Server& server, const ClubLeagueSeason& season, int leagueNum, int group) {
    const std::vector<Club*> clubs = EditGroup(server, season, leagueNum, group);
    if (clubs.empty()) return;  // the last one was given up since
    for (Club* club : clubs) {
        club->league.points = club->league.totalTime = 0;
        club->league.pointsByLevel.Clear();
        club->league.totalTimeByLevel.Clear();
    }
    // The times of all clubs have to be set before the first place is given, as a place depends on
    // how many others were faster.
    for (const ClubLeagueLevel& level : season.levels) {
        const std::map<std::string, int> times = GetTotalTimes(server, season, clubs, level);
        for (Club* club : clubs) {
            const int time = times.at(club->id);
            club->league.totalTimeByLevel.Set(level.id, time);
            club->league.totalTime += time;
        }
    }
    for (const ClubLeagueLevel& level : season.levels) {
        for (Club* club : clubs) {
            const int time = club->league.totalTimeByLevel.At(level.id);
            // Clubs with equal times share a place and the next one is skipped: totals of 90, 90
            // and 120 seconds give the places 1, 1 and 3.
            const int place = 1 + int(std::ranges::count_if(clubs, [&](const Club* other) {
                                  return other->league.totalTimeByLevel.At(level.id) < time;
                              }));
            club->league.pointsByLevel.Set(level.id, place);
            club->league.points += place;
        }
    }
}

// --- the end

bool HasRun(Server& server, const Club& club) {
    const int missing = RulesOf(server)["missingRunSeconds"].ToInt32() * 1000;
    // The total of a club without runs on a level. Runs that take as long as a missing one, or
    // longer, leave it unchanged and don't count as having run either.
    const int none = missing * RulesOf(server)["runsThatCount"].ToInt32();
    return std::ranges::any_of(
        club.league.totalTimeByLevel, [&](const auto& entry) { return entry.value < none; });
}

// Place counts from 0, and both ends of a line's league range belong to it. A line with too few
// places is passed over, so a later one may still match; without any match there is no reward.
// Each call makes a new id, so every member gets a reward of their own.
std::optional<ClaimableReward> FindReward(const Server& server, int leagueNum, size_t place) {
    for (const Json& line : RulesOf(server)["rewards"].GetElements()) {
        const auto leagues = FromJson<std::vector<int>>(line["leagues"]);
        const auto rewards = FromJson<std::vector<ClaimableRewardType>>(line["byPlace"]);
        if (leagueNum < leagues[0] || leagueNum > leagues[1] || place >= rewards.size()) continue;
        return ClaimableReward{MakeId(), rewards[place], "", 1};
    }
    return std::nullopt;
}

// Members who joined at or after the start of the season get nothing. The others are told their
// place even if there is no reward for it. Reads the league from the club, so it has to run before
// EndGroup replaces that.
void TellMembers(Server& server, const Club& club, const ClubLeagueSeason& season, size_t place) {
    UserNotification notification;
    notification.texts = FromJson<LocalizedTexts>(RulesOf(server)["notification"]);
    for (auto& [language, text] : notification.texts) {
        if (const size_t mark = text.find("{0}"); mark != std::string::npos) {
            text.replace(mark, 3, std::to_string(place + 1));
        }
    }
    for (const std::string& userId : club.memberIds) {
        if (server.store.Get<User>(userId).club.joinDate >= season.startDate) continue;
        notification.id = MakeId();
        notification.reward = FindReward(server, club.league.leagueNum, place);
        server.store.Edit<UserInventory>(userId).notifications.push_back(notification);
    }
}

void EndGroup(Server& server, const ClubLeagueSeason& season, int leagueNum, int group) {
    ScoreGroup(server, season, leagueNum, group);
    std::vector<Club*> clubs = EditGroup(server, season, leagueNum, group);
    std::ranges::stable_sort(clubs, {}, [](const Club* club) {
        // Fewest points first, then the shorter total time, then the older club.
        return std::tuple(club->league.points, club->league.totalTime, club->creationDate);
    });
    for (size_t place = 0; place < clubs.size(); ++place) {
        Club& club = *clubs[place];
        const std::vector<int>* table = season.promotionTable.Find(leagueNum);
        // A league without a line in the table, or a place beyond its end, means staying in the
        // same league.
        int next = table && place < table->size() ? (*table)[place] : leagueNum;
        if (HasRun(server, club)) {
            TellMembers(server, club, season, place);
        } else {
            // Such a club can still go down but not up. If it filled up a group of league 3 from
            // league 2 and the table says 3, it goes back to 2.
            next = std::min(next, OwnLeague(club.league));  // nobody has run for its place
        }
        // The entry for this season is what marks the club as done: EditGroup and EndGroups skip
        // it from now on. It has to be made before the next line overwrites the results.
        club.leagueSeasons.Set(season.season, club.league);
        club.league = {.participating = true, .leagueNum = next};
    }
}

// Is there while runs of before the season have to be counted.
constexpr const char* OLD_RUNS = "clubLeagueRuns";

}

// As few groups as their size allows, all of nearly the same size: nobody plays alone while there are two.
bool ClubLeagueCourse::FormGroups(Server& server) {
    constexpr int SEEDS_AT_ONCE = 50;
    constexpr size_t CLUBS_AT_ONCE = 20;
    Store& store = server.store;
    if (!clubs) {
        clubs.emplace("clubs.participating");
        seeds.clear();
        groupsInLeague.clear();
        groupsFormed = 0;
    }
    if (!clubs->IsThrough()) {
        for (const std::string& id : clubs->Next(store, SEEDS_AT_ONCE)) {
            const Club& club = store.Get<Club>(id);
            // Some may fill up a group since before the server was stopped.
            seeds.push_back({OwnLeague(club.league), club.trophies, id});
        }
        if (!clubs->IsThrough()) return true;
        std::ranges::stable_sort(
            seeds, std::greater(), [](const Seed& seed) { return std::pair(seed.leagueNum, seed.trophies); });
    }
    const size_t size = size_t(RulesOf(server)["groupSize"].ToInt32());
    // Rounded up: 41 clubs with a group size of 20 make 3 groups. The bounds below then split them
    // at 13 and 27, into 13, 14 and 14 clubs. Without clubs there are no groups and the loop
    // doesn't run.
    const size_t groups = (seeds.size() + size - 1) / size;
    for (size_t formed = 0; groupsFormed < groups; ++groupsFormed) {
        const size_t first = groupsFormed * seeds.size() / groups,
                     end = (groupsFormed + 1) * seeds.size() / groups;
        // The first group of a call is formed whatever its size, as otherwise a group larger than
        // the limit would never get done.
        if (formed > 0 && formed + end - first > CLUBS_AT_ONCE) return true;
        formed += end - first;
        // The list is sorted by league from the top, so the first club has the highest league of
        // the group. Clubs from lower leagues behind it play there as well, marked with
        // fillPromotion.
        const int leagueNum = seeds[first].leagueNum, group = groupsInLeague[leagueNum]++;
        for (size_t place = first; place < end; ++place) {
            if (!store.Find<Club>(seeds[place].clubId)) continue;  // its last member has just left
            store.Edit<Club>(seeds[place].clubId).league = {
                .participating = true,
                .leagueNum = leagueNum,
                .group = group,
                .fillPromotion = seeds[place].leagueNum < leagueNum,
                .ownLeagueNum = seeds[place].leagueNum};
        }
    }
    return false;
}

// Members' best runs of before count too, as clients send no slower ones.
bool ClubLeagueCourse::CountOldRuns(Server& server, const ClubLeagueSeason& season) {
    constexpr int CLUBS_AT_ONCE = 2;
    if (!clubs) clubs.emplace("clubs.participating");
    for (const std::string& clubId : clubs->Next(server.store, CLUBS_AT_ONCE)) {
        const Club& club = server.store.Get<Club>(clubId);
        // Only queued here: ScoreClubLeague waits until the old runs of all clubs are counted.
        ScoreClubLeagueGroupSoon(server, club.league.leagueNum, club.league.group);
        for (const std::string& userId : club.memberIds) {
            for (const ClubLeagueLevel& level : season.levels) {
                const Run* best = FindBestRun(server, userId, level.id, level.version);
                if (best) CountInClubLeague(server, server.store.Edit<StoredRun>(best->id));
            }
        }
    }
    return !clubs->IsThrough();
}

// Which groups had new runs when the server was stopped is forgotten.
bool ClubLeagueCourse::ScoreAllGroups(Server& server) {
    constexpr int CLUBS_AT_ONCE = 50;
    if (!clubs) clubs.emplace("clubs.participating");
    for (const std::string& id : clubs->Next(server.store, CLUBS_AT_ONCE)) {
        const ClubLeagueData& league = server.store.Get<Club>(id).league;
        ScoreClubLeagueGroupSoon(server, league.leagueNum, league.group);
    }
    return !clubs->IsThrough();
}

// One group at a time, so that a stop in between pays nobody twice.
bool ClubLeagueCourse::EndGroups(Server& server, const ClubLeagueSeason& season) {
    constexpr int CLUBS_AT_ONCE = 100;
    if (!clubs) clubs.emplace("clubs.participating");
    for (int n = 0; n < CLUBS_AT_ONCE; ++n) {
        const std::vector<std::string> next = clubs->Next(server.store, 1);
        if (next.empty()) return false;
        const Club& club = server.store.Get<Club>(next.front());
        // Ended together with its group, when another of its clubs came up. Skipping costs little,
        // so many are passed in one call, but at most one group is ended.
        if (club.leagueSeasons.Has(season.season)) continue;
        EndGroup(server, season, club.league.leagueNum, club.league.group);
        break;
    }
    return true;
}

void FoundClubLeague(Server& server) {
    if (GetNextClubLeagueSeason(server).season > 0) return;
    const Json& rules = RulesOf(server);
    // The days of a season in which nothing runs. With seasonDays 14 and runningDays 11, the first
    // season starts 3 days from today, at the start of the day.
    const int pause = rules["seasonDays"].ToInt32() - rules["runningDays"].ToInt32();
    AnnounceSeason(server, 1, server.clock.Now().Date() + TimeSpan::FromDays(pause));
}

// Each state is stored as soon as its step is done, so after a stop the work resumes with the step
// that was interrupted. The order of the branches matters: old runs are counted before the season
// may end, even if its end date has passed by then.
bool ClubLeagueCourse::GoOn(Server& server) {
    Store& store = server.store;
    const DateTime now = server.clock.Now();
    const Json& rules = RulesOf(server);
    const int seasonDays = rules["seasonDays"].ToInt32();
    const ClubLeagueSeason newest = GetNextClubLeagueSeason(server);
    const std::string id = std::to_string(newest.season);
    if (newest.state == NOT_STARTED && newest.startDate <= now) {
        if (FormGroups(server)) return true;
        clubs.reset();
        ClubLeagueSeason& season = store.Edit<ClubLeagueSeason>(id);
        season.levels = ChooseLevels(server, rules["levels"].ToInt32());
        season.state = RUNNING;
        // While this record exists, old runs are still to be counted and ScoreClubLeague holds its
        // queue back.
        store.Make<JobDate>(OLD_RUNS, {now});
        return true;
    } else if (newest.state == RUNNING && store.Find<JobDate>(OLD_RUNS)) {
        if (CountOldRuns(server, newest)) return true;
        clubs.reset();
        store.Remove<JobDate>(OLD_RUNS);
        // Counting the old runs has queued the group of every participating club, so
        // ScoreAllGroups isn't needed as well.
        isScored = true;
    } else if (newest.state == RUNNING && newest.endDate <= now) {
        // ScoreAllGroups may have been halfway through the clubs when the end came, and EndGroups
        // has to begin with the first one.
        clubs.reset();
        store.Edit<ClubLeagueSeason>(id).state = ENDING;
        return true;
    } else if (newest.state == RUNNING && !isScored) {
        if (ScoreAllGroups(server)) return true;
        clubs.reset();
        isScored = true;
    } else if (newest.state == ENDING) {
        if (EndGroups(server, newest)) return true;
        clubs.reset();
        store.Edit<ClubLeagueSeason>(id).state = ENDED;
        // The server may have been off for a while.
        DateTime start = newest.startDate;
        while (start <= now) start = start + TimeSpan::FromDays(seasonDays);
        // Starts keep to the rhythm of seasonDays, which has to be above zero for the loop to end.
        // With 14 days, a season that started on day 0 and is closed on day 30 is followed by one
        // on day 42, as days 14 and 28 have passed.
        AnnounceSeason(server, newest.season + 1, start);
    }
    return false;
}

bool ScoreClubLeague(Server& server) {
    std::set<std::pair<int, int>>& waiting = server.clubLeagueGroupsToScore;
    // Each group once, when all its runs are there.
    if (waiting.empty() || server.store.Find<JobDate>(OLD_RUNS)) return false;
    // Taken out even if the season is no longer running, which drops the group: EndGroup scores it
    // once more anyway.
    const auto [leagueNum, group] = waiting.extract(waiting.begin()).value();
    const ClubLeagueSeason season = GetClubLeagueSeason(server);
    if (season.state == RUNNING) ScoreGroup(server, season, leagueNum, group);
    return !waiting.empty();
}

std::vector<Club> GetRivals(Server& server, const Club& club, const ClubLeagueSeason& season) {
    std::vector<Club> rivals;
    const ClubLeagueData& data = club.GetClubLeagueData(season.season);
    const bool isOver = club.leagueSeasons.Has(season.season);
    // A club without an entry for a season that has ended took no part in it to the end, so its
    // current group says nothing about that season.
    if (!data.participating || season.state == NOT_STARTED || (season.state == ENDED && !isOver))
        return rivals;
    const std::string scope = GroupScope(data.leagueNum, data.group);
    // Once the club has ended the season, its group is looked up among past ones by season, league
    // and group, such as "7.3.0".
    const std::vector<std::string> ids =
        isOver ? server.store.List("clubs.pastLeague", {.scope = std::to_string(season.season) + "." + scope})
               : server.store.List("clubs.league", {.scope = scope});
    for (const std::string& id : ids) {
        const Club& other = server.store.Get<Club>(id);
        // While groups are being ended one by one, clubs that are done already stand in their next
        // league and may be listed under the same scope. Only those in the same stage as this club
        // are its rivals.
        if (id != club.id && other.leagueSeasons.Has(season.season) == isOver) rivals.push_back(other);
    }
    return rivals;
}

}
