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

std::string GroupScope(int leagueNum, int group) {
    return std::to_string(leagueNum) + "." + std::to_string(group);
}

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

// The best reviewed levels that were kept for this, then those that come with the game.
std::vector<ClubLeagueLevel> ChooseLevels(Server& server, int count) {
    Store& store = server.store;
    std::vector<const LevelSubmission*> submissions;
    for (const std::string& id : store.List("levelSubmissions.vault", {.scope = "clubLeague"})) {
        const LevelSubmission& submission = store.Get<LevelSubmission>(id);
        if (!submission.used && FindLevel(server, submission.levelId, submission.levelVersion)) {
            submissions.push_back(&submission);
        }
    }
    std::ranges::stable_sort(submissions, std::greater(), &LevelSubmission::GetAverageScore);
    std::vector<ClubLeagueLevel> levels;
    for (const LevelSubmission* submission : submissions) {
        if (int(levels.size()) == count) break;
        levels.push_back({submission->levelId, submission->levelVersion, submission->levelName,
                          submission->levelThumbnail, submission->userId, submission->displayName});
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
    for (const StockLevel* level : shipped) {
        if (int(levels.size()) >= count) break;
        levels.push_back(
            {level->id, level->version, level->name, "", level->authorId, level->authorDisplayName});
    }
    return levels;
}

// As few groups as their size allows, all of nearly the same size: nobody plays alone while there are two.
void FormGroups(Server& server) {
    std::vector<Club*> clubs;
    for (const std::string& id : server.store.List("clubs.participating"))
        clubs.push_back(&server.store.Edit<Club>(id));
    std::ranges::stable_sort(clubs, std::greater(), [](const Club* club) {
        return std::pair(club->league.leagueNum, club->trophies);
    });
    const size_t size = size_t(RulesOf(server)["groupSize"].ToInt32());
    const size_t groups = (clubs.size() + size - 1) / size;
    std::map<int, int> groupsInLeague;
    for (size_t n = 0; n < groups; ++n) {
        const size_t first = n * clubs.size() / groups, end = (n + 1) * clubs.size() / groups;
        const int leagueNum = clubs[first]->league.leagueNum;
        const int group = groupsInLeague[leagueNum]++;
        for (size_t place = first; place < end; ++place) {
            ClubLeagueData& league = clubs[place]->league;
            league = {.participating = true,
                      .leagueNum = leagueNum,
                      .group = group,
                      .fillPromotion = league.leagueNum < leagueNum};
            ScoreClubLeagueGroupSoon(server, leagueNum, group);
        }
    }
}

// Members' best runs of before count too, as clients send no slower ones.
void CountOldRuns(Server& server, const ClubLeagueSeason& season) {
    for (const std::string& clubId : server.store.List("clubs.participating")) {
        for (const std::string& userId : server.store.Get<Club>(clubId).memberIds) {
            for (const ClubLeagueLevel& level : season.levels) {
                const Run* best = FindBestRun(server, userId, level.id, level.version);
                if (best) CountInClubLeague(server, server.store.Edit<Run>(best->id));
            }
        }
    }
}

void Start(Server& server, ClubLeagueSeason& season) {
    season.levels = ChooseLevels(server, RulesOf(server)["levels"].ToInt32());
    season.state = RUNNING;
    FormGroups(server);
    CountOldRuns(server, season);
    ScoreClubLeague(server);
}

// --- points

// The sum of a club's fastest runs; those that lack count as slow ones.
int GetTotalTime(Server& server, const Club& club, const ClubLeagueSeason& season,
                 const ClubLeagueLevel& level) {
    const Json& rules = RulesOf(server);
    const std::string scope = LevelVersion(level.id, level.version) + ".league." +
                              std::to_string(season.season) + "." +
                              GroupScope(club.league.leagueNum, club.league.group);
    const int count = rules["runsThatCount"].ToInt32(), missing = rules["missingRunSeconds"].ToInt32() * 1000;
    int total = 0, found = 0;
    for (const std::string& id : server.store.List("runs", {.scope = scope})) {
        const Run& run = server.store.Get<Run>(id);
        if (found == count) break;
        if (run.clubLeagueClubId != club.id || !run.global) continue;
        total += int(std::min<int64_t>(run.time, missing));
        ++found;
    }
    return total + (count - found) * missing;
}

void ScoreGroup(Server& server, const ClubLeagueSeason& season, int leagueNum, int group) {
    std::vector<Club*> clubs;
    for (const std::string& id : server.store.List("clubs.league", {.scope = GroupScope(leagueNum, group)})) {
        clubs.push_back(&server.store.Edit<Club>(id));
    }
    for (Club* club : clubs) {
        club->league.points = club->league.totalTime = 0;
        club->league.pointsByLevel.Clear();
        club->league.totalTimeByLevel.Clear();
        for (const ClubLeagueLevel& level : season.levels) {
            const int time = GetTotalTime(server, *club, season, level);
            club->league.totalTimeByLevel.Set(level.id, time);
            club->league.totalTime += time;
        }
    }
    for (const ClubLeagueLevel& level : season.levels) {
        for (Club* club : clubs) {
            const int time = club->league.totalTimeByLevel.At(level.id);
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
    const int none = missing * RulesOf(server)["runsThatCount"].ToInt32();
    return std::ranges::any_of(club.league.totalTimeByLevel,
                               [&](const auto& entry) { return entry.value < none; });
}

std::optional<ClaimableReward> FindReward(const Server& server, int leagueNum, size_t place) {
    for (const Json& line : RulesOf(server)["rewards"].GetElements()) {
        const auto leagues = FromJson<std::vector<int>>(line["leagues"]);
        const auto rewards = FromJson<std::vector<ClaimableRewardType>>(line["byPlace"]);
        if (leagueNum < leagues[0] || leagueNum > leagues[1] || place >= rewards.size()) continue;
        return ClaimableReward{MakeId(), rewards[place], "", 1};
    }
    return std::nullopt;
}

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
    std::vector<Club*> clubs;
    for (const std::string& id : server.store.List("clubs.league", {.scope = GroupScope(leagueNum, group)})) {
        clubs.push_back(&server.store.Edit<Club>(id));
    }
    std::ranges::stable_sort(clubs, {}, [](const Club* club) {
        return std::tuple(club->league.points, club->league.totalTime, club->creationDate);
    });
    for (size_t place = 0; place < clubs.size(); ++place) {
        Club& club = *clubs[place];
        if (HasRun(server, club)) TellMembers(server, club, season, place);
        const std::vector<int>* next = season.promotionTable.Find(leagueNum);
        club.leagueSeasons.Set(season.season, club.league);
        club.league = {.participating = true,
                       .leagueNum = next && place < next->size() ? (*next)[place] : leagueNum};
    }
}

// One group at a time, so that a stop in between pays nobody twice. False when all are done.
bool EndNextGroup(Server& server, const ClubLeagueSeason& season) {
    for (const std::string& id : server.store.List("clubs.participating")) {
        const Club& club = server.store.Get<Club>(id);
        if (club.leagueSeasons.Has(season.season) || club.league.pointsByLevel.IsEmpty()) continue;
        EndGroup(server, season, club.league.leagueNum, club.league.group);
        return true;
    }
    return false;
}

}

void RunClubLeague(Server& server) {
    const DateTime now = server.clock.Now();
    const Json& rules = RulesOf(server);
    const int seasonDays = rules["seasonDays"].ToInt32();
    const ClubLeagueSeason newest = GetNextClubLeagueSeason(server);
    if (newest.season == 0) {
        const int pause = seasonDays - rules["runningDays"].ToInt32();
        return AnnounceSeason(server, 1, now.Date() + TimeSpan::FromDays(pause));
    }
    const std::string id = std::to_string(newest.season);
    if (newest.state == NOT_STARTED && newest.startDate <= now) {
        // It is stored as running before runs are counted for it.
        ClubLeagueSeason& season = server.store.Edit<ClubLeagueSeason>(id);
        Start(server, season);
    } else if (newest.state == RUNNING && newest.endDate <= now) {
        server.store.Edit<ClubLeagueSeason>(id).state = ENDING;
    } else if (newest.state == ENDING && !EndNextGroup(server, newest)) {
        server.store.Edit<ClubLeagueSeason>(id).state = ENDED;
        // The server may have been off for a while.
        DateTime start = newest.startDate;
        while (start <= now) start = start + TimeSpan::FromDays(seasonDays);
        AnnounceSeason(server, newest.season + 1, start);
    }
}

void ScoreClubLeague(Server& server) {
    if (server.clubLeagueGroupsToScore.empty()) return;
    const ClubLeagueSeason season = GetClubLeagueSeason(server);
    for (const auto& [leagueNum, group] : std::exchange(server.clubLeagueGroupsToScore, {})) {
        if (season.state == RUNNING) ScoreGroup(server, season, leagueNum, group);
    }
}

std::vector<Club> GetRivals(Server& server, const Club& club, const ClubLeagueSeason& season) {
    std::vector<Club> rivals;
    const ClubLeagueData& data = club.GetClubLeagueData(season.season);
    const bool isOver = club.leagueSeasons.Has(season.season);
    if (!data.participating || season.state == NOT_STARTED || (season.state == ENDED && !isOver))
        return rivals;
    const std::string scope = GroupScope(data.leagueNum, data.group);
    const std::vector<std::string> ids =
        isOver ? server.store.List("clubs.pastLeague", {.scope = std::to_string(season.season) + "." + scope})
               : server.store.List("clubs.league", {.scope = scope});
    for (const std::string& id : ids) {
        if (id != club.id) rivals.push_back(server.store.Get<Club>(id));
    }
    return rivals;
}

}
