// A session that notes what the records tell it, and a small set of catalogues.
#pragma once

#include <string>
#include <vector>

#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/PlayerSession.h"

namespace Brastel {

// Gives fixed answers instead of asking a server or a clock, so what the records do with them is
// the same in each run. Tests read the two lists afterwards.
struct RecordingSession : PlayerSession {
    // Tests may change it. The small catalogues below have a pass for 12 and one for 10, but none
    // for 11.
    int season = 12;
    std::vector<std::string> alerts;  // "skins_robot", persistent ones with a "!" at their end
    std::vector<std::string> events;

    int SeasonNumber() const override { return season; }
    DateTime Now() const override { return DateTime::Of(2024, 3, 5); }
    // Returns the key within the value, so a test can see which key was asked for.
    std::string GetStringRemoteConfig(const std::string& key) const override { return "value of " + key; }
    // The number that comes with an alert is not noted, so tests can't check it through this list.
    void SetAlert(const std::string& key, int, bool persistent) override {
        alerts.push_back(key + (persistent ? "!" : ""));
    }
    void LogEvent(
        const std::string& name, const std::vector<std::pair<std::string, int>>& parameters) override {
        events.push_back(name);
        // Appends to the name just added, in the order given: "open" with count 3 becomes "open
        // count=3".
        for (const auto& [key, value] : parameters) events.back() += " " + key + "=" + std::to_string(value);
    }
};

// Replaces the catalogues for the whole process, so call it before the code that looks something
// up. They stay in place for tests that follow.
inline void UseSmallCatalogues() {
    Catalogues catalogues;
    catalogues.Read("data/materials", R"({"COMMON":[{"id":"red_dye","rarity":"COMMON","category":"DYE"}],
        "RARE":[{"id":"ruby","rarity":"RARE","category":"GEM"}],
        "EPIC":[{"id":"moon_seed","rarity":"EPIC","category":"SEED"}]})");
    catalogues.Read(
        "data/blueprints",
        R"({"COMMON":[{"id":"smoke","rarity":"COMMON","category":"BASIC"}],"RARE":[],
        "EPIC":[{"id":"rainbow","names":{"EN":"Rainbow"},"rarity":"EPIC","category":"MAGIC"}]})");
    // The last reward has a higher version than the others, so code that depends on the version
    // has something to tell apart.
    catalogues.Read("data/trophyRoad", R"({"rewards":[
        {"trophies":500,"version":1,"reward":{"id":"t1","type":"BOX"}},
        {"trophies":600,"version":1,"reward":{"id":"t2","type":"FEATURE","subType":"CLUBS"}},
        {"trophies":900,"version":2,"reward":{"id":"t3","type":"COINS","amount":50}}]})");
    // Shared by both seasons. Its last brace closes the season's object, which is opened in the
    // text put in front of it below.
    std::string steps = R"("steps":[{"tokens":5,"freeReward":{"id":"f0"},"paidReward":{"id":"p0"}},
        {"tokens":20,"freeReward":{"id":"f1"},"paidReward":{"id":"p1"}},
        {"tokens":30,"freeReward":{"id":"f2"},"paidReward":{"id":"p2"}}]})";
    catalogues.Read("data/passes", R"({"10":{"season":10,)" + steps + R"(,"12":{"season":12,)" + steps + "}");
    SetCatalogues(std::move(catalogues));
}

}
