/*
 * Fills a server's store with made-up content, writing the records straight into it instead of
 * sending requests. AddOtherPlayers builds one ordered list of players, puts the known player
 * among them and hands the list to the helpers, which derive trophies, times, ratings and ages
 * from a position by plain formulas. Later steps read what earlier ones stored: submissions and
 * cups look levels up by id, and past rankings are computed from the users, teams and clubs
 * already there. StartThirdSeason stands apart and lays down the seasons that decide the season
 * number on runs, teams and clubs.
 */
#include "tools/look/OtherPlayers.h"

#include "engine/content/Content.h"
#include "engine/data/Text.h"
#include "src/server/Server.h"
#include "src/server/events/Events.h"
#include "src/server/events/Rankings.h"
#include "src/server/events/Seasons.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/levels/Runs.h"
#include "src/server/players/Players.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/Looks.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

namespace {

// The rows below fill the members by position, so their order here must match the order of the
// values there.
struct Sample {
    const char *name, *club, *skin, *icon;
    Country country;
};
// A row serves three players: the one it names, and two of the further names, which pick it by
// number % 8. Wolfgang_77 is number 8 and looks like Juno, Tom is number 23 and looks like Ines.
constexpr Sample PLAYERS[] = {
    {"Juno", "Sparks", "astronaut", "rocket", Country::GB},
    {"Mira", "Night Owls", "fox", "star", Country::SE},
    {"Pia", "Comets", "cat", "flame", Country::DE},
    {"Otto", "Comets", "frog", "frog", Country::IT},
    {"Theodora Strong", "", "robot", "penguin", Country::GB},
    {"Lumi", "Night Owls", "snowman", "snowflake", Country::FI},
    {"Kai", "", "ninja", "star", Country::ES},
    {"Ines", "Sparks", "bee", "flame", Country::PT}};
// They share the looks of those above.
constexpr const char* MORE_PLAYERS[] = {
    "Wolfgang_77", "Zo",  "Maximiliane_von", "Ravi", "Chiara", "Bo",    "Leandro_M", "Agnes",
    "Pepper",      "Sol", "WWWWWWWWWWWWWWW", "Finn", "Amira",  "Jonas", "Lea",       "Tom"};
// The list may be shorter than LEVEL_COUNT, because AddLevel puts a number behind a name that
// comes round again.
constexpr const char* LEVEL_NAMES[] = {"Over the Ridge", "Pumpkin Run", "Snow Slide",
                                       "Frog Lagoon",    "Moon Hop",    "Round the Old Harbour Way",
                                       "Saw Canyon",     "Tin Roofs"};
// AddSubmissions gets level_1 to level_16 from the store and Report in People.cpp names level_1 to
// level_22, so the count must not fall below those.
constexpr int LEVEL_COUNT = 44;  // more than two pages
constexpr const char* CONTEST = "summer";
// The order is the ranking, since trophies fall by 2871 from club to club. The tenth still has
// 31250 - 28710 = 2540; an eleventh would come out at -331.
constexpr std::pair<const char*, const char*> CLUBS[] = {
    {"Sparks", "lightning"},
    {"Comets", "rocket"},
    {"Les Étoiles du Nord", "star"},
    {"Thunder", "flame"},
    {"The Grand Old Foxes", "wolf"},
    {"Owls 2", "moon"},
    {"Clover", "clover"},
    {"Sharks", "shark"},
    {"Steel", "sword"},
    {"Peaks", "mountain"}};

// Takes fractions as well: 0.02 hours is 72 seconds ago. The clock is read anew at each call, so
// dates that must be equal are assigned from a single call.
DateTime Ago(double hours) { return DateTime::Now() - TimeSpan::FromHours(hours); }

// The number counts from 0 and must stay below the sizes of both name lists together, 24, or the
// index into MORE_PLAYERS runs past its end. The user is returned by value, so later edits in the
// store don't show in the caller's list.
User AddPlayer(Server& server, int number) {
    constexpr int KNOWN = std::size(PLAYERS);
    const Sample& sample = PLAYERS[number % KNOWN];
    const std::string id = "player_" + std::to_string(number + 1);
    MakePlayer(server, id, "EN");
    // The record made by MakePlayer is edited in place; what isn't set below keeps the value it
    // got there.
    User& user = server.store.Edit<User>(id);
    user.displayName = number < KNOWN ? sample.name : MORE_PLAYERS[number - KNOWN];
    // The lower-case copy has to be renewed along with the name, as it is a field of its own.
    user.displayNameSearch = ToLower(user.displayName);
    user.clubName = sample.club;
    user.country = sample.country;
    user.skin = sample.skin;
    user.playerIcon = sample.icon;
    // The named players go from 2210 down to 999 in steps of 173, the others from 1000 down to 445
    // in steps of 37.
    user.trophies = number < KNOWN ? 2210 - 173 * number : 1000 - 37 * (number - KNOWN);
    user.league = "gold_1";
    user.competitive1v1Event.elo = 1480 - 31 * number;
    // Two players share a number: 0 and 1 get 8, 2 and 3 get 7. From number 16 on it is 0, and the
    // maximum keeps it from going below.
    user.competitive1v1Event.leagueNum = std::max(0, 8 - number / 2);
    user.creationDate = Ago(3000);
    user.trophiesUpdateDate = user.competitive1v1Event.eloUpdateDate = Ago(5);
    // Comes after the fields are set, so that it works from their final values.
    RenewCopies(server, user);
    return user;
}

// They look and play like one of the ranked levels.
void AddLevel(Server& server, const User& author, int number, const RankedLevel& model) {
    StoredLevel level;
    level.id = "level_" + std::to_string(number + 1);
    level.version = 1 + number % 3;
    // The only version listed is the current one, and only that one gets files below.
    level._versions = {level.version};
    constexpr int NAMES = std::size(LEVEL_NAMES);
    level.name = LEVEL_NAMES[number % NAMES];
    // Number 8 is "Over the Ridge 2" and number 43 is "Frog Lagoon 6". The search name is derived
    // after this, so it has the number too.
    if (number >= NAMES) level.name += " " + std::to_string(number / NAMES + 1);
    level.nameSearch = ToLower(level.name);
    level.author.id = author.id;
    level.authorTime = 19204 + 1777 * number;
    // The multiplication has to come first, as 13 / 10 alone is 1 in whole numbers. An author time
    // of 19204 gives 24965 for gold and 34567 for silver.
    level.goldMedalTime = level.authorTime * 13 / 10;
    level.silverMedalTime = level.authorTime * 18 / 10;
    // Falls quickly and then flattens: 1204, 602, 401, and 27 for the last of the 44. Dividing by
    // 1 + number keeps the first one from dividing by zero.
    level.likes = 1204 / (1 + number);
    // Half of the likes count for the current month and the same half for the current year, each
    // under its own key.
    for (const char* timeFrame : {"yyyyMM", "yyyy"}) {
        level.likesPerTimeFrame.Set(DateTime::Now().Format(timeFrame), level.likes / 2);
    }
    level.hotScore = level.likes;
    level.creationDate = level.updateDate = Ago(60 + 90 * number);
    // One level for each day, going back from today. A level is created 60 + 90 * number hours
    // ago, which is always earlier than its feature, 24 * number hours ago.
    level.dailyFeatureDate = Ago(24 * number);
    level.dailyFeature = true;
    // Copies an asset into the server's files. The result is dereferenced without a test, so the
    // asset must exist for each model.
    const auto put = [&](const std::string& file, const std::string& address) {
        server.store.PutFile(file, *Content::Current().Get<Bytes>(address));
    };
    // The target carries the id and version of the new level, the source those of the model, so
    // several levels can share one model without sharing files.
    put(LevelFile(level.id, level.version),
        LevelDataSerializer::GetStockFilePath(model.id, model.version, "ranked"));
    put(PictureFile(level.id, level.version), "Assets/_Levels/ranked/Thumbnails/" + model.id + ".png");
    put(RecordedRunFile(level.id), ReplayFolders::GetStockRunFilePath(model.id, model.version, "ranked"));
    server.store.Make<StoredLevel>(level.id, level);
}

// The number is the place in the list of players and so the rank: each run is 313 slower than the
// one before, and the first is already 313 over the author's time.
void AddRun(Server& server, const User& user, const StockLevel& level, int number) {
    Run run;
    run.id = level.id + "_run_" + std::to_string(number + 1);
    // Name, club and looks are copied into the run, so a later change of the user doesn't reach it
    // by itself.
    run.user = {user.id,   user.displayName, user.clubName, user.country, user.playerIcon,
                user.skin, user.gliderSkin,  user.hookSkin, user.trail,   ""};
    run.levelId = level.id;
    run.levelVersion = level.version;
    run.global = true;
    run.season = server.SeasonNumber();
    run.country = user.country;
    run.time = level.authorTime + 313 * (number + 1);
    run.date = Ago(4 + 50 * number);
    server.store.Make<StoredRun>(run.id, {run});
}

// On the level of each race that is on, with the first players as a team.
void AddTeamRuns(Server& server, const std::vector<User>& players, const RaceEvent& event) {
    // The teams overlap, each starting one player further on: with a team size of 2 they are
    // players 0 and 1, then 1 and 2, up to 3 and 4. The list must hold at least teamSize + 3
    // players.
    for (int number = 0; number < 4; ++number) {
        TeamSurvivalRun run;
        run.id = event.id + "_run_" + std::to_string(number + 1);
        run.levelId = event.levelId;
        run.levelVersion = event.levelVersion;
        run.tag = "event";
        run.time = run.serverTime = 41377 + 1931 * number;
        run.date = Ago(3 + 20 * number);
        for (int member = 0; member < event.teamSize; ++member) {
            const User& user = players[size_t(number + member)];
            run.userIds.push_back(user.id);
            run.users.push_back(
                {member, user.id, user.displayName, user.clubName, user.country, user.playerIcon, user.skin});
        }
        server.store.Make<TeamSurvivalRun>(run.id, run);
    }
}

// For those who choose: entries of a contest, and levels that want to be the level of the day.
void AddSubmissions(Server& server, const std::vector<User>& players, const User& known) {
    for (int number = 0; number < 16; ++number) {
        // Levels are given out in the order of the players, so for these sixteen the level with a
        // number belongs to the player at the same place; level_5 is the known player's.
        const StoredLevel& level = server.store.Get<StoredLevel>("level_" + std::to_string(number + 1));
        const User& author = server.store.Get<User>(level.author.id);
        LevelSubmission entry;
        entry.id = CONTEST + level.id;
        entry.code = CONTEST;
        entry.userId = author.id;
        entry.displayName = author.displayName;
        entry.levelId = level.id;
        entry.levelVersion = level.version;
        entry.levelName = level.name;
        entry.date = Ago(5 + 9 * number);
        const auto review = [&](const User& by, int score, const char* text) {
            // Nobody reviews their own level. It matters for number 4, whose author is the known
            // player: the call for them below then adds nothing.
            if (by.id != author.id) entry.reviews.Set(by.id, {float(score), text, Ago(number), Ago(number)});
        };
        // Gives no to four reviews, by the first players of the list. The remainder by 101 keeps
        // the score within 0 to 100: number 3 and reviewer 1 give 134 % 101 = 33.
        for (int by = 0; by < number % 5; ++by)
            review(
                players[size_t(by)], (number * 37 + by * 23) % 101,
                by % 2 ? "" : "Fair, and a joy to look at.");
        // Every third entry, starting with the first, is left without a review by the known
        // player. Numbers 0 and 15 get none from the others either, so entries with no review at
        // all occur too.
        if (number % 3) review(known, 100 - number * 5, "The end is a little slow.");
        if (number == 4) entry.vault = "clubLeague";
        server.store.Make<LevelSubmission>(entry.id, entry);

        DailyLevelSubmission daily;
        daily.id = level.id;
        daily.userId = author.id;
        daily.displayName = author.displayName;
        daily.levelId = level.id;
        daily.levelVersion = level.version;
        daily.levelName = level.name;
        daily.date = entry.date;
        // Of every eight, the first five get state 0, the next two state 1 and the last state 2,
        // which makes ten, four and two of the sixteen.
        daily.state = DailyLevelSubmissionState(number % 8 < 5 ? 0 : number % 8 < 7 ? 1 : 2);
        server.store.Make<DailyLevelSubmission>(daily.id, daily);
    }
    // This goes into the store only; the known player's copy in the list stays as it was.
    server.store.Edit<User>(known.id).levelReviewerForceSubmission = CONTEST;
}

void AddRatedTeams(Server& server, const std::vector<User>& players) {
    // Pairs neighbours. With 25 players that gives twelve teams, team_0 to team_22 in even
    // numbers, and the last player stays without one. Testing n + 1 also keeps an empty list from
    // wrapping below zero.
    for (size_t n = 0; n + 1 < players.size(); n += 2) {
        StoredTeam team;
        team.id = "team_" + std::to_string(n);
        team.users.resize(2);
        team.users[0].id = players[n].id;
        team.users[1].id = players[n + 1].id;
        team.elo = 1530 - 17 * int(n);
        team.leagueNum = std::max(0, 8 - int(n) / 3);
        team._season = server.SeasonNumber();
        team._eloUpdateDate = Ago(3);
        server.store.Make<StoredTeam>(team.id, team);
    }
}

void AddRankedPlayers(Server& server, const std::vector<User>& players) {
    for (size_t n = 0; n < players.size(); ++n) {
        StoredRanked ranked;
        ranked._userId = players[n].id;
        ranked._date = Ago(9);
        // The points go by one over the rank: 9120.5, 4560.25 and so on. The floats keep the
        // fraction.
        ranked.speedPoints = 9120.5f / float(n + 1);
        server.store.Make<StoredRanked>(ranked._userId, ranked);
    }
}

void AddClubs(Server& server, const std::vector<User>& players) {
    int number = 0;
    for (auto [name, icon] : CLUBS) {
        Club club;
        // Counted up before use, so within the loop the number runs from 1 to 10, and the formulas
        // below start from 1.
        club.id = "club_" + std::to_string(++number);
        club.name = name;
        club.nameSearch = ToLower(name);
        club.description = "Everybody who likes to run is welcome.";
        club.clubIcon = icon;
        club.joinType = ClubJoinType(number % 3);
        club.requiredTrophies = 100 * (number % 4);
        club.country = players[size_t(number) % players.size()].country;
        club.creationDate = Ago(900 + number);
        // Just a figure: no user is entered as a member here.
        club.memberCount = 16 - number;
        club.season = server.SeasonNumber();
        club.trophies = 31250 - 2871 * number;
        club.league.participating = number % 4 != 0;
        // Gives 3, 2, 2 and then 1 for all further clubs, as 1 is the lowest allowed.
        club.league.leagueNum = std::max(1, 3 - number / 2);
        server.store.Make<Club>(club.id, club);
    }
}

// They ended as the running one stands.
void AddPastRankings(Server& server) {
    const int season = server.SeasonNumber();
    const std::string scope = std::to_string(season);
    // Covers the seasons before the running one; in season 1 there is nothing to do.
    for (int past = 1; past < season; ++past) {
        // The ranking is taken by value, so the season can be overwritten before it is stored
        // under its kind and season.
        const auto keep = [&](const char* kind, auto ranking) {
            ranking.season = past;
            server.store.Make<FinalList>(FinalListId(kind, past), {ToJson(ranking)});
        };
        keep("players", ListPlayers(server, season, scope));
        keep("duelists", ListDuelists(server, season));
        keep("teams", ListTeams(server, season));
        keep("clubs", ListClubs(server, season, "clubs.trophies", scope));
    }
}

// One that is on, and one that has its winners.
void AddCups(Server& server, const std::vector<User>& players) {
    // level_4 was made as number 3 and so belongs to players[3], who is entered as its author
    // below. The two must change together.
    const StoredLevel& level = server.store.Get<StoredLevel>("level_4");
    for (const bool isOver : {true, false}) {
        auto cup = std::make_shared<CupEvent>();
        cup->id = isOver ? "cup_12" : "cup_13";
        cup->type = EventType::CUP;
        cup->ordinal = isOver ? 12 : 13;
        // The finished cup began 72 hours ago and ended an hour later; the other began 72 seconds
        // ago and has most of its hour left.
        cup->startDate = Ago(isOver ? 72 : 0.02);
        cup->endDate = cup->startDate + TimeSpan::FromHours(1);
        cup->levelId = level.id;
        cup->levelVersion = level.version;
        cup->levelName = level.name;
        cup->levelThumbnail = ToSentLevel(server, level).thumbnail;
        cup->levelAuthorId = players[3].id;
        cup->levelAuthorDisplayName = players[3].displayName;
        cup->qualificationDuration = 120;
        cup->roundDuration = 60;
        cup->qualificationEndDuration = cup->roundEndDuration = 15;
        cup->divisionSize = cup->maxPlayers = 20;
        cup->eliminationSteps = {0};
        cup->eliminationAmounts = {2};
        cup->webSocketUrl = "wss://cup";
        // Runs only for the finished cup. The winners of the other stay empty, which FollowIntoCup
        // in People.cpp takes as one sign that it can be entered.
        for (int place = 0; isOver && place < 3; ++place) {
            const User& user = players[size_t(place)];
            CupPlayer winner;
            winner.id = user.id;
            CopyLooks(winner, user);
            winner.position = place;
            cup->winners[0].push_back(winner);
        }
        server.store.Make<StoredEvent>(cup->id, cup);
    }
}

}

void StartThirdSeason(Server& server) {
    const DateTime now = server.clock.Now();
    // The first season lasts 56 days and ended 96 days ago, which is room for more than one
    // further span of that length but less than two. RunSeasons goes on from there.
    server.store.Make<Season>("1", {1, now - TimeSpan::FromDays(152), now - TimeSpan::FromDays(96)});
    RunSeasons(server);
}

void AddOtherPlayers(Server& server, const User& known) {
    std::vector<User> players;
    for (int number = 0; number < int(std::size(PLAYERS) + std::size(MORE_PLAYERS)); ++number) {
        players.push_back(AddPlayer(server, number));
    }
    // The fifth place makes the known player fifth in runs, ratings and points, author of level_5
    // and level_30, and partner of the next player in team_4.
    players.insert(players.begin() + 4, known);
    std::vector<RankedLevel> models;
    for (const RankedLevelPack& pack : GetRankedLevels(server).packs) {
        models.insert(models.end(), pack.levels.begin(), pack.levels.end());
    }
    // Players and models are dealt out in turn, each by its own remainder. Both lists must have
    // entries, or the remainder divides by zero.
    for (int number = 0; number < LEVEL_COUNT; ++number) {
        AddLevel(
            server, players[size_t(number) % players.size()], number, models[size_t(number) % models.size()]);
    }
    for (const StockLevel* level : GetCatalogues().levels.GetAll()) {
        for (int number = 0; number < int(players.size()); ++number) {
            AddRun(server, players[size_t(number)], *level, number);
        }
    }
    AddSubmissions(server, players, known);
    AddRatedTeams(server, players);
    AddRankedPlayers(server, players);
    AddClubs(server, players);
    // Needs users, teams, ranked players and clubs in place, since it takes the lists as they
    // stand now.
    AddPastRankings(server);
    AddCups(server, players);
    for (const StoredEvent& event : GetRunningAndComing(server)) {
        // Other kinds of events, such as the running cup, fail the cast and get no team runs.
        if (const auto* race = dynamic_cast<const RaceEvent*>(event.get()))
            AddTeamRuns(server, players, *race);
    }
}

}
