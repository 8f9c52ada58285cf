/*
 * Gives the author of a level, who plays it from the editor, figures about the running replay and
 * tools to move about. Open shows them for that origin only. Update refreshes the figures at
 * intervals, and ShowInfo measures growth against the size it saw last. The buttons change a mode
 * and then call ShowTools, which redraws both tools from the current modes.
 */
#include "src/features/match/hud/AuthorTools.h"

#include "engine/data/NumberText.h"
#include "engine/object/Runtime.h"
#include "src/client/local/LocalData.h"
#include "src/client/render/FreeCamera.h"
#include "src/client/render/GameCamera.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/widgets/PointerHandlerZone.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/FreeCameraZone.h"
#include "src/shared/core/Colors.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(AuthorTools)

void AuthorTools::OnCreate() {
    // The overlay is active only while teleporting is on, so presses reach Teleport in that mode
    // alone.
    editorTeleportOverlayGo->Get<PointerHandlerZone>()->onPointerHandlerDown.Add(
        this, [this](PointerEvent& event) { Teleport(event.position); });
}

void AuthorTools::Open() {
    const bool isAuthor = Context::Instance()->origin == ContextOrigin::EDITOR;
    editorInfoGo->SetActive(isAuthor);
    editorInfoLabel->SetText("");
    editorToolsGo->SetActive(isAuthor);
    editorTeleportOverlayGo->SetActive(false);
    freeCameraTutorialAnimController->object->SetActive(false);
    if (isAuthor) ShowTools();
}

// Set back together: a size left from an earlier run would make the growth of a new, shorter one
// negative.
void AuthorTools::ResetState() {
    lastReplaySize = 0;
    lastInfoTime = 0;
}

void AuthorTools::Update() {
    // Measured in real time, so the interval does not depend on the speed of the game.
    const bool isDue = GetClock().realTime > lastInfoTime + INFO_DELAY;
    if (editorInfoGo->IsActive() && GameScreen::Instance().Running && isDue) ShowInfo();
}

void AuthorTools::ShowInfo() {
    const GameScreen& screen = GameScreen::Instance();
    const int64_t size = screen.runs.ReplaySize(), limit = Session().ServerConstants->maxReplaySize;
    // From 10000 to 10600 bytes gives 1200 a second. With a limit of 100000, 89400 / 1200 leaves
    // 74 seconds, as whole numbers drop the rest. The factor 2 holds only for an INFO_DELAY of
    // half a second.
    const int64_t growth = (size - lastReplaySize) * 2;  // bytes a second, as it looks twice a second
    std::string left = "--";
    // A replay that has not grown keeps the dashes, which also avoids dividing by zero.
    if (growth >= 1) {
        left = StringUtils::GetDurationString(
            TimeSpan::FromSeconds(double((limit - size) / growth)), DurationFormat::ABBREVIATION);
    }
    const double percent = limit > 0 ? double(size) * 100 / double(limit) : 0;
    editorInfoLabel->SetText(
        StringUtils::FormatByteSize(size) + " / " + StringUtils::FormatByteSize(limit) + "\n" +
        StringUtils::FormatByteSize(growth) + "/s\n" + left + " (" + FormatNumber(percent, "0.0") +
        "%)\nScripts: " + std::to_string(screen.game->GetRunningScriptCount()));
    lastReplaySize = size;
    lastInfoTime = GetClock().realTime;
}

// --- The tools --------------------------------------------------------------------------------------------

void AuthorTools::ShowTools() {
    const bool isFree = GameScreen::Instance().gameCamera->free.IsOn();
    const Color selected = GetColors().selectedColor;
    freeCamera->Show(isFree);
    editorFreeCameraImage->SetColor(isFree ? selected : Color::White());
    // Open hides the overlay first, but the mode itself is kept, so teleporting that was left on
    // comes back here.
    editorTeleportOverlayGo->SetActive(isTeleporting);
    editorTeleportImage->SetColor(isTeleporting ? selected : Color::White());
    if (isFree && !LocalData::Instance().freeCameraTutorialShown) Run(ShowFreeCameraTutorial());
}

void AuthorTools::OnClickFreeCamera() {
    FreeCamera& free = GameScreen::Instance().gameCamera->free;
    free.IsOn() ? free.Stop() : free.Start(false);
    ShowTools();
}

Routine AuthorTools::ShowFreeCameraTutorial() {
    // Noted before the wait, so that another call of ShowTools in these three seconds does not
    // start the tutorial again.
    LocalData::Instance().freeCameraTutorialShown = true;
    LocalData::Save();
    freeCameraTutorialAnimController->PlayAnimation("Open");
    co_await RealSeconds(3);
    freeCameraTutorialAnimController->PlayAnimation("Close", true);
}

void AuthorTools::OnClickTeleport() {
    isTeleporting = !isTeleporting;
    ShowTools();
}

void AuthorTools::Teleport(Vector2 screenPosition) {
    GameScreen& screen = GameScreen::Instance();
    CharacterEntity* character = screen.Character.Get();
    if (!character) return;
    // Marks the run as helped, since the author and not the play has moved the character.
    screen.runs.IsHelped = true;
    // A dead character is revived first, so teleporting works after a death too.
    character->Revive();
    character->pos = screen.gameCamera->free.GetWorldPos(screenPosition);
    // Without this the character would carry its old speed into the new place.
    character->SetVelocity({});
    character->SynchronizeTransform();
}

void AuthorTools::OnClickRevive() {
    GameScreen& screen = GameScreen::Instance();
    // Leaves early for a living character, so a needless click does not mark the run as helped.
    if (!screen.Character || !screen.Character->IsDead()) return;
    screen.runs.IsHelped = true;
    screen.Character->Revive();
}

}
