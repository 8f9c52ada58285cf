// What a player has reached: levels, trophies, badges, races and medals.
#pragma once

#include <optional>
#include <vector>

#include "src/client/ui/images/LeagueIcon.h"
#include "src/client/ui/rewards/LevelBar.h"
#include "src/features/profile/UserBadgeItem.h"

namespace Brastel {

// Only references to these two appear in this header, so a declaration is enough; code that reads
// their members has to include their definitions.
struct MedalCounters;
struct UserProfile;

// How many medals of each kind; of the built-in levels as parts of all.
class MedalCountersView final : public Component {
public:
    // Without `levelCount` the view shows plain counts. With it, it shows percentages, and a count
    // of 0 gives 0% for each medal rather than falling back to plain numbers.
    void Initialize(const MedalCounters& medals, std::optional<int> levelCount = {});

private:
    DESCRIBED_PRIVATELY(MedalCountersView)

    Ref<Label> bronzeLabel, silverLabel, goldLabel, authorLabel;
};
DESCRIBE(MedalCountersView, bronzeLabel, silverLabel, goldLabel, authorLabel)

class ProfileStatsPage final : public Component {
public:
    // `profile` is not const because, with `isOwn`, its favourite badges are marked as seen.
    // OnCreate must have run before, since the badge pool is used here.
    void UpdateUI(UserProfile& profile, bool isOwn);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ProfileStatsPage)
    void OnClickLevel();
    void OnClickScienceLevel();
    void OnClickShowBadges();
    void UpdateTrophies(const UserProfile& profile);
    void UpdateBadges(UserProfile& profile, bool isOwn);
    void UpdateRaces(const UserProfile& profile);
    void UpdateCompetitive1v1(const UserProfile& profile);

    Ref<LevelBar> levelBar, scienceLevelBar;
    Ref<Label> trophyLabel, maxTrophyLabel, platinumTrophyLabel;
    Ref<LeagueIcon> currentLeagueIcon, maxLeagueIcon;
    Ref<Object> platinumTrophyGo, badgesGo, badgeContainer;
    // The number of labels linked here decides how many places UpdateRaces fills in.
    std::vector<Ref<Label>> positionLabels;  // the first four places, and races that weren't finished
    // Matched with positionLabels by index: entry 2 is the bar for the count in label 2.
    std::vector<Ref<Rectangle>> positionBars;
    Ref<Label> winRateLabel;
    Ref<Object> competitive1v1Go;
    Ref<Label> eloLabel, maxEloLabel, winLabel, lossLabel, drawLabel, competitive1v1WinRateLabel;
    Ref<LeagueIcon> competitive1v1LeagueIcon, competitive1v1MaxLeagueIcon;
    Ref<MedalCountersView> stockMedals, seasonMedals, uploadedMedals;

    // Has no value until OnCreate hands it badgeContainer.
    std::optional<ItemPool<UserBadgeItem, UserBadge>> badgePool;
};
DESCRIBE(
    ProfileStatsPage, levelBar, scienceLevelBar, trophyLabel, maxTrophyLabel, platinumTrophyLabel,
    currentLeagueIcon, maxLeagueIcon, platinumTrophyGo, badgesGo, badgeContainer, positionLabels,
    positionBars, winRateLabel, competitive1v1Go, eloLabel, maxEloLabel, winLabel, lossLabel, drawLabel,
    competitive1v1WinRateLabel, competitive1v1LeagueIcon, competitive1v1MaxLeagueIcon, stockMedals,
    seasonMedals, uploadedMedals, OnClickLevel, OnClickScienceLevel, OnClickShowBadges)

}
