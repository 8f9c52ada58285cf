#include "src/features/debug/trials/TrailTestController.h"

#include <cmath>

#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/physics/Body.h"
#include "src/client/ui/ToastController.h"
#include "src/features/editor/ViewCapture.h"
#include "src/shared/game/Game.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

REGISTER_COMPONENT(TrailTestController)

void TrailTestController::OnStart() {
    game->ShowGameBackground("mountains", {}, false);
    characterEntity->Get<Body>()->SetSimulated(false);
    characterEntity->Initialize(*game);
    characterEntity->InitializeTransform();
    characterEntityView->Initialize();
    characterEntityView->SetSkin("default");
    gameCamera->Target = characterEntity.Get();
    gameCamera->Clamp = false;
    ShowTrail(0);
}

void TrailTestController::ShowTrail(int number) {
    const std::vector<Blueprint>& trails = GetCatalogues().blueprints;
    trail = (number + int(trails.size())) % int(trails.size());
    characterEntityView->SetTrail(trails[size_t(trail)].id, "");
    trailLabel->SetText(trails[size_t(trail)].id);
}

void TrailTestController::FixedUpdate() {
    CharacterEntity& character = *characterEntity;
    character.velocity = {speed, 0};
    character.pos += character.velocity * GetClock().fixedDeltaTime;
    character.pos.y = verticalMovement ? amplitude * float(std::sin(GetClock().time * period)) : 0;
    character.SynchronizeTransform();
    characterEntityView->Render();
    const Ref<Trail>& worn = characterEntityView->trail;
    if (worn && !worn->Emitting()) {
        worn->SetBurstPreview(true);
        worn->StartTrail();
    }
    gameCamera->SetPosition({character.pos.x + offset.x, offset.y});
    gameCamera->SetOrthographicSize(orthographicSize);
}

void TrailTestController::OnClickSaveImage() {
    ToastController& toasts = ToastController::Instance();
    const std::string& name = nameInputField->Text();
    if (!Files::IsPlainFileName(name)) return toasts.Show("Type a name for the picture");
    const std::string path = Folders::Data() + "/pictures/" + name + ".png";
    try {
        Files::Write(path, EncodePng(CaptureView(*gameCamera->camera, maskTransform->OnScreen(),
                                                 {CAPTURE_WIDTH, CAPTURE_HEIGHT})));
        toasts.Show("Saved", path);
    } catch (const FileError&) {
        toasts.Show("The picture can't be saved", std::current_exception());
    }
}

}
