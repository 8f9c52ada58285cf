/*
 * Moves a character by hand in each fixed step, so that the trail it wears can be watched and
 * captured. OnStart readies the character, its view and the camera and gathers the trail ids,
 * which ShowTrail needs before it can pick one. FixedUpdate then sets the position, passes it to
 * the transform, renders the view and moves the camera last.
 */
#include "src/features/debug/trials/TrailTestController.h"

#include <cmath>

#include "engine/content/Content.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/physics/Body.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/ViewCapture.h"
#include "src/shared/game/Game.h"

namespace Brastel {

REGISTER_COMPONENT(TrailTestController)

static constexpr std::string_view TRAILS = "prefabs/trails/";

void TrailTestController::OnStart() {
    game->ShowGameBackground("mountains", {}, false);
    // FixedUpdate sets the position itself, so physics must not move the body as well.
    characterEntity->Get<Body>()->SetSimulated(false);
    characterEntity->Initialize(*game);
    characterEntity->InitializeTransform();
    characterEntityView->Initialize();
    characterEntityView->SetSkin("default");
    gameCamera->Target = characterEntity.Get();
    gameCamera->Clamp = false;
    for (const std::string& address : Content::Current().Addresses<Template>()) {
        // What follows the prefix is the id: "prefabs/trails/abc" gives "abc".
        if (address.starts_with(TRAILS)) trailIds.push_back(address.substr(TRAILS.size()));
    }
    ShowTrail(0);
}

void TrailTestController::ShowTrail(int number) {
    const int count = int(trailIds.size());
    // Wraps at both ends: with 5 trails, -1 gives 4 and 5 gives 0.
    trail = (number + count) % count;
    characterEntityView->SetTrail(trailIds[size_t(trail)], "");
    trailLabel->SetText(trailIds[size_t(trail)]);
}

void TrailTestController::FixedUpdate() {
    CharacterEntity& character = *characterEntity;
    character.velocity = {speed, 0};
    character.pos += character.velocity * GetClock().fixedDeltaTime;
    // The height comes straight from the clock and not from adding up steps, so it can't drift: an
    // amplitude of 0.5 keeps it between -0.5 and 0.5.
    character.pos.y = verticalMovement ? amplitude * float(std::sin(GetClock().time * period)) : 0;
    character.SynchronizeTransform();
    characterEntityView->Render();
    const Ref<Trail>& worn = characterEntityView->trail;
    // Looked at in each step, because choosing another trail may put one here that doesn't emit
    // yet.
    if (worn && !worn->Emitting()) {
        worn->SetBurstPreview(true);
        worn->StartTrail();
    }
    // The camera follows x alone, so the waves show as movement within the frame.
    gameCamera->SetPosition({character.pos.x + offset.x, offset.y});
    gameCamera->SetOrthographicSize(orthographicSize);
}

void TrailTestController::OnClickSaveImage() {
    ToastController& toasts = ToastController::Instance();
    const std::string& name = nameInputField->Text();
    // The name becomes part of a path, and a plain one keeps the picture in its folder.
    if (!Files::IsPlainFileName(name)) return toasts.Show("Type a name for the picture");
    const std::string path = Folders::Data() + "/pictures/" + name + ".png";
    try {
        Files::Write(
            path, EncodePng(CaptureView(
                      *gameCamera->camera, maskTransform->OnScreen(), {CAPTURE_WIDTH, CAPTURE_HEIGHT})));
        toasts.Show("Saved", path);
    } catch (const FileError&) {
        toasts.Show("The picture can't be saved", std::current_exception());
    }
}

}
