// Teaches the first levels: a robot says what matters, a hand shows what to press, and time stands still
// until the first hook has been used. Triggers of the levels tell where, by their tags.
#pragma once

#include "src/client/ui/popups/HandController.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

class GameScreen;

class TutorialController final : public Component {
public:
    RoutineHandle LevelStarted();  // over when the player has read what there is to read
    void ResetState();
    void LevelRestarted();
    void GameStarted();
    void LevelComplete();
    void OpenNext();  // level, or after the last one the menu
    void Skip();

    void OnStart() override;
    void Update() override;

    bool Enabled = false;  // the level is one of the tutorial

private:
    DESCRIBED_PRIVATELY(TutorialController)
    static constexpr double LONG_JUMP_HINT_DELAY = 3, HOOK_HINT_DELAY = 0.3;  // seconds of real time

    Routine WaitForReader();
    Routine WaitForFirstJump();
    Routine OpenNextLevel();
    void SetLevelsComplete(int count);
    int Index() const;
    void ShowHand(std::string_view text, HandAnim anim);
    void Freeze();
    void GoOn();

    void OnGameTriggerEnter(const TriggerEntity& trigger);
    void OnGameTriggerStay(const TriggerEntity& trigger);
    void OnGameTriggerExit(const TriggerEntity& trigger);

    Ref<GameScreen> gameScreen;
    Ref<Object> tapToJumpAnchor, infoAnchor;  // where the hand and its caption appear

    struct Hints {
        bool jumpShown = false, longJumpShown = false, hookShown = false;
        bool grabberFailShown = false, grabberFailDisabled = false;
        bool diedAtEdgeSpikes = false, diedAtLongJumpSpikes = false;  // near them since the last advice
        double longJumpEnterTime = 0, hookShowTime = 0;
        bool waitingForJumpUnlock = false, waitingForHook = false, waitingForUnhook = false;
    } hints;
    bool stood = false;  // on the ground after the last step; in the middle of one nobody knows
};
DESCRIBE(TutorialController, gameScreen, tapToJumpAnchor, infoAnchor)

}
