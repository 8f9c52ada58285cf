/*
 * Hands presses, drags and scrolls on the zone to the free camera, and keeps the game's input
 * disabled from press to release, so that the same finger doesn't steer the character too. Show
 * turns the zone on and off.
 */
#include "src/features/match/hud/FreeCameraZone.h"

#include "src/client/render/GameCamera.h"
#include "src/client/render/GameInput.h"
#include "src/client/ui/widgets/PointerHandlerZone.h"
#include "src/features/match/GameScreen.h"

namespace Brastel {

REGISTER_COMPONENT(FreeCameraZone)

void FreeCameraZone::OnCreate() {
    auto& zone = *Get<PointerHandlerZone>();
    zone.onPointerHandlerDown.Add(this, [](PointerEvent& event) {
        GameScreen::Instance().input->Disabled = true;
        GameScreen::Instance().gameCamera->free.OnPointerDown(event);
    });
    zone.onPointerHandlerUp.Add(this, [](PointerEvent& event) {
        GameScreen::Instance().input->Disabled = false;
        GameScreen::Instance().gameCamera->free.OnPointerUp(event);
    });
    // Drags and scrolls leave the input flag alone: for a finger on the zone the press has already
    // set it.
    zone.onPointerHandlerDrag.Add(
        this, [](PointerEvent& event) { GameScreen::Instance().gameCamera->free.OnDrag(event); });
    zone.onPointerHandlerScroll.Add(
        this, [](PointerEvent& event) { GameScreen::Instance().gameCamera->free.OnScroll(event); });
}

// Fingers that are lifted after it has gone aren't heard, so the character then listens again.
void FreeCameraZone::Show(bool value) {
    object->SetActive(value);
    if (!value) GameScreen::Instance().input->Disabled = false;
}

}
