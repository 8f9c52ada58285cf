// The scene around a game, as content/prefabs/game.xml builds it.
#pragma once

#include <memory>

#include "engine/content/Template.h"
#include "engine/object/Ref.h"

namespace Brastel {

// Declared only, as the members below are references to them. Whoever reaches through one has to
// include its header.
class Camera;
class Object;
class SpriteRenderer;
class TileMap;
class TransitionOverlay;

struct GameScenery {
    Ref<Camera> camera;  // that layers with parallax follow
    // Shared ownership: the template lives at least as long as it is held here. Null until the
    // scenery has been filled in.
    std::shared_ptr<Template> characterPrefab;
    Ref<TileMap> underDecorationTilemap, backgroundDecorationTilemap, terrainTilemap, iceTilemap,
        floatingZoneTilemap, foregroundDecorationTilemap;
    Ref<Object> entityContainer, killZoneTransform;
    Ref<Object> mountainsBackground, halloweenBackground, christmasBackground;
    Ref<Object> mountainsEffects, halloweenEffects, christmasEffects;
    Ref<SpriteRenderer> customBackground, plainBackground;
    Ref<TransitionOverlay> transitionOverlay;
};

}
