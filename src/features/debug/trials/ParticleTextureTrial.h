// Many particles at the price of a few: two particle systems are drawn into a texture, anew every few frames,
// and what is large shows that texture over and over.
//
//     brastel -trial tile                   on one tile, whose shape can be changed
//     brastel -trial floating_zone_large    all over a large floating zone
//
// Nothing moves before Play is pressed. With a fixed seed it then looks the same each time.
#pragma once

#include "engine/content/SpriteAtlas.h"
#include "engine/renderers/Camera.h"
#include "engine/renderers/MeshRenderer.h"
#include "engine/renderers/ParticleSystem.h"
#include "engine/renderers/SpriteRenderer.h"

namespace Brastel {

class ParticleTextureTrial : public Component {
public:
    void OnClickPlay();
    void OnChangeRandomSeed(bool on) { randomSeed = on; }

    void OnCreate() override;
    void Update() override;

protected:
    static constexpr int TEXTURE_SIDE = 256;  // pixels

    std::shared_ptr<Texture> renderTexture =
        std::make_shared<Texture>(TEXTURE_SIDE, TEXTURE_SIDE, TextureEdge::REPEAT);
    Ref<Camera> recorder;  // sees the particles alone

private:
    DESCRIBED_PRIVATELY(ParticleTextureTrial)

    Ref<ParticleSystem> backParticles, frontParticles;
    int32_t recordInterval = 4;  // frames from one picture to the next
    bool randomSeed = true;
    int32_t fixedSeed = 1;
    int frame = 0;
};
DESCRIBE(
    ParticleTextureTrial, recorder, backParticles, frontParticles, recordInterval, randomSeed, fixedSeed,
    OnClickPlay, OnChangeRandomSeed)

class TileTestController final : public ParticleTextureTrial {
public:
    void OnClickNextTile();

    void OnStart() override;

private:
    DESCRIBED_PRIVATELY(TileTestController)

    Ref<SpriteRenderer> tile, spriteRenderer;  // the second one shows the particles
    std::shared_ptr<SpriteAtlas> spriteAtlas;
    size_t shape = 0;  // of the tile: its place in the atlas
};
DESCRIBE_DERIVED(TileTestController, ParticleTextureTrial, tile, spriteRenderer, spriteAtlas, OnClickNextTile)

class FloatingZoneLargeTestController final : public ParticleTextureTrial {
public:
    void OnStart() override;

private:
    DESCRIBED_PRIVATELY(FloatingZoneLargeTestController)

    Ref<MeshRenderer> zone;
    Vector2 zoneSize{48, 18};
};
DESCRIBE_DERIVED(FloatingZoneLargeTestController, ParticleTextureTrial, zone, zoneSize)

}
