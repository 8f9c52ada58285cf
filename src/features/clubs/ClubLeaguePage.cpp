/*
 * Draws the club's league page from the session's club data and sends the admins' wish to join or
 * leave. UpdateUI tells three phases of a season apart, before, during and after, and gives each
 * part of the page what it needs: a standing or null for the group and the promotion, two flags
 * for the buttons. Joining, leaving and the countdowns all lead to ReloadClub, which has the club
 * panel load the club anew, so nothing is changed here by hand.
 */
#include "src/features/clubs/ClubLeaguePage.h"

#include <algorithm>

#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/client/ui/widgets/Countdown.h"
#include "src/features/clubs/ClubLeaguePromotionInfoUI.h"
#include "src/features/clubs/ClubPanel.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ClubLeaguePage)

namespace {

// An unknown number gives an empty name, by which UpdatePromotion knows to hide its label.
std::string GetLeagueName(int leagueNum) {
    const GenericLeague* league = FindBy(Constants::CLUB_LEAGUES, &GenericLeague::num, leagueNum);
    return league ? league->GetName() : "";
}

// Those with the fewest points lead: they were faster than others on more levels. Of equals the older one
// does.
std::vector<ClubLeagueClubItemData> GetGroup(const ClubData& clubData) {
    const int season = clubData.clubLeagueSeason.season;
    std::vector<Club> clubs = clubData.GetLeagueClubs();
    // The tuple is compared from left to right. Of two clubs with 12 points, one with a total time
    // of 300 goes before one with 310; the creation date decides only if the times are equal too.
    std::ranges::stable_sort(clubs, {}, [&](const Club& club) {
        const ClubLeagueData& standing = club.GetClubLeagueData(season);
        return std::tuple(standing.points, standing.totalTime, club.creationDate);
    });
    std::vector<ClubLeagueClubItemData> rows;
    // The size is read before the row is added, so the positions run 0, 1, 2, and clubs with equal
    // points still get different ones.
    for (const Club& club : clubs) rows.push_back({int(rows.size()), club});
    return rows;
}

// An answer can come after the player has left the club tab; then there is no panel to reload and
// nothing happens.
void ReloadClub() {
    if (auto* panel = MenuTabs::FindOpen<ClubPanel>()) panel->LoadUserClub();
}

void JoinClubLeague() {
    // The function hands itself over as the way to try again, so a second try takes the same path
    // as the first.
    ClubService::JoinClubLeague(WhenAnswered(JoinClubLeague, [] {
        ReloadClub();
        Analytics::LogEvent(Analytics::EVENT_JOIN_CLUB_LEAGUE);
    }));
}
void LeaveClubLeague() {
    ClubService::LeaveClubLeague(WhenAnswered(LeaveClubLeague, [] {
        ReloadClub();
        Analytics::LogEvent(Analytics::EVENT_LEAVE_CLUB_LEAGUE);
    }));
}

}

void ClubLeaguePage::OnCreate() {
    clubPool.emplace(*clubContainer);
    levelPool.emplace(*levelContainer);
}

void ClubLeaguePage::UpdateUI() {
    using enum ClubLeagueSeasonState;
    const ClubData& clubData = *Session().ClubData;
    const ClubLeagueSeason& season = clubData.clubLeagueSeason;
    const Club& club = clubData.club;
    const ClubLeagueData& standing = club.GetClubLeagueData(season.season);
    seasonLabel->SetText(Localization::Get("season_x", season.season));
    // Before the start there is neither a group nor a result, so both parts get null; only the
    // buttons depend on whether the club has joined.
    if (season.state == NOT_STARTED) {
        Countdown::Show(*seasonInfoLabel, season.startDate, "season_starts_in_x", ReloadClub);
        UpdateGroup(nullptr);
        UpdatePromotion(nullptr);
        UpdateButtons(standing.participating, false);
    } else if (season.state == STARTING || season.state == RUNNING) {
        Countdown::Show(*seasonInfoLabel, season.endDate, "season_ends_in_x", ReloadClub);
        // A club that sits the season out gets null and sees the info in place of the group.
        UpdateGroup(standing.participating ? &standing : nullptr);
        UpdatePromotion(nullptr);
        UpdateButtons(standing.participating, true);
    } else {
        const ClubLeagueSeason* next = Session().CurrentClubLeagueSeason.get();
        // The next season is known once the session's current one has a higher number. After
        // season 7, a current season 8 gives the date of its start; while it is still 7, or
        // missing, the end date stays and the text says that results follow.
        const bool isKnown = next && next->season > season.season;
        Countdown::Show(
            *seasonInfoLabel, isKnown ? next->startDate : season.endDate,
            isKnown ? "season_ended_next_season_starts_in_x" : "season_ended_results_follow", ReloadClub);
        // Two standings matter now: this record of the ended season, for the group and the
        // promotion, and club.league, which holds from here on and decides the buttons. A season
        // that the club sat out counts as none.
        const ClubLeagueData* past = club.leagueSeasons.Find(season.season);
        if (past && !past->participating) past = nullptr;
        UpdateGroup(past);
        UpdatePromotion(past);
        UpdateButtons(club.league.participating, false);
    }
}

void ClubLeaguePage::UpdateGroup(const ClubLeagueData* standing) {
    // The info and the group exclude each other, so the page shows one of them in each phase.
    infoGo->SetActive(!standing);
    groupGo->SetActive(standing);
    levelsGo->SetActive(standing);
    if (!standing) return;
    const ClubData& clubData = *Session().ClubData;
    groupLeagueIcon->InitializeClubLeague(standing->leagueNum);
    groupLeagueLabel->SetText(GetLeagueName(standing->leagueNum));
    // Groups count from 0, so group 0 is shown as 1.
    groupLabel->SetText(Localization::Get("group_x", standing->group + 1));
    const std::vector<ClubLeagueClubItemData> clubs = GetGroup(clubData);
    clubPool->Set(clubs);
    const int season = clubData.clubLeagueSeason.season;
    // Shown as soon as one row carries the mark, and hidden if none does.
    fillPromotionGo->SetActive(std::ranges::any_of(clubs, [&](const ClubLeagueClubItemData& row) {
        return row.club.GetClubLeagueData(season).fillPromotion;
    }));
    levelPool->Set(clubData.clubLeagueSeason.levels);
}

// Leagues with higher numbers are better.
void ClubLeaguePage::UpdatePromotion(const ClubLeagueData* past) {
    promotionGo->SetActive(past);
    if (!past) return;
    const ClubLeagueData& current = Session().ClubData->club.league;
    // Leaving is tested first, since a club that has left isn't compared by league. From league 3
    // to 4 is a promotion, from 4 to 3 a demotion, and equal numbers mean that it stays.
    const char* news = !current.participating                ? "your_club_has_left_club_league"
                       : past->leagueNum < current.leagueNum ? "your_club_has_been_promoted"
                       : current.leagueNum < past->leagueNum ? "your_club_has_been_demoted"
                                                             : "your_club_stays_in_same_league";
    promotionLabel->SetText(Localization::Get(news));
    const int leagueNum = current.participating ? current.leagueNum : 0;
    promotionLeagueIcon->InitializeClubLeague(leagueNum);
    // Hidden as a whole when no league has this number, as an empty label would still be active.
    promotionLeagueLabel->object->SetActive(!GetLeagueName(leagueNum).empty());
    promotionLeagueLabel->SetText(GetLeagueName(leagueNum));
}

// While a season runs nobody leaves.
void ClubLeaguePage::UpdateButtons(bool isParticipating, bool isRunning) {
    // Joining stays possible during a season, leaving doesn't. Members who aren't admins read the
    // status instead of a button, except when the club takes part in a running season: there the
    // group itself shows it.
    const bool isAdmin = Session().User->club.HasPermissions(ClubRole::ADMIN);
    joinButton->SetActive(isAdmin && !isParticipating);
    leaveButton->SetActive(isAdmin && isParticipating && !isRunning);
    statusLabel->object->SetActive(!isAdmin && !(isRunning && isParticipating));
    statusLabel->SetText(
        Localization::Get(isParticipating ? "your_club_is_participating" : "your_club_is_not_participating"));
}

void ClubLeaguePage::OnClickClubPromotionInfo() {
    if (const auto& clubData = Session().ClubData) {
        Dialogs::Get<ClubLeaguePromotionInfoUI>().Open(clubData->clubLeagueSeason.promotionTable);
    }
}

void ClubLeaguePage::OnClickJoinClubLeague() {
    const auto& clubData = Session().ClubData;
    if (!clubData) return;
    // A club with exactly the maximum still passes; only one above it gets the toast.
    if (clubData->club.memberCount <= Constants::MAX_CLUB_MEMBERS) return JoinClubLeague();
    ShowToast("club_above_max_member_count", Constants::MAX_CLUB_MEMBERS);
}

void ClubLeaguePage::OnClickLeaveClubLeague() {
    const auto ask = [](const char* question, std::function<void()> action) {
        Ask(question, std::move(action));
    };
    // The second question is asked only from the first one's action, so leaving takes two
    // confirmations. The lambda captures ask by value because it may run after this method has
    // returned.
    ask("leave_club_league_confirm", [ask] { ask("leave_club_league_confirm_2", LeaveClubLeague); });
}

}
