// A player's ranked results: places and points with a graph of the last ones, or the best levels.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/UserRankedLevelItem.h"
#include "src/client/ui/GraphView.h"
#include "src/client/ui/lists/LongList.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

// Show is the way in: it needs a profile, and the update methods below read the stored one without
// checking it for null.
class ProfileRankedPage final : public DeferredCalls {
public:
    // MOST_LEVELS cuts the sorted list of results, MOST_POINTS the timeline in the graph.
    static constexpr size_t MOST_LEVELS = 100, MOST_POINTS = 7;

    void Show(std::shared_ptr<UserProfile> profile);

    void OnCreate() override;

    // Show reads this and does not reset it, so the subtab stays for the next profile. Whoever
    // sets it from outside must call Show afterwards to see the change.
    ProfileRankedSubtab CurrentSubtab{};

private:
    DESCRIBED_PRIVATELY(ProfileRankedPage)
    void OnChooseSubtab(int index);
    void UpdateStatsUI();
    void UpdateGraph();
    void UpdateLevelsUI();

    Ref<ToggleGroup> subtabs;
    // The levelList object is both what Show hides and the container that the list is built on in
    // OnCreate.
    Ref<Object> statsGo, levelList;
    Ref<Label> positionLabel, bestPositionLabel, speedPointsLabel, maxSpeedPointsLabel, championMedalLabel,
        levelsPlayedLabel;
    Ref<Object> championMedalsCompleteGo, levelsPlayedCompleteGo;
    Ref<GraphView> graphView;

    std::shared_ptr<UserProfile> profile;
    std::optional<LongList<UserRankedLevelItem, UserRankedLevelItemData>> levels;
};
DESCRIBE(
    ProfileRankedPage, subtabs, statsGo, levelList, positionLabel, bestPositionLabel, speedPointsLabel,
    maxSpeedPointsLabel, championMedalLabel, levelsPlayedLabel, championMedalsCompleteGo,
    levelsPlayedCompleteGo, graphView, OnChooseSubtab)

}
