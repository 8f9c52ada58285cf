#include "tools/look/OtherPlayers.h"

#include "engine/content/Content.h"
#include "engine/data/Text.h"
#include "src/server/Events.h"
#include "src/server/LevelCollections.h"
#include "src/server/Levels.h"
#include "src/server/RankedLevels.h"
#include "src/server/Server.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

namespace {

struct Sample {
    const char *name, *club, *skin, *icon;
    Country country;
};
constexpr Sample PLAYERS[] = {{"Juno", "Sparks", "astronaut", "rocket", Country::GB},
                              {"Mira", "Night Owls", "fox", "star", Country::SE},
                              {"Pia", "Comets", "cat", "flame", Country::DE},
                              {"Otto", "Comets", "frog", "frog", Country::IT},
                              {"Theodora the Unstoppable", "", "robot", "penguin", Country::GB},
                              {"Lumi", "Night Owls", "snowman", "snowflake", Country::FI},
                              {"Kai", "", "ninja", "star", Country::ES},
                              {"Ines", "Sparks", "bee", "flame", Country::PT}};
constexpr const char* LEVEL_NAMES[] = {"Over the Ridge", "Pumpkin Run", "Snow Slide",
                                       "Frog Lagoon",    "Moon Hop",    "The Long Way Round the Old Harbour",
                                       "Saw Canyon",     "Tin Roofs"};

DateTime Ago(double hours) { return DateTime::Now() - TimeSpan::FromHours(hours); }

User MakePlayer(Server& server, int number) {
    const Sample& sample = PLAYERS[number];
    User user;
    user.id = "player_" + std::to_string(number + 1);
    user.displayName = sample.name;
    user.displayNameSearch = ToLower(sample.name);
    user.clubName = sample.club;
    user.country = sample.country;
    user.skin = sample.skin;
    user.playerIcon = sample.icon;
    user.gliderSkin = user.hookSkin = user.trail = "default";
    user.season = user.competitive1v1Event.season = server.SeasonNumber();
    user.trophies = 2210 - 173 * number;
    user.league = "gold_1";
    user.competitive1v1Event.elo = 1480 - 61 * number;
    user.competitive1v1Event.leagueNum = 8 - number / 2;
    user.creationDate = Ago(3000);
    user.trophiesUpdateDate = user.competitive1v1Event.eloUpdateDate = Ago(5);
    return server.store.Make<User>(user.id, user);
}

// Their pictures are those of built-in levels.
void AddLevel(Server& server, const User& author, int number, const std::string& picture) {
    StoredLevel level;
    level.id = "level_" + std::to_string(number + 1);
    level.version = 1 + number % 3;
    level.name = LEVEL_NAMES[number];
    level.nameSearch = ToLower(level.name);
    level.author.id = author.id;
    level.authorTime = 19204 + 1777 * number;
    level.goldMedalTime = level.authorTime * 13 / 10;
    level.silverMedalTime = level.authorTime * 18 / 10;
    level.likes = 1204 - 131 * number;
    for (const char* timeFrame : {"yyyyMM", "yyyy"}) {
        level.likesPerTimeFrame.Set(DateTime::Now().Format(timeFrame), level.likes / 2);
    }
    level.hotScore = level.likes;
    level.creationDate = level.updateDate = Ago(60 + 90 * number);
    level.dailyFeatureDate = Ago(24 * number);
    level.dailyFeature = true;
    server.store.PutFile(PictureFile(level.id, level.version), *Content::Current().Get<Bytes>(picture));
    server.store.Make<StoredLevel>(level.id, level);
}

void AddRun(Server& server, const User& user, const StockLevel& level, int number) {
    Run run;
    run.id = level.id + "_run_" + std::to_string(number + 1);
    run.user = {user.id,   user.displayName, user.clubName, user.country, user.playerIcon,
                user.skin, user.gliderSkin,  user.hookSkin, user.trail,   ""};
    run.levelId = level.id;
    run.levelVersion = level.version;
    run.global = true;
    run.season = server.SeasonNumber();
    run.country = user.country;
    run.time = level.authorTime + 313 * (number + 1);
    run.date = Ago(4 + 50 * number);
    server.store.Make<Run>(run.id, run);
}

// On the level of each race that is on, with the first players as a team.
void AddTeamRuns(Server& server, const std::vector<User>& players, const RaceEvent& event) {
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

}

void AddOtherPlayers(Server& server, const User& known) {
    std::vector<User> players;
    for (int number = 0; number < int(std::size(PLAYERS)); ++number) {
        players.push_back(MakePlayer(server, number));
    }
    players.insert(players.begin() + 4, known);
    std::vector<std::string> pictures;
    for (const RankedLevelPack& pack : GetRankedLevels(server).packs) {
        for (const RankedLevel& level : pack.levels) {
            pictures.push_back("Assets/_Levels/ranked/Thumbnails/" + level.id + ".png");
        }
    }
    for (int number = 0; number < int(std::size(LEVEL_NAMES)); ++number) {
        AddLevel(server, players[size_t(number) % players.size()], number,
                 pictures[size_t(number) % pictures.size()]);
    }
    for (const StockLevel* level : GetCatalogues().levels.GetAll()) {
        for (int number = 0; number < int(players.size()); ++number) {
            AddRun(server, players[size_t(number)], *level, number);
        }
    }
    for (const StoredEvent& event : GetRunningAndComing(server)) {
        if (const auto* race = dynamic_cast<const RaceEvent*>(event.get()))
            AddTeamRuns(server, players, *race);
    }
}

}
