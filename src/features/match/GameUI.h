// What lies over a running game: the time, one's place among the others, laps, and the ways to start again
// and to leave; for those who watch, whom they follow; for authors, their tools.
//
// While a run goes on nothing here takes memory: what changes in every frame is written into labels that have
// room for it.
//
// GameUI.cpp has what every run shows, GameUIMatch.cpp what a match adds, GameUISpectate.cpp the ways to
// watch, GameUIControls.cpp everything else that can be pressed.
#pragma once

#include <optional>

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/RunClock.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/popups/SlideToast.h"
#include "src/client/ui/widgets/PointerHandlerZone.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

class GameScreen;
struct Practice;
struct Race;
struct RoundsRace;
struct RunData;
struct TeamRace;
struct TeamSurvivalRace;

class GameUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/game_ui";

    void Open(GameScreen& screen);
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override;  // leaves the game
    void ResetState();     // the level starts anew
    void GameLogicStateChanged(GameLogicState previous);
    void CharacterLapsChanged(int32_t laps);
    void UpdateBestRunUI();
    void UpdateRankedUI();
    void UpdateLevelInfoUI();
    void UpdatePracticeGhostInfoUI();
    void ShowHintRestartButton();  // what the tutorial advises

    // What the match server has said, and what was known before; null to show it once more.
    void UpdatePracticeUI(const Practice& practice, const Practice* prevPractice = nullptr);
    void UpdateRaceUI(const Race& race, const Race* prevRace = nullptr);
    void UpdateTeamRaceUI(const TeamRace& race, const TeamRace* prevRace = nullptr);
    void UpdateTeamSurvivalRaceUI(const TeamSurvivalRace& race, const TeamSurvivalRace* prevRace = nullptr);
    void UpdateRoundsRaceUI(const RoundsRace& race, const RoundsRace* prevRace = nullptr);
    void UpdateCupUI(const Cup& cup, const Cup* prevCup = nullptr);

    // The ends of races and rounds.
    void ShowRaceFinished();
    void ShowTeamRaceFinished();
    void ShowTeamSurvivalRaceFinished();
    void ShowTeamSurvivalRaceEliminated();
    void ShowRoundsRaceRoundStarting();
    void ShowRoundsRaceRoundFinished();
    void ShowCupQualificationFinished();
    void ShowCupRoundFinished();
    void ShowWaitingForResult();
    void ShowWaitingForTeam();

    // Whom the camera follows.
    void Follow(int playerId);  // 0: nobody
    void UpdateSpectateUI();
    void SpectatedPlayerChanged(const CupPlayer& player);
    void OnClickSpectatePrevPlayer() { Spectate(-1); }
    void OnClickSpectateNextPlayer() { Spectate(1); }
    void OnClickSpectatePrevDivision() { SpectateDivision(-1); }
    void OnClickSpectateNextDivision() { SpectateDivision(1); }

    void OnClickRestart();
    void OnLongPressRestart();
    void OnClickMenu() { Back(); }
    void OnClickPositions();
    void OnClickRunBrowser();
    void OnLongPressRunBrowser();
    void OnClickPracticeGhost();
    void OnClickLike();
    void OnClickShare();
    void OnClickChangeDirection();

    // For authors who try their level
    void OnClickFreeCamera();
    void OnClickTeleport();
    void OnClickRevive();
    void UpdateEditorToolsUI();

    // For those who record runs of bots
    void OnClickAutoruns();
    void OnClickToggleAutorunSpeed();
    void OnClickToggleBotRunDifficulty();
    void OnClickUploadBotRun();
    void OnClickBotRunInfo();

    void OnCreate() override;
    void Update() override;

    // The editor from which the level is being tried.
    static void ReturnToEditor(const GameScreen& screen);

private:
    DESCRIBED_PRIVATELY(GameUI)
    static constexpr float EDITOR_INFO_DELAY = 0.5f;  // seconds of real time
    static constexpr double CUP_SPECTATE_DELAY = 1;   // until one has made up one's mind

    // GameUI.cpp
    void ShowSpeed();
    void UpdateToolsUI();
    void UpdateEditorInfo();

    // GameUIMatch.cpp
    void UpdatePositionUI();  // once more, from what is known
    void ShowPosition(int position, int total);
    template <class Record>
    void ShowPositionIn(const Record& record);
    template <class Players>
    void ShowNewLeader(const Players& players, const Players& prevPlayers);
    void HideRun();
    void ShowStatus(const std::string& text);

    // GameUISpectate.cpp
    bool IsSpectating() const;
    bool CanRestart() const;  // or return to a checkpoint, or give up where there is one try
    void ShowCupSpectate(const Cup& cup);
    void ShowFreeCamera(bool value);
    void Spectate(int step);
    void SpectateDivision(int step);
    void ChangeCupSpectate(int division, int index);
    Routine SendCupSpectate(int division, int index);

    // GameUIControls.cpp
    void ShowRunBrowser();
    void ShowTeamSurvivalRunBrowser();
    void ConfirmViewReplay(std::function<void()> callback);
    Routine ShowFreeCameraTutorial();
    void Teleport(Vector2 screenPosition);

    Ref<GameScreen> gameScreen;
    Ref<RunClock> clock;

    Ref<Object> menuButton, restartButton, restartHintButton, changeDirectionGo, lostConnectionGo;
    Ref<Object> tutorialGo, timerContainerGo, bestTimeGo, positionGo;
    Ref<Label> tutorialStepLabel, bestTimeLabel, positionLabel, timerLabel, speedLabel;
    Ref<Image> positionIconImage;
    std::shared_ptr<const Sprite> rankingSprite, membersSprite;
    Ref<AnimController> statusAnimController;
    Ref<Label> statusLabel;
    Ref<SlideToast> slideToast;
    std::shared_ptr<const AudioPreset> positionChangeAudioPreset;

    Ref<Object> rankedGo, levelInfoGo, likeGo, likeButton, likeSpinnerGo, shareGo, practiceGhostInfoGo;
    Ref<Label> rankedSpeedPointLabel, rankedMaxSpeedPointLabel, levelNameLabel, levelVersionLabel,
        practiceGhostLabel;
    Ref<Image> likeIcon;

    Ref<Object> spectateGo, spectateDivisionGo, freeCameraOverlayGo;
    Ref<Label> spectateDisplayNameLabel, spectateDivisionLabel;
    Ref<AnimController> freeCameraTutorialAnimController;

    Ref<Object> editorInfoGo, editorToolsGo, editorTeleportOverlayGo;
    Ref<Label> editorInfoLabel;
    Ref<Image> editorFreeCameraImage, editorTeleportImage;
    Ref<Object> autorunGo, botRunGo;
    Ref<Label> autorunSpeedLabel, botRunDifficultyLabel;

    std::optional<CupPlayerSpectateInfo> spectateInfo;  // whom one watches in a cup
    RoutineHandle cupSpectateChange;
    int64_t lastReplaySize = 0;     // at the last look at it,
    double lastEditorInfoTime = 0;  // which was then, in real time
    bool teleport = false;          // the next press puts the character there
};
DESCRIBE_DERIVED(GameUI, BaseUI, clock, menuButton, restartButton, restartHintButton, changeDirectionGo,
                 lostConnectionGo, tutorialGo, timerContainerGo, bestTimeGo, positionGo, tutorialStepLabel,
                 bestTimeLabel, positionLabel, timerLabel, speedLabel, positionIconImage, rankingSprite,
                 membersSprite, statusAnimController, statusLabel, slideToast, positionChangeAudioPreset,
                 rankedGo, levelInfoGo, likeGo, likeButton, likeSpinnerGo, shareGo, practiceGhostInfoGo,
                 rankedSpeedPointLabel, rankedMaxSpeedPointLabel, levelNameLabel, levelVersionLabel,
                 practiceGhostLabel, likeIcon, spectateGo, spectateDivisionGo, freeCameraOverlayGo,
                 spectateDisplayNameLabel, spectateDivisionLabel, freeCameraTutorialAnimController,
                 editorInfoGo, editorToolsGo, editorTeleportOverlayGo, editorInfoLabel, editorFreeCameraImage,
                 editorTeleportImage, autorunGo, botRunGo, autorunSpeedLabel, botRunDifficultyLabel,
                 OnClickRestart, OnLongPressRestart, OnClickMenu, OnClickPositions, OnClickRunBrowser,
                 OnLongPressRunBrowser, OnClickPracticeGhost, OnClickLike, OnClickShare,
                 OnClickChangeDirection, OnClickSpectatePrevPlayer, OnClickSpectateNextPlayer,
                 OnClickSpectatePrevDivision, OnClickSpectateNextDivision, OnClickFreeCamera, OnClickTeleport,
                 OnClickRevive, OnClickAutoruns, OnClickToggleAutorunSpeed, OnClickToggleBotRunDifficulty,
                 OnClickUploadBotRun, OnClickBotRunInfo)

}
