// The rankings that a level has for runs of teams, by `tag`: one for events, and one for each size of a team.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Brastel {

inline constexpr std::string_view EVENT_TAG = "event", TEAM_TAG = "team_";

inline std::string TeamTag(size_t players) { return std::string(TEAM_TAG) + std::to_string(players); }

inline std::vector<std::string> AllRunTags() {
    constexpr size_t LARGEST_TEAM = 8;
    std::vector<std::string> tags{std::string(EVENT_TAG)};
    for (size_t players = 1; players <= LARGEST_TEAM; ++players) tags.push_back(TeamTag(players));
    return tags;
}

}
