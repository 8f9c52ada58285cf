/*
 * Brings the player into the menu and works out where to land: back on the page they came from, in
 * their lobby, or on the play tab. Two routines run beside it, one restarting the program's
 * session when a season has ended, the other fetching results of matches whose end was missed. The
 * start flow then shows waiting rewards, news and prompts one after the other. startFlowDone ties
 * these together: it is false while the flow runs, and whatever would disturb the flow waits for
 * it.
 */
#include "src/features/menu/MenuScreen.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/client/audio/Audio.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/economy/CollectionEvents.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/session/platform/AppReviewController.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/session/start/StartController.h"
#include "src/features/menu/GlobalNotificationUI.h"
#include "src/features/menu/NewGenerationUI.h"
#include "src/features/menu/NotificationUI.h"
#include "src/features/menu/PatchNotesUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/RequiredVersion.h"
#include "src/shared/game/Game.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

REGISTER_COMPONENT(MenuScreen)

namespace {

constexpr TimeSpan SEASON_PAUSE = TimeSpan::FromSeconds(15);  // until the servers have begun the next one
constexpr double SEASON_START_PAUSE = 600;  // seconds until they are asked again, should they be late

// Holds a Ref and tests it first, so a dialog that has been destroyed counts as closed and the
// routine doesn't wait for ever.
Until Closed(BaseUI& dialog) {
    return Until([dialog = Ref(&dialog)] { return !dialog || !dialog->IsOpen(); });
}

// The dialog, or null when this program has no such one.
template <class T>
T* Find() {
    // Asks whether the view exists before calling Get, so callers can test for null and skip
    // features that aren't built in.
    return Dialogs::Exists(T::VIEW) ? &Dialogs::Get<T>() : nullptr;
}

// Needs the lobby itself as well as its id in the user's room; an id whose lobby isn't loaded
// doesn't count.
bool IsInLobby() {
    const DataController& data = Session();
    return data.UserRoom && !data.UserRoom->lobbyId.empty() && data.Lobby;
}

// Whoever is here without its room has gone on to something else: the others needn't wait.
void LeaveForgottenLobby() {
    DataController& data = Session();
    // Asks for the id alone, unlike IsInLobby, so a lobby whose data aren't there is left too.
    if (data.UserRoom && !data.UserRoom->lobbyId.empty() && !Dialogs::FindOpen<LobbyUIBase>())
        data.LeaveLobby();
}

bool HasWonRankedRace(const Context& context) {
    if (context.origin != ContextOrigin::RANKED || !context.race) return false;
    const RacePlayer* player = context.race->GetPlayerWithId(context.playerId);
    // Positions count from zero, so 0 is the winner. A race that doesn't list the player counts as
    // not won.
    return player && player->position == 0;
}

// The match that the player comes from, if its end was seen there.
std::string FindEndedMatch(const Context& from) {
    // A match that was left while still running gives "", so its result can still be fetched
    // later. For team survival the states after ENDED count as ended as well.
    if (from.race && from.race->state == RaceState::ENDED) return from.race->id;
    const auto& team = from.teamSurvivalRace;
    if (team && team->state >= TeamSurvivalRaceState::ENDED) return team->id;
    if (from.roundsRace && from.roundsRace->state == RoundsRaceState::ENDED) return from.roundsRace->id;
    return "";
}

}

void MenuScreen::OnStart() {
    DataController& data = Session();
    data.OnUserRoomChanged.Add(this, [this](const auto& room) { missedRaces.Follow(room.get()); });
    data.OnDataShutdown.Add(this, [this] { missedRaces.Forget(); });
}

void MenuScreen::ShowScenery() {
    game->ShowMenuBackground(true);
    Audio::PlayMusic(Assets::GetMenuMusic());
    PresenceManager::Instance().SetPresence(PresenceState::MENU, nullptr, false);
}

void MenuScreen::Open(std::function<void()> callback) {
    Screen::Open();
    Log::Info("open menu with callback");
    // No start flow runs on this way in. Without this, the season watch, the fetch of missed
    // results and the play tab's token animation could wait for one that never comes.
    startFlowDone = true;
    ShowScenery();
    Run(StartNewSeason(false));
    Run(FetchMissedResults());
    // Before the lobby check, because the callback may open the lobby's page; the check would
    // otherwise leave a lobby the player is just returning to.
    if (callback) callback();
    LeaveForgottenLobby();
}

void MenuScreen::Open() {
    Screen::Open();
    const std::shared_ptr<Context> from = Context::Instance()->prevContext;
    const ContextOrigin origin = from ? from->origin : ContextOrigin::NONE;
    Log::Info("open menu origin=" + std::string(EnumName(origin)));
    ShowScenery();
    // A lobby is never interrupted by the change of season, neither on coming back from its match
    // nor while still a member.
    const bool isSeasonOver = origin != ContextOrigin::LOBBY && !IsInLobby() && IsSeasonOver();
    // Started in either case. If the season is over now, the routine goes on at once; otherwise it
    // stays behind and watches for the end while the menu is open.
    Run(StartNewSeason(isSeasonOver));
    // The restart loads everything anew, so no page is opened and no pop-up shown before it.
    if (isSeasonOver) return;
    if (const std::string ended = from ? FindEndedMatch(*from) : ""; !ended.empty())
        missedRaces.NoteSeen(ended);
    // Starts after NoteSeen above, so the match whose end the player has just watched is already
    // known as seen.
    Run(FetchMissedResults());
    TakePartInEvents();
    ReturnTo(from ? *from : Context());
    // After ReturnTo, which may have opened the lobby's page again; membership is given up just
    // when that page isn't open.
    LeaveForgottenLobby();
    if (from && HasWonRankedRace(*from)) AppReviewController::Instance().Show();
    LinkController::Instance().StartProcessingLinks();
}

bool MenuScreen::IsSeasonOver() const {
    // A season ending at 12:00:00 counts as over once 12:00:15 has passed on the server's clock.
    // Cached data don't count, since they may describe an old season, and nextSeasonStart holds
    // back a further try.
    const Season& season = *Session().CurrentSeason;
    return season.season > 0 && season.endDate + SEASON_PAUSE < ServerTime::Now() && !Session().FromCache &&
           GetClock().realTime >= nextSeasonStart;
}

// Trophies, ratings and the pass are others then: all is loaded anew, and the pages that explain it come.
// Whoever sits in the menu, or comes back there from somewhere else, isn't torn from anything.
Routine MenuScreen::StartNewSeason(bool isDue) {
    // With isDue the condition holds at once. Otherwise the flow must be done and the menu in
    // focus, so an open dialog delays the restart until it is closed.
    Until over([this, isDue] {
        const auto* menu = Dialogs::FindOpen<MenuUIBase>();
        return isDue || (startFlowDone && menu && menu->IsFocused() && IsSeasonOver());
    });
    co_await std::move(over);
    Log::Info("season " + std::to_string(Session().SeasonNumber()) + " has ended");
    // Set before the restart. If the servers still report the old season afterwards, IsSeasonOver
    // stays false for 600 seconds, and the program doesn't restart over and over.
    nextSeasonStart = GetClock().realTime + SEASON_START_PAUSE;
    StartController::Instance().Restart();
}

// Nothing waits for the player, and the play tab takes whatever it shows from the session anew.
bool MenuScreen::IsAtRest() const {
    const auto* menu = Dialogs::FindOpen<MenuUIBase>();
    return startFlowDone && menu && menu->IsFocused() && menu->GetOpenPanel() == MenuPanel::PLAY;
}

Routine MenuScreen::FetchMissedResults() {
    for (;;) {
        // Waits for both at once: a result that is due is left alone until the player is back at
        // rest on the play tab.
        Until due([this] { return missedRaces.AreDue() && IsAtRest(); });
        co_await std::move(due);
        // The rest check is handed over as well, because the player may have moved on while the
        // answer was under way. The menu is redrawn before the flow starts, so the play tab shows
        // the new data behind the pop-ups.
        missedRaces.Fetch(
            [this] { return IsAtRest(); },
            [this] {
                RefreshMenu();
                StartFlow();
            });
    }
}

void MenuScreen::ReturnTo(const Context& from) {
    auto& menu = Dialogs::Get<MenuUIBase>();
    // Opens the menu first, so that it lies beneath the profile when that is closed.
    const auto showProfile = [&](ProfileTab tab, ProfileRankedSubtab subtab) {
        menu.Open(MenuPanel::PLAY);
        Dialogs::Get<ProfileUIBase>().Open(from.userProfile, false, tab, subtab);
    };
    // Wherever its members were, they had come from its room. Nobody was there yet when the program starts.
    if (IsInLobby() && Dialogs::FindMade(LobbyUIBase::VIEW)) return Dialogs::Get<LobbyUIBase>().Open();
    // Cases that return leave the start flow out, so no pop-ups cover the page the player comes
    // back to. Those that break, and the default, reach StartFlow at the end.
    switch (from.origin) {
        case ContextOrigin::PRACTICE:
            if (auto* levels = Find<LevelListUIBase>()) return levels->Open();
            return menu.Open(MenuPanel::PLAY);
        case ContextOrigin::LEVEL_BROWSER:
            return Dialogs::Get<LevelBrowserUIBase>().Open();
        case ContextOrigin::PROFILE:
            return showProfile(ProfileTab::LEVELS, ProfileRankedSubtab::STATS);
        case ContextOrigin::PROFILE_RANKED:
            return showProfile(ProfileTab::RANKED, ProfileRankedSubtab::LEVELS);
        case ContextOrigin::PRACTICE_CUP_LEVEL:
            return menu.Open(MenuPanel::EVENTS);
        case ContextOrigin::SUBMISSION:
            menu.Open(MenuPanel::PLAY);
            return Dialogs::Get<LevelSubmissionListUIBase>().Open();
        case ContextOrigin::DAILY_SUBMISSION:
            menu.Open(MenuPanel::PLAY);
            return Dialogs::Get<DailyLevelSubmissionListUIBase>().Open();
        case ContextOrigin::CLUB_LEAGUE:
            // Must be set before the panel opens, so that the club page comes up on the league.
            MenuTabs::Get<ClubPanelBase>().ForceTab = ClubTab::CLUB_LEAGUE;
            return menu.Open(MenuPanel::CLUB);
        case ContextOrigin::FIRST_LAUNCH:
            menu.Open(MenuPanel::PLAY);
            // From the last lesson straight into a race with others.
            if (LocalData::Instance().tutorialSkipped || Session().FromCache || !Find<QueueUIBase>()) break;
            // Returns without the start flow, so waiting pop-ups don't come between the player and
            // the race.
            menu.JoinQueue(QueueType::MAIN, false);
            return;
        case ContextOrigin::LOBBY:
            if (auto* lobby = Find<LobbyUIBase>()) lobby->ResetLastGameId();
            menu.Open(MenuPanel::PLAY);
            break;
        case ContextOrigin::BROADCAST_LEVELS:
            return Dialogs::Get<BroadcastLevelsUIBase>().Open();
        default:
            menu.Open(MenuPanel::PLAY);
    }
    StartFlow();
}

void MenuScreen::Close(
    const std::shared_ptr<LevelData>& nextScreenLevelData, std::function<void()> callback) {
    // First of all, so that the season watch, the fetch of results and a running flow can't open
    // anything once the screen is closing.
    StopRoutines();
    if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->Close();
    Screen::Close(nextScreenLevelData, std::move(callback));
}

void MenuScreen::StartFlow() {
    // Cleared before the routine is started, so that nobody waiting for the flow sees the old
    // value and goes ahead.
    startFlowDone = false;
    Run(ShowWhatWaits());
}

// Everything that waits for the player, one after the other. Each dialog takes what it has shown from its
// list.
Routine MenuScreen::ShowWhatWaits() {
    Log::Info("start flow");
    // A processed link has already decided where the player goes, so the flow ends here; it must
    // still report itself done for those who wait.
    if (LinkController::Instance().ProcessLinks()) {
        startFlowDone = true;
        co_return;
    }
    DataController& data = Session();
    bool shownPopup = false;
    if (auto* notice = Find<TrophyResetUIBase>()) {
        // Searches the list anew each time, since the dialog changes it. For the same reason the
        // dialog is given a copy of the reward and not the pointer into the list.
        while (const Reward* reset = FindBy(
                   data.UserInventory->pendingRewards, &Reward::claimableRewardType,
                   ClaimableRewardType::PLATINUM_TROPHIES)) {
            shownPopup = true;
            notice->Open(Reward(*reset));
            // The notice may be followed by a reward dialog, so both must be closed before the
            // search goes on.
            Until closed([notice] { return !notice->IsOpen() && !Dialogs::FindOpen<RewardUIBase>(); });
            co_await std::move(closed);
        }
    }
    if (!data.UserInventory->pendingRewards.empty() && Find<RewardUIBase>()) {
        shownPopup = true;
        Routine rewards = ShowRewards();
        co_await std::move(rewards);
    }
    const auto suits = [](const auto& news) { return MeetsRequiredVersion(news.requiredAppVersion); };
    for (;;) {
        // Starts from the beginning in each round, because an iterator into the list wouldn't
        // survive the change made by the dialog. News that need another version of the program are
        // passed over and stay in the list.
        const auto news = std::ranges::find_if(data.UserInventory->notifications, suits);
        if (news == data.UserInventory->notifications.end()) break;
        shownPopup = true;
        auto& dialog = Dialogs::Get<NotificationUI>();
        dialog.Open(UserNotification(*news));
        Until closed = Closed(dialog);
        co_await std::move(closed);
    }
    for (;;) {
        // Passes over news that are inactive, meant for another version or already seen. The seen
        // ids end this loop, so showing one has to add its id to them.
        const auto news = std::ranges::find_if(data.GlobalNotifications, [&](const GlobalNotification& each) {
            return each.IsActive(ServerTime::Now()) && suits(each) &&
                   !Contains(data.UserInventory->seenGlobalNotifications, each.id);
        });
        if (news == data.GlobalNotifications.end()) break;
        shownPopup = true;
        auto& dialog = Dialogs::Get<GlobalNotificationUI>();
        dialog.Open(*news);
        Until closed = Closed(dialog);
        co_await std::move(closed);
    }
    if (auto* dialog = Find<ClaimPassRewardsUIBase>()) {
        // Asks again after each closing, so the dialog can come several times in a row, for as
        // long as it finds something to show.
        while (dialog->ShouldShow()) {
            shownPopup = true;
            dialog->Open();
            Until closed = Closed(*dialog);
            co_await std::move(closed);
        }
    }
    // The flag is passed by reference. That holds because this routine waits for the prompts to
    // finish, so its local variable outlives them.
    Routine prompts = ShowPrompts(shownPopup);
    co_await std::move(prompts);
    co_await RealSeconds(0.3);
    // Releases all who wait for the flow, such as the play tab's token animation, after the last
    // pop-up is gone.
    startFlowDone = true;
}

// News of the game first; of what wants something of the player, at most one, and only when nothing else was
// shown.
Routine MenuScreen::ShowPrompts(bool& shownPopup) {
    // The order of both lists is the order of showing. Entries are null for dialogs this program
    // doesn't have, which the loops skip.
    PromptUI* const news[] = {
        Find<NewSeasonUIBase>(), Find<NewGenerationUI>(), Find<PatchNotesUI>(), Find<AdsUpdateUIBase>()};
    PromptUI* const requests[] = {
        Find<PreregistrationUIBase>(), Find<JoinDiscordUIBase>(), Find<FreeStuffUIBase>(),
        Find<EnableNotificationsUIBase>()};
    for (PromptUI* prompt : news) {
        if (!prompt || !prompt->ShouldShow()) continue;
        shownPopup = true;
        prompt->Open();
        Until closed = Closed(*prompt);
        co_await std::move(closed);
    }
    // Counts rewards and news from the flow as well as the prompts above: after any of them the
    // player isn't asked for something too.
    if (shownPopup) co_return;
    for (PromptUI* prompt : requests) {
        if (!prompt || !prompt->ShouldShow()) continue;
        shownPopup = true;
        prompt->Open();
        Until closed = Closed(*prompt);
        co_await std::move(closed);
        // Ends after the first request that was shown. If two are due, the second has to wait for
        // another flow.
        co_return;
    }
}

void MenuScreen::ShowPendingRewards() { Run(ShowRewards()); }

Routine MenuScreen::ShowRewards() {
    // Ends when the list is empty, so it relies on the dialog taking out the reward it has shown;
    // the same one would otherwise open again.
    while (!Session().UserInventory->pendingRewards.empty()) {
        auto& reveal = Dialogs::Get<RewardUIBase>();
        // Given a copy, because the front entry leaves the list while the dialog may still show
        // it.
        reveal.Open(Reward(Session().UserInventory->pendingRewards.front()));
        Until closed = Closed(reveal);
        co_await std::move(closed);
    }
}

}
