/*
 * Shows the best time, ranked points, name and practice ghost of the level being played, and opens
 * the lists from which a run is picked as a replay or a ghost. Open shows the best time alone;
 * ResetState adds the rest when the level starts, except in the tutorial. The labels hold copies
 * of what the game screen and the session know, so after a change the matching Show method has to
 * run again. Outside the editor a chosen replay passes through ConfirmViewReplay, which asks first
 * where leaving the game costs something.
 */
#include "src/features/match/hud/LevelInfo.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/RankedLevelItem.h"
#include "src/client/session/levels/RunUploadController.h"
#include "src/client/session/match/LeaveRace.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/PracticeGhost.h"
#include "src/features/match/online/MatchSession.h"
#include "src/shared/core/Colors.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/levels/RunTags.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(LevelInfo)

namespace {

// Whoever watches a replay leaves the game.
void ConfirmViewReplay(std::function<void()> callback) {
    switch (Context::Instance()->origin) {
        case ContextOrigin::LOBBY:
            // The callback goes to LeaveLobby instead of being run here, since opening the replay
            // has to wait for the lobby to be left.
            return Ask(
                "leave_lobby_confirm", [=] { GameScreen::Instance().match->lobbyGame.LeaveLobby(callback); });
        case ContextOrigin::EVENT:
            // A cup refuses outright and drops the callback; other events go on to the same
            // question as ranked races.
            if (MatchSession::Mode() == GameMode::CUP) return ShowAlert("cant_watch_replays_now");
            [[fallthrough]];
        case ContextOrigin::RANKED:
            return Ask(GetLeaveRaceQuestion(), callback);
        default:
            callback();
    }
}

}

// A change that comes while the ranked part is hidden can be passed over, because ResetState fills
// that part whenever it turns it on.
void LevelInfo::OnCreate() {
    RunUploadController::Instance().onRankedChanged.Add(this, [this] {
        if (rankedGo->IsActiveInTree()) ShowRanked();
    });
}

void LevelInfo::Open() {
    object->SetActive(!GameScreen::Instance().IsTutorial());  // lessons have neither records nor names
    ShowBestRun();
    // These three depend on the level and the mode and wait for ResetState, so nothing of the
    // level played before shows until then.
    for (const auto& later : {rankedGo, levelInfoGo, practiceGhostInfoGo}) later->SetActive(false);
}

void LevelInfo::ResetState() {
    const GameScreen& screen = GameScreen::Instance();
    if (screen.IsTutorial()) return;
    ShowBestRun();
    // Asked with the version, because ShowRanked looks up the points by id and version too.
    // ShowLevel asks by id alone.
    const bool isRanked = Session().IsRankedLevel(screen.LevelData->id, screen.LevelData->version);
    rankedGo->SetActive(isRanked);
    if (isRanked) ShowRanked();
    levelInfoGo->SetActive(true);
    practiceGhostInfoGo->SetActive(MatchSession::Mode() == GameMode::PRACTICE && screen.match->IsPlayer());
    ShowLevel();
    ShowPracticeGhost();
}

// GameUI also calls this in the middle of a run, when a best run arrives from elsewhere, so it
// touches nothing but its label.
void LevelInfo::ShowBestRun() {
    const std::optional<RunTimeData>& best = GameScreen::Instance().runs.BestRun;
    bestTimeLabel->SetText(best ? StringUtils::GetRunTimeString(best->time) : "--:---");
}

void LevelInfo::ShowRanked() {
    const DataController& data = Session();
    const LevelData& level = *GameScreen::Instance().LevelData;
    const RankedLevelParams* params = data.TryGetRankedLevelParams(level.id, level.version);
    const UserRankedLevel* own = data.TryGetUserRankedLevel(level.id, level.version);
    // One's own points need both the level's parameters and a record of one's own; the maximum
    // needs only the parameters. A ranked level without such a record therefore reads "--" beside
    // its maximum.
    rankedSpeedPointLabel->SetText(params && own ? GetSpeedPointsText(own->speedPoints) : "--");
    rankedMaxSpeedPointLabel->SetText(params ? GetSpeedPointsText(params->maxSpeedPoints) : "--");
}

void LevelInfo::ShowLevel() {
    const LevelData& level = *GameScreen::Instance().LevelData;
    const ContextOrigin origin = Context::Instance()->origin;
    DataController& data = Session();
    // What remains is a published level of another kind than the stock, ranked and secret skin
    // ones: only such a level can be liked, and shared too unless it is played in an event.
    const bool isOfPlayers = origin != ContextOrigin::EDITOR && origin != ContextOrigin::SUBMISSION &&
                             origin != ContextOrigin::DAILY_SUBMISSION &&
                             !GetCatalogues().levels.Find(level.id) && !data.IsRankedLevel(level.id) &&
                             !Contains(data.ServerConstants->secretSkinLevelIds, level.id);
    likeGo->SetActive(isOfPlayers);
    shareGo->SetActive(isOfPlayers && origin != ContextOrigin::EVENT);
    if (isOfPlayers) {
        const bool isLiked = data.GetLevelProgress(level.id).like;
        likeIcon->SetColor(isLiked ? GetColors().likedColor : Color::White());
    }
    levelNameLabel->SetText(level.levelName);
    // Neither a level without a name nor a first version shows a number: version 1 stays hidden,
    // version 2 reads "v2".
    const bool hasVersion = !level.levelName.empty() && level.version >= 2;
    levelVersionLabel->object->SetActive(hasVersion);
    levelVersionLabel->SetText("v" + std::to_string(level.version));
}

// Also run after each choice in OnClickPracticeGhost, since the label doesn't follow the ghost by
// itself.
void LevelInfo::ShowPracticeGhost() {
    const auto& ghost = GameScreen::Instance().PracticeGhost;
    practiceGhostLabel->SetText(
        ghost ? std::string(StringUtils::GetRunTimeString(ghost->runData->time))
              : Localization::Get("no_ghost"));
}

// --- Runs -------------------------------------------------------------------------------------------------

void LevelInfo::OnClickRunBrowser() {
    if (Context::Instance()->origin == ContextOrigin::EDITOR) {
        const std::shared_ptr<LevelData> level = GameScreen::Instance().LevelData;
        // The callback keeps its own share in the level, so the run is replayed on the level for
        // which the list was opened. The replay context is asked for only once a run has been
        // chosen.
        Dialogs::Get<EditorRunBrowserUIBase>().Open(level->id, false, [level](std::shared_ptr<RunData> run) {
            Screens::Instance().OpenReplay(run, level, GameScreen::Instance().GetReplayContext());
        });
    } else if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE) {
        ShowTeamSurvivalRunBrowser();
    } else {
        ShowRunBrowser();
    }
}

// A click picks the list by the mode; this offers both in any mode. The editor has only its own
// list, so there is nothing to choose.
void LevelInfo::OnLongPressRunBrowser() {
    if (Context::Instance()->origin == ContextOrigin::EDITOR) return;
    TooltipController::Instance().Open(
        *bestTimeGo, TooltipSide::BOTTOM, false,
        {{.key = "leaderboard", .callback = [this] { ShowRunBrowser(); }},
         {.key = "coop_leaderboard", .callback = [this] { ShowTeamSurvivalRunBrowser(); }}});
}

void LevelInfo::ShowRunBrowser() {
    const std::shared_ptr<LevelData> level = GameScreen::Instance().LevelData;
    Dialogs::Get<RunBrowserUIBase>().Open(
        RunBrowserData(*level), false, [level](std::shared_ptr<RunData> run) {
            ConfirmViewReplay([=] {
                Screens::Instance().OpenReplay(run, level, GameScreen::Instance().GetReplayContext());
            });
        });
}

void LevelInfo::ShowTeamSurvivalRunBrowser() {
    const std::shared_ptr<LevelData> level = GameScreen::Instance().LevelData;
    const Context& context = *Context::Instance();
    // A team of two is the default for those who come from another mode. In a team survival race
    // an event has its own tag; otherwise the size of the team decides, so four players see the
    // runs of TeamTag(4).
    std::string tag = TeamTag(2);
    if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE) {
        if (context.origin == ContextOrigin::EVENT) {
            tag = EVENT_TAG;
        } else if (context.teamSurvivalRace) {
            tag = TeamTag(context.teamSurvivalRace->players.size());
        }
    }
    Dialogs::Get<TeamSurvivalRunBrowserUIBase>().Open(
        {level->id, level->version, tag}, [level](std::vector<std::shared_ptr<RunData>> runs) {
            ConfirmViewReplay([=] {
                Screens::Instance().OpenReplay(runs, level, GameScreen::Instance().GetReplayContext());
            });
        });
}

void LevelInfo::OnClickPracticeGhost() {
    GameScreen& screen = GameScreen::Instance();
    const LevelData& level = *screen.LevelData;
    // An empty run stands for the wish to have no ghost. No question is asked as for replays,
    // because the game goes on. The screen is held by reference and must outlive the list.
    auto choose = [this, &screen](std::shared_ptr<RunData> run) {
        run ? screen.SetPracticeGhostRun(std::move(run)) : screen.DisablePracticeGhost();
        ShowPracticeGhost();
    };
    const bool hasGhost = bool(screen.PracticeGhost);
    if (Context::Instance()->origin == ContextOrigin::EDITOR) {
        Dialogs::Get<EditorRunBrowserUIBase>().Open(level.id, hasGhost, choose);
    } else {
        Dialogs::Get<RunBrowserUIBase>().Open(RunBrowserData(level), hasGhost, choose);
    }
}

// --- The level --------------------------------------------------------------------------------------------

void LevelInfo::OnClickLike() {
    // The id is copied because the answer comes later, when another level may be on the screen.
    const std::string levelId = GameScreen::Instance().LevelData->id;
    const bool like = !Session().GetLevelProgress(levelId).like;
    // The spinner takes the button's place until the answer is there, so a second click can't send
    // another request meanwhile.
    auto wait = [this](bool value) {
        likeButton->SetActive(!value);
        likeSpinnerGo->SetActive(value);
    };
    wait(true);
    LevelService::SetLevelLike(levelId, like, [=, this](LevelServiceResult result) {
        // Comes before the look at the result, so that the button returns after a failure too and
        // the player can try again.
        wait(false);
        if (result != LevelServiceResult::SUCCESS) return ShowProblem(result);
        // The session's record changes only once the server has agreed; until then the icon keeps
        // the old state. Taking a like back leaves its date as it was.
        LevelProgress& progress = Session().GetLevelProgress(levelId);
        progress.like = like;
        if (like) progress.likeDate = ServerTime::Now();
        // The part may have been hidden during the wait; ResetState then draws the new state when
        // it shows it again.
        if (levelInfoGo->IsActiveInTree()) ShowLevel();
        Analytics::LogEvent(like ? Analytics::EVENT_LIKE_LEVEL : Analytics::EVENT_UNLIKE_LEVEL);
    });
}

void LevelInfo::OnClickShare() {
    const LevelData& level = *GameScreen::Instance().LevelData;
    LinkController::Instance().ShareLevel(level.id, level.version);
}

}
