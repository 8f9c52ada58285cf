/*
 * Makes stages and puts characters on them at places that the caller gives from the stage's own
 * origin. MoveTo and LookAt both add the height that OnCreate chose, so a character and the camera
 * meet only if both go through the stage.
 */
#include "src/client/render/previews/PreviewStage.h"

#include "engine/content/Template.h"
#include "engine/object/Runtime.h"
#include "engine/object/Scene.h"
#include "engine/physics/Body.h"
#include "src/shared/game/Game.h"

namespace Brastel {

REGISTER_COMPONENT(PreviewStage)

namespace {

constexpr float APART = 200;  // more than any camera here sees

struct StageCounter {
    int made = 0;
};

}

// The first stage lies at 200, the second at 400. Numbers aren't given back, so a new stage never
// takes the height of one destroyed earlier.
void PreviewStage::OnCreate() { height = APART * float(++Runtime::Current().Service<StageCounter>().made); }

PreviewStage& PreviewStage::Make(const Template& source, CameraView& view) {
    auto& stage = *source.Instantiate(view.object->GetScene().Root())->Get<PreviewStage>();
    view.SetCamera(stage.camera.Get());
    return stage;
}

CharacterEntityView& PreviewStage::Add(const std::string& skin) {
    Game& game = *Get<Game>();
    Object* made = game.characterPrefab->Instantiate(*entityContainer);
    auto* character = made->Get<CharacterEntity>();
    // Its place is to come from MoveTo, not from physics.
    made->Get<Body>()->SetSimulated(false);
    character->Initialize(game);
    character->InitializeTransform();
    // Brings it to the stage's height, at its origin, before the view is initialized.
    MoveTo(*character, {});
    auto* view = made->Get<CharacterEntityView>();
    view->Initialize();
    view->SetLayer(RenderLayerNamed("GamePreview"));
    view->SetSkin(skin);
    return *view;
}

void PreviewStage::MoveTo(CharacterEntity& character, Vector2 place) const {
    character.pos = {place.x, height + place.y};
    character.SynchronizeTransform();
}

void PreviewStage::LookAt(float x, float halfHeight) {
    camera->SetHalfHeight(halfHeight);
    camera->object->SetPosition({x, height, 0});
}

}
