/*
 * Leads the player through the tutorial levels with dialogs, a pointing hand and frozen time.
 * LevelStarted clears the hints and opens what there is to read, LevelRestarted hooks the trigger
 * handlers to the character, and ResetState takes them off again. The handlers note where the
 * character is and start the hints; Update then watches the button in real time and lets the game
 * go on once the player has done what the hand shows. Progress goes through SetLevelsComplete, for
 * a finished lesson as well as for skipping them all.
 */
#include "src/features/match/TutorialController.h"

#include "engine/object/Runtime.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/render/GameInput.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/popups/DialogController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/GameUI.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(TutorialController)

namespace {

constexpr float SETTLING = 0.1f;  // how far a character may move without a jump as a run starts

void Say(const char* text) { DialogController::Instance().Open(Localization::Get(text)); }

void Greet() {
    DialogController::Instance().Open(
        Localization::Get("tutorial_greetings"),
        [](bool isRead) {
            if (isRead) Analytics::LogEvent(Analytics::EVENT_TUTORIAL_START);
        },
        true);
}

}

int TutorialController::Index() const {
    return GetCatalogues().levels.GetTutorialLevelIndex(gameScreen->LevelData->id);
}

void TutorialController::OnStart() {
    DialogController::Instance().onSkipTutorial.Add(this, [this] { Skip(); });
}

RoutineHandle TutorialController::LevelStarted() {
    hints = {};
    switch (Index()) {
        case 0:
            Greet();
            break;
        case 2:
            Say("tutorial_watch_step");
            break;
        case 4:
            Say("tutorial_final_test");
            break;
    }
    // The handle ends when neither a dialog nor the login is open, so a caller can wait for it
    // before the run begins.
    return Run(WaitForReader());
}

// Whoever comes back without having signed in is greeted once more, and can skip the lessons.
Routine TutorialController::WaitForReader() {
    const auto isSigningIn = [] { return Dialogs::FindOpen<LoginUIBase>() != nullptr; };
    while (DialogController::Instance().IsOpen() || isSigningIn()) {
        // Taken before the wait, so that the login closing during that frame can be noticed. If
        // the spinner is open by then, no greeting follows; otherwise the greeting opens a dialog,
        // and the loop goes on until that is closed too.
        const bool wasSigningIn = isSigningIn();
        co_await NextFrame();
        if (wasSigningIn && !isSigningIn() && !SpinnerController::Instance().IsOpen()) Greet();
    }
}

// Leaves the hints as they are, so those already given aren't repeated after a restart;
// LevelStarted is what clears them.
void TutorialController::ResetState() {
    StopRoutines();
    HandController::Instance().Close();
    if (!gameScreen->Character) return;
    gameScreen->Character->OnGameTriggerEnter.Remove(this);
    gameScreen->Character->OnGameTriggerStay.Remove(this);
    gameScreen->Character->OnGameTriggerExit.Remove(this);
}

void TutorialController::LevelRestarted() {
    if (CharacterEntity* character = gameScreen->Character.Get()) {
        character->OnGameTriggerEnter.Add(
            this, [this](TriggerEntity& trigger) { OnGameTriggerEnter(trigger); });
        character->OnGameTriggerStay.Add(
            this, [this](TriggerEntity& trigger) { OnGameTriggerStay(trigger); });
        character->OnGameTriggerExit.Add(
            this, [this](TriggerEntity& trigger) { OnGameTriggerExit(trigger); });
    }
    if (Index() != 2) return;
    // Each flag is cleared as its advice is given, so one death brings it once. If both are set,
    // the edge comes first and the long jump keeps its flag for the next restart.
    if (std::exchange(hints.diedAtEdgeSpikes, false)) {
        Say("tutorial_died_at_edge");
    } else if (std::exchange(hints.diedAtLongJumpSpikes, false)) {
        Say("tutorial_long_jump");
    }
}

void TutorialController::GameStarted() {
    // The index is tested first, so the flag is set in lesson 0 alone. LevelStarted clears it, and
    // later restarts of the same level show no hand.
    if (Index() != 0 || std::exchange(hints.jumpShown, true)) return;
    ShowHand("tutorial_tap_to_jump", HandAnim::POINT);
    Run(WaitForFirstJump());
}

Routine TutorialController::WaitForFirstJump() {
    // Waits for the character to get ahead, not for the button: from a start at x = 2 the hand
    // stays until x is above 2.1. It also ends when the character is gone.
    while (gameScreen->Character &&
           gameScreen->Character->pos.x <= gameScreen->Character->initialPos.x + SETTLING) {
        co_await NextFrame();
    }
    HandController::Instance().Close();
}

void TutorialController::ShowHand(std::string_view text, HandAnim anim) {
    HandController::Instance().Open(*tapToJumpAnchor, Localization::Get(text), infoAnchor.Get(), anim);
}

void TutorialController::Freeze() {
    GetClock().SetTimeScale(0);
    // Real time, because game time stands still from here on and Update has to measure the delay.
    hints.hookShowTime = GetClock().realTime;
}

void TutorialController::GoOn() {
    HandController::Instance().Close();
    // Back to the speed of this game, which need not be 1.
    GetClock().SetTimeScale(gameScreen->game->timeScale);
}

// --- On the way -------------------------------------------------------------------------------------------

void TutorialController::OnGameTriggerEnter(const TriggerEntity& trigger) {
    const std::string& tag = trigger.triggerTag;
    if (tag == "longJumpHint") hints.longJumpEnterTime = GetClock().realTime;
    if (tag == "edgeSpikes") hints.diedAtEdgeSpikes = true;
    if (tag == "longJumpSpikes") hints.diedAtLongJumpSpikes = true;
    // The tags above are noted even after the hook has been taught; the two hints below end with
    // hookShown, which is set at hookEnd. Until then a new try can show the first one again.
    if (hints.hookShown) return;
    // Whoever already hangs on the hook needs no hint to grab it.
    if (tag == "hookStart" && !gameScreen->Character->hooked) {
        ShowHand("tutorial_hold_to_swing", HandAnim::HOLD);
        Freeze();
        hints.waitingForJumpUnlock = true;
    }
    if (tag == "hookEnd") {
        ShowHand("tutorial_release_to_jump_off", HandAnim::RELEASE);
        Freeze();
        hints.waitingForUnhook = hints.hookShown = true;
    }
}

void TutorialController::OnGameTriggerStay(const TriggerEntity& trigger) {
    const CharacterEntity& character = *gameScreen->Character;
    // The hint is for a player who is still standing in the zone three seconds after entering it,
    // and it comes once per level start.
    if (trigger.triggerTag == "longJumpHint" && stood && !hints.longJumpShown &&
        GetClock().realTime - hints.longJumpEnterTime >= LONG_JUMP_HINT_DELAY) {
        hints.longJumpShown = true;
        ShowHand("tutorial_hold_to_jump_higher", HandAnim::HOLD);
    }
    if (trigger.triggerTag == "grabberFailHint" && character.direction == -1 && stood &&
        !hints.grabberFailDisabled) {
        // Stay is reported again and again while the character is inside, so this holds the hint
        // back until OnGameTriggerExit clears it.
        hints.grabberFailDisabled = true;
        auto showButton = [](bool) { Dialogs::Get<GameUI>().ShowHintRestartButton(); };
        // The first time a dialog explains, and the button appears when it closes; later the
        // button comes at once.
        if (std::exchange(hints.grabberFailShown, true)) {
            showButton(true);
        } else {
            DialogController::Instance().Open(Localization::Get("tutorial_grabber_fail"), showButton);
        }
    }
}

void TutorialController::OnGameTriggerExit(const TriggerEntity& trigger) {
    if (trigger.triggerTag == "longJumpHint") HandController::Instance().Close();
    if (trigger.triggerTag == "grabberFailHint") hints.grabberFailDisabled = false;
}

void TutorialController::Update() {
    if (!Enabled) return;
    stood = gameScreen->Character && gameScreen->Character->onGround;
    bool isWaiting = hints.waitingForJumpUnlock || hints.waitingForHook || hints.waitingForUnhook;
    // The short delay keeps a press or release made just as time stopped from answering a hint the
    // player hasn't seen yet.
    if (!isWaiting || GetClock().realTime - hints.hookShowTime <= HOOK_HINT_DELAY) return;
    gameScreen->input->ProcessInput();  // no step does, while time stands still
    bool isPressed = gameScreen->input->State.jump;
    if (hints.waitingForJumpUnlock) {
        // The button must first be let go, so that one still held from an earlier jump doesn't
        // count. Then the jump is unlocked, and the next press sets time going again.
        if (isPressed) return;
        hints.waitingForJumpUnlock = false;
        hints.waitingForHook = true;
        gameScreen->Character->jumpLocked = false;
    } else if (hints.waitingForHook) {
        if (!isPressed) return;
        hints.waitingForHook = false;
        // The press that has just been read is the one that should grab the hook, so time resumes
        // while it is held.
        GoOn();
    } else if (!isPressed) {
        hints.waitingForUnhook = false;
        GoOn();
    }
}

// --- From lesson to lesson --------------------------------------------------------------------------------

void TutorialController::SetLevelsComplete(int count) {
    UserTutorial& tutorial = Session().User->tutorial;
    tutorial.levelsComplete = count;
    std::string event = Analytics::EVENT_TUTORIAL_LEVEL_COMPLETE;
    // The event's name must contain "{0}", which gives way to the count; without it replace would
    // throw.
    Analytics::LogEvent(event.replace(event.find("{0}"), 3, std::to_string(count)));
    // Skipping passes the full count and so completes the tutorial here too.
    if (count == int(GetCatalogues().levels.tutorialLevels.size())) {
        tutorial.complete = true;
        Analytics::LogEvent(Analytics::EVENT_TUTORIAL_COMPLETE);
    }
    LocalData::Instance().lessonsComplete = count;
    LocalData::Save();
    UserService::UpdateTutorial(tutorial);
}

void TutorialController::LevelComplete() {
    // Playing an early lesson again takes nothing away: with 4 complete, lesson 0 gives max(4, 1)
    // = 4.
    SetLevelsComplete(std::max(Session().User->tutorial.levelsComplete, Index() + 1));
}

void TutorialController::OpenNext() { Run(OpenNextLevel()); }

Routine TutorialController::OpenNextLevel() {
    co_await NextFrame();
    const StockLevels& levels = GetCatalogues().levels;
    const size_t next = size_t(Index()) + 1;
    if (next < levels.tutorialLevels.size()) {
        GameScreen::Play(levels.tutorialLevels[next], Context::Instance()->origin);
    } else {
        auto goOn = [this](bool) {
            // The player may have left the game screen while the dialog was open; then the menu
            // isn't forced on them.
            if (gameScreen->IsOpen()) Screens::Instance().OpenMenu();
        };
        DialogController::Instance().Open(Localization::Get("tutorial_end"), goOn, false, false);
    }
}

void TutorialController::Skip() {
    // Set before SetLevelsComplete, which saves the local data.
    LocalData::Instance().tutorialSkipped = true;
    SetLevelsComplete(int(GetCatalogues().levels.tutorialLevels.size()));
    Screens::Instance().OpenMenu();
}

}
