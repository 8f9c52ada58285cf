/*
 * Fills the statistics page of a profile from the UserProfile that the caller passes in. UpdateUI
 * goes through the sections one after another; badges and 1v1 results are switched off when the
 * player has none. The page keeps no reference to the profile, so a changed profile needs another
 * UpdateUI. In the player's own profile, filling the page also marks the favourite badges as seen.
 */
#include "src/features/profile/ProfileStatsPage.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/widgets/Rectangle.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/features/profile/BadgeUI.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserProfile.h"

namespace Brastel {

REGISTER_COMPONENT(MedalCountersView)
REGISTER_COMPONENT(ProfileStatsPage)

namespace {

// Old records may have fewer counters.
int CountAt(const std::vector<int>& positions, size_t place) {
    // A place past the end counts as 0: with three counters, place 3 gives 0 instead of a read
    // beyond the vector.
    return place < positions.size() ? positions[place] : 0;
}

void ShowPercent(Label& label, float fraction) {
    // The fraction runs from 0 to 1, so 0.5 becomes 50.0%, written with the decimal mark of the
    // current culture.
    label.SetText(FormatNumber(fraction * 100, "0.0", Culture::Current().decimalMark) + "%");
}

}

void MedalCountersView::Initialize(const MedalCounters& medals, std::optional<int> levelCount) {
    const auto show = [&](Label& label, int count) {
        if (!levelCount) return label.SetText(std::to_string(count));
        // A count below 1 would make the division meaningless, so it gives 0. The clamp keeps the
        // part within 0 and 1: 45 medals of 60 levels give 0.75, and 70 of 60 give 1.
        const float part = *levelCount < 1 ? 0 : std::clamp(float(count) / float(*levelCount), 0.0f, 1.0f);
        // lrint rounds to the nearest whole number, so 2 of 3 levels are shown as 67%.
        label.SetText(std::to_string(std::lrint(part * 100)) + "%");
    };
    show(*bronzeLabel, medals.bronze);
    show(*silverLabel, medals.silver);
    show(*goldLabel, medals.gold);
    show(*authorLabel, medals.author);
}

void ProfileStatsPage::OnCreate() { badgePool.emplace(*badgeContainer); }

void ProfileStatsPage::UpdateUI(UserProfile& profile, bool isOwn) {
    levelBar->SetValue(profile.level, profile.xp);
    scienceLevelBar->SetValue(profile.scienceLevel, profile.scienceXp);
    UpdateTrophies(profile);
    UpdateBadges(profile, isOwn);
    UpdateRaces(profile);
    UpdateCompetitive1v1(profile);
    // These medals alone get a level count and so appear as percentages; the other two views show
    // plain numbers.
    stockMedals->Initialize(profile.medals.stock, GetCatalogues().levels.GetOfficialLevelCount());
    seasonMedals->Initialize(profile.medals.season);
    uploadedMedals->Initialize(profile.medals.uploaded);
}

void ProfileStatsPage::UpdateTrophies(const UserProfile& profile) {
    trophyLabel->SetText(std::to_string(profile.trophies) + "<sprite name=\"trophy\">");
    currentLeagueIcon->InitializeLeague(profile.league);
    maxTrophyLabel->SetText(std::to_string(profile.maxTrophies) + "<sprite name=\"trophy\">");
    maxLeagueIcon->InitializeLeague(profile.maxLeague);
    platinumTrophyGo->SetActive(profile.platinumTrophies >= 1);
    platinumTrophyLabel->SetText(
        std::to_string(profile.platinumTrophies) + "<sprite name=\"platinum_trophy\">");
}

void ProfileStatsPage::UpdateBadges(UserProfile& profile, bool isOwn) {
    // This asks for badges of either sort, so a player with badges but no favourites still sees
    // the section, with an empty list.
    badgesGo->SetActive(!profile.badges.empty());
    std::vector<UserBadge> favorites;
    std::ranges::copy_if(profile.badges, std::back_inserter(favorites), &UserBadge::favorite);
    badgePool->Set(favorites);
    // Changes the `seen` flags inside the profile, which is why it is not passed as const.
    if (isOwn) UserBadges::MarkAsSeen(profile, true);
}

void ProfileStatsPage::UpdateRaces(const UserProfile& profile) {
    // The labels set the number of rounds, so positionBars must have at least as many entries.
    for (size_t n = 0; n < positionLabels.size(); ++n) {
        const int count = CountAt(profile.stats.positions, n);
        positionLabels[n]->SetText(std::to_string(count));
        positionBars[n]->object->SetActive(count > 0);
        // The count itself is the flex value, 6 and 2 for instance, so no total has to be worked
        // out first.
        positionBars[n]->SetFlex({float(count), -1});
    }
    ShowPercent(*winRateLabel, profile.stats.GetWinRate());
}

void ProfileStatsPage::UpdateCompetitive1v1(const UserProfile& profile) {
    const bool hasPlayed = profile.competitive1v1LastParticipationDate > UNIX_EPOCH;
    competitive1v1Go->SetActive(hasPlayed);
    // The labels below keep their old texts here, which does not show because their section is
    // switched off.
    if (!hasPlayed) return;
    eloLabel->SetText(std::to_string(profile.competitive1v1Elo) + "<sprite name=\"elo\">");
    competitive1v1LeagueIcon->InitializeCompetitiveLeague(profile.competitive1v1LeagueNum);
    maxEloLabel->SetText(std::to_string(profile.competitive1v1MaxElo) + "<sprite name=\"elo\">");
    competitive1v1MaxLeagueIcon->InitializeCompetitiveLeague(profile.competitive1v1MaxLeagueNum);
    const UserCompetitive1v1EventStats& stats = profile.competitive1v1Stats;
    // In these stats the index is an outcome and not a place in a race: 0 is a win, 1 a loss and 2
    // a draw.
    winLabel->SetText(std::to_string(CountAt(stats.positions, 0)));
    lossLabel->SetText(std::to_string(CountAt(stats.positions, 1)));
    drawLabel->SetText(std::to_string(CountAt(stats.positions, 2)));
    ShowPercent(*competitive1v1WinRateLabel, stats.GetWinRate());
}

void ProfileStatsPage::OnClickLevel() {
    TooltipController::Instance().Open(
        *levelBar->object, TooltipSide::TOP, false, {{.key = "level", .type = TooltipOptionType::TEXT}});
}
void ProfileStatsPage::OnClickScienceLevel() {
    TooltipController::Instance().Open(
        *scienceLevelBar->object, TooltipSide::TOP, false,
        {{.key = "science_level", .type = TooltipOptionType::TEXT}});
}
void ProfileStatsPage::OnClickShowBadges() { Dialogs::Get<BadgeUI>().Open(); }

}
