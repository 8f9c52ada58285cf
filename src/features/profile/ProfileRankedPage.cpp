/*
 * Shows a player's ranked results on two subtabs, of which one is visible at a time. Show stores
 * the profile, switches the parts and fills only the visible one; choosing a subtab stores the
 * choice and calls Show again with the same profile. The figures are filled at once, but the graph
 * follows a frame later. Missing stats or results appear as dashes or an empty list.
 */
#include "src/features/profile/ProfileRankedPage.h"

#include <algorithm>

#include "src/client/session/DataController.h"
#include "src/client/session/levels/RankedLevelItem.h"
#include "src/shared/core/Colors.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel {

REGISTER_COMPONENT(ProfileRankedPage)

namespace {

// Positions count from 0, and a negative one means none: 0 gives "#1", -1 gives "--".
std::string ShowPosition(int position) { return position < 0 ? "--" : "#" + std::to_string(position + 1); }

// How many of all ranked levels; a tick once it is all of them.
void ShowPart(Label& label, Object& completeGo, std::optional<int> count, const char* sprite) {
    const int levelCount = Session().GetRankedLevelCount();
    // Without the check for zero, a player with no results would count as complete while there are
    // no ranked levels, as 0 >= 0.
    const bool isComplete = count && levelCount > 0 && *count >= levelCount;
    label.SetText(count ? std::to_string(*count) + sprite : "--");
    label.SetColor(isComplete ? GetColors().statCompleteColor : Color::White());
    completeGo.SetActive(isComplete);
}

}

void ProfileRankedPage::OnCreate() { levels.emplace(*levelList); }

void ProfileRankedPage::Show(std::shared_ptr<UserProfile> shown) {
    profile = std::move(shown);
    const bool isStats = CurrentSubtab == ProfileRankedSubtab::STATS;
    // Without a notification, as OnChooseSubtab calls Show and would be set off by it again.
    subtabs->ChooseWithoutNotify(int(CurrentSubtab));
    statsGo->SetActive(isStats);
    levelList->SetActive(!isStats);
    isStats ? UpdateStatsUI() : UpdateLevelsUI();
}

void ProfileRankedPage::OnChooseSubtab(int index) {
    CurrentSubtab = ProfileRankedSubtab(index);
    Show(profile);
}

void ProfileRankedPage::UpdateStatsUI() {
    const auto& stats = profile->rankedStats;
    const auto& ranked = profile->userRanked;
    const RankedLevels* catalogue = Session().RankedLevels.get();
    const std::string points = " <sprite name=\"speed_point\">";
    positionLabel->SetText(ShowPosition(profile->rankedPosition));
    // Missing stats are passed on as -1, which ShowPosition turns into dashes.
    bestPositionLabel->SetText(ShowPosition(stats ? stats->bestPosition : -1));
    speedPointsLabel->SetText(ranked ? GetSpeedPointsText(ranked->speedPoints) + points : "--");
    maxSpeedPointsLabel->SetText(stats ? GetSpeedPointsText(stats->maxSpeedPoints) + points : "--");
    ShowPart(
        *championMedalLabel, *championMedalsCompleteGo,
        ranked ? std::optional(ranked->GetChampionMedalCount(catalogue)) : std::nullopt,
        " <sprite name=\"medal_champion\">");
    ShowPart(
        *levelsPlayedLabel, *levelsPlayedCompleteGo,
        ranked ? std::optional(ranked->GetLevelsPlayed(catalogue)) : std::nullopt, "");
    // The graph needs its size, which the next layout gives it.
    graphView->InitializeNoData();
    // UpdateGraph reads the profile when it runs, so if Show gets another one before the next
    // frame, that one is drawn.
    CallNextFrame([this] { UpdateGraph(); });
}

void ProfileRankedPage::UpdateGraph() {
    // Leaves the graph in the state without data that UpdateStatsUI gave it.
    if (!profile->rankedStats) return;
    std::vector<UserRankedStatsTimelinePoint> timeline;
    std::ranges::copy_if(profile->rankedStats->timeline, std::back_inserter(timeline), [](const auto& point) {
        // Entries without a position have no place on the graph. They go before the cut below, so
        // they don't use up any of its points.
        return point.position >= 0;
    });
    // Keeps the end of the timeline: of 10 entries the first 3 are erased and 7 remain.
    if (timeline.size() > MOST_POINTS) timeline.erase(timeline.begin(), timeline.end() - MOST_POINTS);
    std::vector<GraphPoint> points;
    for (const UserRankedStatsTimelinePoint& point : timeline) {
        // The x value is the number of points so far, so they stand at 0, 1, 2 and so on, evenly
        // spaced whatever their dates. The y value is the position counted from 1, as in the text.
        points.push_back(
            {{float(points.size()), float(point.position + 1)},
             "<size=75%><color=#B194FF>" + StringUtils::GetDateString(point.date) +
                 "</color></size>\n<sprite name=\"ranking\"> " + std::to_string(point.position + 1) +
                 "\n<sprite name=\"speed_point\"> " + GetSpeedPointsText(point.speedPoints)});
    }
    graphView->Initialize(points);
}

// The best ones, as far as they are still ranked.
void ProfileRankedPage::UpdateLevelsUI() {
    std::vector<UserRankedLevelItemData> items;
    if (profile->userRanked) {
        for (const auto& [levelId, versions] : profile->userRanked->levels) {
            for (const auto& [version, result] : versions) {
                if (!Session().TryGetRankedLevel(levelId, version)) continue;
                // The position is a placeholder until the list is sorted and cut.
                items.push_back({0, levelId, version, result});
            }
        }
    }
    // Most points first. Being stable, the sort leaves results with equal points in the order of
    // the stored levels, so they don't swap places between two openings.
    std::ranges::stable_sort(items, std::greater(), [](const UserRankedLevelItemData& item) {
        return item.userRankedLevel.speedPoints;
    });
    if (items.size() > MOST_LEVELS) items.resize(MOST_LEVELS);
    // Counted from 0, in the final order, so this must come after the sort and the cut.
    for (size_t n = 0; n < items.size(); ++n) items[n].position = int(n);
    levels->Set(std::move(items));
}

}
