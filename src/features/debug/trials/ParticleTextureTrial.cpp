/*
 * Records two particle systems into one small texture and shows it on something else. Play
 * restarts both systems, and Update takes a new picture every few frames while the front one
 * plays. The derived trials differ in OnStart, which puts the shared texture on a sprite or a
 * tiled mesh.
 */
#include "src/features/debug/trials/ParticleTextureTrial.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "src/shared/graphics/GameMeshCreator.h"

namespace Brastel {

REGISTER_COMPONENT(TileTestController)
REGISTER_COMPONENT(FloatingZoneLargeTestController)

void ParticleTextureTrial::OnCreate() {
    for (const Ref<ParticleSystem>& particles : {backParticles, frontParticles})
        particles->object->SetRenderLayer(RenderLayerNamed("Capture"));
}

void ParticleTextureTrial::OnClickPlay() {
    for (const Ref<ParticleSystem>& particles : {backParticles, frontParticles}) {
        particles->StopAndClear();
        // Set between stopping and playing, so the new run starts with it.
        particles->seed = randomSeed ? 0 : fixedSeed;
        particles->Play();
    }
    frame = 0;
}

void ParticleTextureTrial::Update() {
    // Frames are counted only while the particles play. An interval of 4 records frames 0, 4, 8;
    // an interval below 1 counts as 1, which avoids a division by zero.
    if (!frontParticles->IsPlaying() || frame++ % std::max(1, recordInterval) != 0) return;
    Painter& painter = Runtime::Current().Service<Painter>();
    if (painter.CanDraw()) renderTexture->Write(painter.CaptureCamera(*recorder, renderTexture->Size()));
}

void TileTestController::OnStart() {
    // Makes the sprite as tall as the camera's view: with a half height of 2, 256 / 4 is 64 pixels
    // per unit, so 4 units.
    const float pixelsPerUnit = TEXTURE_SIDE / (2 * recorder->HalfHeight());
    spriteRenderer->SetSprite(Sprite::Whole(renderTexture, pixelsPerUnit));
}

void TileTestController::OnClickNextTile() {
    const std::vector<Sprite>& sprites = spriteAtlas->Sprites();
    // This pointer shares ownership of the whole atlas while pointing at one sprite inside it.
    tile->SetSprite(std::shared_ptr<const Sprite>(spriteAtlas, &sprites[shape]));
    shape = (shape + 1) % sprites.size();
}

void FloatingZoneLargeTestController::OnStart() {
    // The height that one picture covers in the world. At a half height of 3 it is 6, so a zone of
    // 48 by 18 shows 8 by 3 copies.
    const float patch = 2 * recorder->HalfHeight();
    GameMeshCreator::CreateSquareMesh(
        Color::White(), {}, zoneSize.x, zoneSize.y, {.tileUVs = true, .uvTiling = {1 / patch, 1 / patch}},
        zone->GetOrMakeMesh());
    zone->SetColorTexture(renderTexture);
}

}
