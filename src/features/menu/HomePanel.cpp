/*
 * Fills the play tab from the session and sends the player's clicks on to dialogs, ads and server
 * calls. Opening takes over the result of the last ranked race, then UpdateUI redraws all parts
 * and starts the routines that follow the clock, count down the ad offer, fly in won tokens or
 * wait for the servers to return. UpdateUI stops the earlier routines first, so it can be called
 * as often as needed. Answers from the servers are written into the session's inventory, and
 * another UpdateUI then makes them visible.
 */
#include "src/features/menu/HomePanel.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Content.h"
#include "src/client/backend/LiveDatabase.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/Context.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/session/social/ShellButtons.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/session/start/StartController.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/features/menu/PatchNotesUI.h"
#include "src/features/menu/SettingsUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/Deployment.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/economy/RewardedAdContext.h"
#include "src/shared/records/levels/RunTags.h"
#include "src/shared/records/match/QueueType.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/players/Leaderboard.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/Group.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(HomePanel)

namespace {

// Indexed with the session's secretSkinCurrentIndex, so ShowNotice checks that index against the
// size of this array before it reads a key.
constexpr std::array SECRET_SKIN_KEYS{
    "portal_open_blue", "portal_open_green", "portal_open_yellow", "portal_open_red"};
constexpr double DAYS_UNTIL_LINK_WARNING = 3;
constexpr double SHORTEST_PAUSE = 15, LONGEST_PAUSE = 600;  // seconds between two starts by itself

// Needs a loaded session, because the pointer is followed without a check. It returns a reference,
// so the answers to refills and claims can write straight into the session.
UserInventory& Inventory() { return *Session().UserInventory; }
UserPass& OwnPass() { return Inventory().GetUserPass(Session().SeasonNumber()); }

// That of this season, or one of earlier seasons that can still be finished.
bool HasPass() { return !Inventory().GetPurchasablePasses(Session().SeasonNumber()).empty(); }

// True just while an offer exists, is unclaimed and is active by the server's clock. Callers ask
// again after any wait, since each of the three can change in the meantime.
bool HasAdOffer() {
    const std::optional<AdOffer>& offer = Inventory().adOffer;
    return offer && !offer->claimed && offer->IsActive(ServerTime::Now());
}

// A moment that has already passed gives a duration of zero, not a negative one.
std::string TimeUntil(DateTime moment) {
    return StringUtils::GetDurationString(
        std::max(moment - ServerTime::Now(), TimeSpan()), DurationFormat::ABBREVIATION);
}

// For pages that take the place of the menu: it is closed before the page opens.
template <class Page>
void GoTo() {
    Dialogs::Get<MenuUIBase>().Close();
    Dialogs::Get<Page>().Open();
}

}

// --- Opening ----------------------------------------------------------------------------------------------

void HomePanel::Open() {
    // The order matters. UpdateUI does nothing on a closed panel, so the base opens first, and the
    // race result must be there before UpdateUI, because ShowPass then starts the bar at the
    // values from before the race.
    Panel::Open();
    TakeRaceResult();
    Session().OnGroupChanged.Add(this, [this](auto...) { ShowFriends(); });
    UpdateUI(true);
}

// Takes back what the open panel had set up: the handler that holds this panel's pointer, and the
// request for the group button under the same key that ShowFriends uses.
void HomePanel::Close(std::function<void()> callback) {
    Panel::Close(std::move(callback));
    Session().OnGroupChanged.Remove(this);
    ShellButtons::Instance().groupButton->RemoveRequest("home");
}

// Each race counts once, however often the tab opens after it.
void HomePanel::TakeRaceResult() {
    // Held as a shared pointer of its own, so the previous context stays alive while its race is
    // read.
    const std::shared_ptr<Context> from = Context::Instance()->prevContext;
    if (!from || from->origin != ContextOrigin::RANKED || !from->race) return;
    // The exchange stores the new id and returns the old one. With race "r7", the first opening
    // finds "" there and goes on; the second finds "r7" and returns, so the same tokens don't fly
    // in twice.
    if (std::exchange(processedRaceId, from->race->id) == from->race->id) return;
    // A race that doesn't list the player leaves the result empty, and nothing is animated.
    const RacePlayer* player = from->race->GetPlayerWithId(from->playerId);
    racePlayerResult = player ? player->result : std::nullopt;
}

void HomePanel::UpdateUI(bool firstUpdate) {
    if (!IsOpen()) return;
    // The calls below start their routines anew. Without this stop, each update would add another
    // clock, another countdown and another wait for the servers.
    StopRoutines();
    ShowPlayer();
    Run(FollowTime());
    ShowPass();
    ShowAdOffer(firstUpdate);
    ShowNotice();
    // Must come after ShowPass, which still needs the result to draw the old state of the bar. The
    // exchange empties the member, so the next update draws the current state of the pass.
    if (const auto result = std::exchange(racePlayerResult, {})) {
        // AnimateTokens looks the pass up with At, so a season without a pass in the catalogue
        // must not get there.
        const bool hasPass = GetCatalogues().passes.Has(Session().SeasonNumber());
        if (hasPass && result->tokenChange.GetTotalTokens() > 0) Run(AnimateTokens(*result));
    }
}

void HomePanel::ShowPlayer() {
    const User& user = *Session().User;
    playerIconView->Initialize(user.playerIcon.empty() ? "default" : user.playerIcon);
    skinView->Initialize(user.skin.empty() ? "default" : user.skin);
    displayNameLabel->SetText(user.displayName);
    clubLabel->SetText(user.clubName);
    clubLabel->object->SetActive(!user.clubName.empty());
    trophyLabel->SetText(std::to_string(user.trophies));
}

Routine HomePanel::FollowTime() {
    // Has no end of its own; it runs until StopRoutines ends it. The friends are included because
    // their presence can change without anyone calling UpdateUI.
    for (;;) {
        ShowFriends();
        ShowTokens();
        co_await RealSeconds(1);
    }
}

// How many are online, and the button to the own group.
void HomePanel::ShowFriends() {
    GlobalButton& groupButton = *ShellButtons::Instance().groupButton;
    // Without a group the request is withdrawn. With a group but an unfocused menu nothing is
    // changed here, so a request made earlier remains.
    if (!Session().Group) {
        groupButton.RemoveRequest("home");
    } else if (Dialogs::Get<MenuUIBase>().IsFocused()) {  // else it would lie over what is open
        groupButton.AddRequest("home");
    }
    int online = 0;
    // Friends are counted just while the player has no group. In a group the number stays 0, which
    // also closes the badge.
    if (Session().UserFriendship && !Session().Group) {
        for (const auto& [userId, friendship] : Session().UserFriendship->friends) {
            const UserPresence* presence = Session().UserPresences.Find(userId);
            // The comparison adds 1 or 0. A friend without a known presence counts as offline: of
            // three friends, one in the menu, one offline and one unknown, the badge shows 1.
            online += presence && presence->state != PresenceState::OFFLINE;
        }
    }
    friendsBadgeLabel->SetText(std::to_string(online));
    const std::string animation = online > 0 ? "Open" : "Close";
    // This runs once a second, so without the comparison the badge would start the same animation
    // over and over.
    if (friendsBadgeAnimController->LastAnimation() == animation) return;
    friendsBadgeAnimController->PlayAnimation(animation, online == 0);
}

// --- The pass ---------------------------------------------------------------------------------------------

void HomePanel::ShowPass() {
    // Null when the catalogue has no pass for this season. Then the coming-soon button takes the
    // place of the pass button, and the rest of the pass is left as it is.
    const Pass* pass = GetCatalogues().passes.Find(Session().SeasonNumber());
    passButton->SetActive(pass != nullptr);
    passComingSoonButton->SetActive(!pass);
    // Independent of the current season's pass, because HasPass also counts earlier ones that can
    // still be bought.
    previousPassGo->SetActive(HasPass());
    passSeasonLabel->SetText(Localization::Get("season_x", Session().SeasonNumber()));
    if (!pass) return;
    passBackgroundView->Initialize("pass_" + std::to_string(pass->backgroundFromSeason));
    const UserPass& own = OwnPass();
    // While a race result waits to be shown, the bar stands where it was before the race. If the
    // race took the player from step 4 to step 5, step 4 is drawn here and AnimateTokens moves the
    // bar on. The mark for unclaimed rewards uses the old step too, so it doesn't give the new
    // step away early.
    const int step = racePlayerResult ? racePlayerResult->prevStep : own.step;
    passBar->SetValue(*pass, step, racePlayerResult ? racePlayerResult->prevTokens : own.tokens);
    passReadyGo->SetActive(own.HasUnclaimedRewards(*pass, step));
}

void HomePanel::ShowTokens() {
    // The number is worked out for the present moment, together with the time from which the next
    // refresh counts. That refresh is due TOKEN_REFRESH_TIME_SECONDS after since, which is what
    // the label counts down to.
    const auto [available, since] = OwnPass().GetTokensAvailable(ServerTime::Now());
    const bool isFull = available >= Constants::TOKEN_LIMIT;
    tokensAvailableLabel->SetText(
        std::to_string(available) + "<color=#B194FF><size=75%>/" + std::to_string(Constants::TOKEN_LIMIT) +
        "</size></color>");
    tokensRefreshLabel->SetText(
        isFull ? Localization::Get("tokens_to_win")
               : Localization::Get(
                     "refresh_amount_in", Constants::TOKEN_REFRESH_AMOUNT,
                     TimeUntil(since + TimeSpan::FromSeconds(Constants::TOKEN_REFRESH_TIME_SECONDS))));
    // Hidden at the limit even if a refill is available, as there would be nothing to fill.
    tokenRefillGo->SetActive(Inventory().tokenRefillAvailable && !isFull);
}

// They fly in once the pop-ups that waited have been closed.
Routine HomePanel::AnimateTokens(RacePlayerResult result) {
    // The result is a parameter by value because this routine outlives the UpdateUI that started
    // it, along with that function's local copy.
    Until ready([] { return Screens::Instance().Menu().StartFlowDone(); });
    co_await std::move(ready);
    const Vector2 target = passTokenTransform->Position().XY();
    // Captures copies of the result. The bar moves from the step and tokens before the race to
    // those the race result itself reports, not to whatever the session holds by then.
    const auto fill = [=, this] {
        passBar->Animate(
            GetCatalogues().passes.At(Session().SeasonNumber()), result.prevStep, result.prevTokens,
            result.userPass.step, result.userPass.tokens);
    };
    RoutineHandle flight =
        tokenIconAnimator->Animate(result.tokenChange.GetTotalTokens(), target, 10, 0.1f, fill);
    co_await flight;
    // Has to be the last step: UpdateUI begins by stopping the panel's routines, and this is one
    // of them. It brings the reward mark up to date with the new step.
    UpdateUI(false);
}

void HomePanel::OnClickRefillTokens() {
    // Checked before the ad starts, so nobody watches one for tokens that wouldn't fit.
    if (OwnPass().tokensAvailable >= Constants::TOKEN_LIMIT) {
        return ShowToast("available_tokens_full");
    }
    AdController::Instance().WatchFor(RewardedAdContext::REFILL_TOKENS, [this] { RefillTokens(); });
}

void HomePanel::RefillTokens() {
    // The first callback repeats just the request and not the ad, which is why this is a method
    // apart from the click.
    InventoryService::RefillTokens(WhenAnswered(
        [this] { RefillTokens(); },
        [this] {
            // The session is changed by hand before UpdateUI, since UpdateUI draws from the
            // session and asks no server.
            OwnPass().tokensAvailable = Constants::TOKEN_LIMIT;
            Inventory().tokenRefillAvailable = false;
            UpdateUI(false);
            AdController::Instance().ConfirmAdReward(RewardedAdContext::REFILL_TOKENS);
            Analytics::LogEvent(Analytics::EVENT_REFILL_TOKENS);
        }));
}

// --- The offer of the hour --------------------------------------------------------------------------------

void HomePanel::ShowAdOffer(bool firstUpdate) {
    adOfferAnimController->object->SetActive(HasAdOffer());
    if (!HasAdOffer()) return;
    // The opening animation plays when the tab opens. Later updates jump to its end, so a refresh
    // while the player looks on doesn't replay it.
    firstUpdate ? adOfferAnimController->PlayAnimation("Open")
                : adOfferAnimController->SetAnimationFinalState("Open");
    if (const std::string sprite = Inventory().adOffer->reward.GetSprite(); !sprite.empty()) {
        adOfferIconImage->SetSprite(Content::Current().Get<Sprite>(sprite));
    }
    Run(CountDownAdOffer());
}

Routine HomePanel::CountDownAdOffer() {
    // Tests the offer anew each second, which also makes it valid to follow the optional inside.
    // The loop ends when the time runs out or the offer is claimed, and the button disappears
    // without an UpdateUI.
    while (HasAdOffer()) {
        adOfferTimeLabel->SetText(StringUtils::GetTimerString(
            Inventory().adOffer->GetRemainingTimeMillis(ServerTime::Now()), TimerFormat::ALWAYS_SHOW_MINUTES,
            false, false));
        co_await RealSeconds(1);
    }
    adOfferAnimController->object->SetActive(false);
}

void HomePanel::OnClickClaimAdOffer() {
    if (!HasAdOffer()) return;
    // A copy, so the reward stays valid whatever happens to the offer in the session.
    const ClaimableReward reward = Inventory().adOffer->reward;
    // For this one type the player first picks a material, and the ad comes afterwards. All other
    // types go on at once with an empty material id.
    if (reward.type != ClaimableRewardType::CHOOSABLE_MATERIAL) return ClaimAdOffer("");
    Dialogs::Get<ChooseMaterialUIBase>().Open(
        reward.amount, [this](const std::string& materialId) { ClaimAdOffer(materialId); });
}

void HomePanel::ClaimAdOffer(const std::string& chosenMaterialId) {
    if (!HasAdOffer()) {  // gone while the player chose
        ShowToast("result_offer_inactive");
        return UpdateUI(false);
    }
    // The reward is copied into the callback because the session's offer may change or vanish
    // while the ad runs.
    AdController::Instance().WatchFor(
        RewardedAdContext::AD_OFFER,
        [=, this, offer = Inventory().adOffer->reward] { TakeAdOffer(offer, chosenMaterialId); });
}

void HomePanel::TakeAdOffer(const ClaimableReward& offer, const std::string& chosenMaterialId) {
    InventoryService::ClaimAdOffer(
        chosenMaterialId,
        WhenAnswered(
            [=, this] { ClaimAdOffer(chosenMaterialId); },
            [this, offer](std::shared_ptr<Reward> reward) {
                // The answer arrives later, so the offer may be gone from the session by now.
                // Marking it claimed before UpdateUI makes HasAdOffer false and hides the button.
                if (Inventory().adOffer) Inventory().adOffer->claimed = true;
                RevealReward(reward);
                UpdateUI(false);
                AdController::Instance().ConfirmAdReward(RewardedAdContext::AD_OFFER);
                // Uses the copy taken before the ad, so the event names the reward that was
                // offered even if the session has none any more.
                Analytics::LogEvent(
                    Analytics::EVENT_CLAIM_AD_OFFER,
                    {{"claimable_reward_type", EnumName(offer.type)}, {"sub_type", offer.subType}});
            }));
}

// --- Notices ----------------------------------------------------------------------------------------------

void HomePanel::ShowNotice() {
    // The three conditions exclude each other: offline data come first, then the running event,
    // then the warning about an unlinked account. An old unlinked account during an event
    // therefore sees just the event.
    const GameSettings& settings = *Session().GameSettings;
    // A negative index becomes a huge unsigned number in this cast, so the single comparison with
    // the array's size rejects it as well.
    const size_t portal = size_t(settings.secretSkinCurrentIndex);
    const bool isOffline = Session().FromCache;
    const bool hasEvent = !isOffline && settings.IsSecretSkinEventActive(ServerTime::Now()) &&
                          Inventory().CanAccessSecretSkinEvent() && portal < SECRET_SKIN_KEYS.size();
    // Strictly more than the limit: an account of exactly 3.0 days isn't old yet, one of 3.1 days
    // is.
    const bool isOldAccount =
        (ServerTime::Now() - Session().User->creationDate).TotalDays() > DAYS_UNTIL_LINK_WARNING;
    cacheWarningGo->SetActive(isOffline);
    // Data from the servers set the count back to zero, so the next failure begins with the
    // shortest pause again. The void casts give both branches the same type.
    isOffline ? void(Run(GoOnline())) : void(offlineStarts = 0);
    eventMessageGo->SetActive(hasEvent);
    // Nobody else can reach the server within the game.
    linkWarningGo->SetActive(
        !isOffline && !hasEvent && isOldAccount && !HasOwnServer() &&
        FirebaseManager::Instance().GetProviderCount() == 0);
    // hasEvent includes the range check on portal, so the key can be read here.
    if (hasEvent) {
        eventMessageLabel->SetText(
            Localization::Get(SECRET_SKIN_KEYS[portal], TimeUntil(settings.secretSkinEndDate)));
    }
}

// Once the servers can be reached again, everything is loaded anew; not while the player does something else.
// Servers that are there and don't answer interrupt them ever more seldom.
Routine HomePanel::GoOnline() {
    // All conditions must hold in the same moment: the pause is over, the database is connected,
    // the pop-ups of the start are done and nothing lies over the menu. A restart would otherwise
    // tear the player out of a dialog.
    Until ready([this] {
        return GetClock().realTime >= nextStart && LiveDatabase::Instance().IsConnected() &&
               Screens::Instance().Menu().StartFlowDone() &&
               NavigationController::Instance().IsFocused(Dialogs::Get<MenuUIBase>());
    });
    co_await std::move(ready);
    // The count is raised after its use, so the pauses are 15, 30, 60, 120, 240 and 480 seconds,
    // and from then on 600, since 64 times 15 would be 960. Count and time are members because
    // UpdateUI ends this routine and starts a new one, which must go on with the same pause.
    nextStart = GetClock().realTime + std::min(LONGEST_PAUSE, std::exp2(offlineStarts++) * SHORTEST_PAUSE);
    StartController::Instance().Restart();
}

void HomePanel::OnClickSecretSkinLeaderboard() {
    const ServerConstants& constants = *Session().ServerConstants;
    const size_t stage = size_t(Session().GameSettings->secretSkinCurrentIndex);
    // The three lists belong together by index, so the shortest one decides. With lengths 4, 4 and
    // 3, stage 3 leads nowhere. A negative index turns into a huge one and is refused too.
    if (stage >= std::min(
                     {constants.secretSkinLevelIds.size(), constants.secretSkinLevelVersions.size(),
                      constants.secretSkinRequiredPlayers.size()})) {
        return;
    }
    // Copied out of the constants because the callbacks below run later and capture by value; they
    // hold no reference to the session's record.
    const std::string levelId = constants.secretSkinLevelIds[stage];
    const int version = constants.secretSkinLevelVersions[stage];
    const std::string tag = TeamTag(size_t(constants.secretSkinRequiredPlayers[stage]));
    Dialogs::Get<TeamSurvivalRunBrowserUIBase>().Open({levelId, version, tag}, [=](auto runs) {
        LevelLoaderController::Instance().LoadLevel(
            levelId, version,
            [=](LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr exception) {
                // A missing level goes to the error handler and no replay opens. Otherwise the
                // chosen runs, copied into this callback, are played on the loaded level.
                if (!level) return ErrorHandler::HandleLevelLoaderError(result, exception);
                Screens::Instance().OpenReplay(runs, std::move(level), std::make_shared<Context>());
            });
    });
}

// --- Where the buttons lead -------------------------------------------------------------------------------

void HomePanel::OnClickPlayerIcon() { Dialogs::Get<PlayerIconUIBase>().Open(); }
void HomePanel::OnClickSkin() {
    // The tab is chosen before the panel opens, so that the collection comes up with the skins.
    MenuTabs::Get<CollectionPanelBase>().CurrentTab = CollectionTab::SKINS;
    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::COLLECTION, true);
}
void HomePanel::OnClickTrophyRoad() { Dialogs::Get<TrophyRoadUIBase>().Open(); }
void HomePanel::OnClickPlay() { Dialogs::Get<MenuUIBase>().JoinQueue(QueueType::MAIN, true); }
// This page and the next two replace the menu through GoTo, while the other dialogs here open
// without closing it.
void HomePanel::OnClickPractice() { GoTo<LevelListUIBase>(); }
void HomePanel::OnClickLevelBrowser() { GoTo<LevelBrowserUIBase>(); }
void HomePanel::OnClickLobbies() { GoTo<LobbyListUIBase>(); }
void HomePanel::OnClickLink() { Dialogs::Get<LinkUIBase>().Open(); }
void HomePanel::OnClickFriends() { Dialogs::Get<FriendsUIBase>().Open(); }

void HomePanel::OnClickProfile() {
    std::optional<UserRanked> ranked;
    // Stays empty while the session has no ranked data, and the profile is then opened without
    // them.
    if (Session().UserRanked) ranked = *Session().UserRanked;
    Dialogs::Get<ProfileUIBase>().Open(
        std::make_shared<UserProfile>(*Session().User, Inventory(), ranked, Session().RankedPosition), true);
}

void HomePanel::OnClickPass() {
    HasPass() ? Dialogs::Get<PassUIBase>().Open() : ShowToast("upcoming_season");
}

void HomePanel::OnClickMenu() {
    using enum TooltipOptionRole;
    const User& user = *Session().User;
    std::vector<TooltipOption> options{
        {.key = "level_editor", .callback = [] { Screens::Instance().OpenRavuEditor(); }},
        {.key = "legacy_editor", .callback = [] { Screens::Instance().OpenEditor(); }},
        {.key = "leaderboard",
         .callback = [] { Dialogs::Get<LeaderboardUIBase>().Open(LeaderboardTab::USERS); }},
        {.key = "patch_notes", .callback = [] { Dialogs::Get<PatchNotesUI>().Open(); }},
        {.key = "settings", .callback = [] { Dialogs::Get<SettingsUI>().Open(); }}};
    if (!GetDeployment().channelUrls.IsEmpty()) {
        // The position counts from the end: the entry goes before the last two, between the
        // leaderboard and the patch notes. This has to happen before the reviewer and moderator
        // entries are appended, or it would land elsewhere.
        options.insert(options.end() - 2, {.key = "free_stuff", .callback = [] {
                                               Dialogs::Get<FreeStuffUIBase>().Open();
                                           }});
    }
    // Entries for special roles follow the settings. The checks are independent, so a moderator
    // who also reviews both kinds of levels gets three more entries.
    if (user.levelReviewer) {
        options.push_back(
            {.key = "level_submissions",
             .callback = [] { Dialogs::Get<LevelSubmissionListUIBase>().Open(); },
             .role = LEVEL_REVIEWER});
    }
    if (user.dailyLevelReviewer) {
        options.push_back(
            {.key = "daily_level_submissions",
             .callback = [] { Dialogs::Get<DailyLevelSubmissionListUIBase>().Open(); },
             .role = LEVEL_REVIEWER});
    }
    if (user.IsModerator()) {
        options.push_back(
            {.key = "reports", .callback = [] { Dialogs::Get<ReportsUIBase>().Open(); }, .role = MODERATOR});
    }
    TooltipController::Instance().Open(*menuButton, TooltipSide::LEFT, false, std::move(options));
}

}
