// The context menu of a level, in whichever list it is pressed for long: what can be done with it there, and
// the list's own options. An action for levels is a row in LevelMenu.cpp, which says in which lists it
// stands.
//
//     LevelMenu::Show(level, *object);
//     LevelMenu::Show({level, ListedLevel::REPORTS}, *object, {{.key = "reset_count", .callback = ...}});
#pragma once

#include <functional>
#include <string>

#include "src/client/session/social/TooltipBuilder.h"

namespace Brastel {

struct ClubLeagueLevel;
struct DailyLevelSubmission;
struct Level;
struct LevelSubmission;
struct RankedLevel;
struct StockLevel;

// Any record of a level, as its menu needs it.
struct ListedLevel {
    enum List : unsigned {
        OFFICIAL = 1,  // came with the game
        SEASON = 2,    // came with it, too, but players made them
        RANKED = 4,
        PLAYERS = 8,
        CLUB_LEAGUE = 16,
        REPORTS = 32,
        SUBMISSIONS = 64,  // to contests and to the daily feature
    };

    ListedLevel(const StockLevel& level);
    ListedLevel(const RankedLevel& level);
    ListedLevel(const Level& level, List list = PLAYERS);
    ListedLevel(const ClubLeagueLevel& level);
    ListedLevel(const LevelSubmission& submission);
    ListedLevel(const DailyLevelSubmission& submission);

    List list;
    std::string id;
    int version;
    std::string name, authorId, authorName;
    std::function<void()> openInEditor;

private:
    template <class Record>
    ListedLevel(
        List list, const Record& record, const std::string& name, const std::string& authorId,
        const std::string& authorName);
};

namespace LevelMenu {

void Show(const ListedLevel& level, const Object& element, TooltipBuilder::Options options = {});

}
}
