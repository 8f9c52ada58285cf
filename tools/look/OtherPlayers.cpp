#include "tools/look/OtherPlayers.h"

#include "engine/content/Content.h"
#include "engine/data/Text.h"
#include "src/server/Events.h"
#include "src/server/LevelCollections.h"
#include "src/server/Levels.h"
#include "src/server/RankedLevels.h"
#include "src/server/Server.h"
#include "src/shared/level/files/LevelDataSerializer.h"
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
                              {"Theodora Strong", "", "robot", "penguin", Country::GB},
                              {"Lumi", "Night Owls", "snowman", "snowflake", Country::FI},
                              {"Kai", "", "ninja", "star", Country::ES},
                              {"Ines", "Sparks", "bee", "flame", Country::PT}};
constexpr const char* LEVEL_NAMES[] = {"Over the Ridge", "Pumpkin Run", "Snow Slide",
                                       "Frog Lagoon",    "Moon Hop",    "Round the Old Harbour Way",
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

// They look and play like one of the ranked levels.
void AddLevel(Server& server, const User& author, int number, const RankedLevel& model) {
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
    const auto put = [&](const std::string& file, const std::string& address) {
        server.store.PutFile(file, *Content::Current().Get<Bytes>(address));
    };
    put(LevelFile(level.id, level.version),
        LevelDataSerializer::GetStockFilePath(model.id, model.version, "ranked"));
    put(PictureFile(level.id, level.version), "Assets/_Levels/ranked/Thumbnails/" + model.id + ".png");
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

// One that is on, and one that has its winners.
void AddCups(Server& server, const std::vector<User>& players) {
    const StoredLevel& level = server.store.Get<StoredLevel>("level_4");
    for (const bool isOver : {true, false}) {
        auto cup = std::make_shared<CupEvent>();
        cup->id = isOver ? "cup_12" : "cup_13";
        cup->type = EventType::CUP;
        cup->ordinal = isOver ? 12 : 13;
        cup->startDate = Ago(isOver ? 72 : 0.02);
        cup->endDate = cup->startDate + TimeSpan::FromHours(1);
        cup->levelId = level.id;
        cup->levelVersion = level.version;
        cup->levelName = level.name;
        cup->levelThumbnail = ToSentLevel(server, level).thumbnail;
        cup->levelAuthorId = players[3].id;
        cup->levelAuthorDisplayName = players[3].displayName;
        cup->qualificationDuration = 300;
        cup->roundDuration = 90;
        cup->divisionSize = 20;
        cup->webSocketUrl = "wss://cup";
        for (int place = 0; isOver && place < 3; ++place) {
            const User& user = players[size_t(place)];
            CupPlayer winner;
            winner.id = user.id;
            winner.displayName = user.displayName;
            winner.clubName = user.clubName;
            winner.playerIcon = user.playerIcon;
            winner.skin = user.skin;
            winner.position = place;
            cup->winners[0].push_back(winner);
        }
        server.store.Make<StoredEvent>(cup->id, cup);
    }
}

}

void AddOtherPlayers(Server& server, const User& known) {
    std::vector<User> players;
    for (int number = 0; number < int(std::size(PLAYERS)); ++number) {
        players.push_back(MakePlayer(server, number));
    }
    players.insert(players.begin() + 4, known);
    std::vector<RankedLevel> models;
    for (const RankedLevelPack& pack : GetRankedLevels(server).packs) {
        models.insert(models.end(), pack.levels.begin(), pack.levels.end());
    }
    for (int number = 0; number < int(std::size(LEVEL_NAMES)); ++number) {
        AddLevel(server, players[size_t(number) % players.size()], number,
                 models[size_t(number) % models.size()]);
    }
    for (const StockLevel* level : GetCatalogues().levels.GetAll()) {
        for (int number = 0; number < int(players.size()); ++number) {
            AddRun(server, players[size_t(number)], *level, number);
        }
    }
    AddCups(server, players);
    for (const StoredEvent& event : GetRunningAndComing(server)) {
        if (const auto* race = dynamic_cast<const RaceEvent*>(event.get()))
            AddTeamRuns(server, players, *race);
    }
}

}
