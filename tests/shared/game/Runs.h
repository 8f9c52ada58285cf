// Long runs that must come out the same everywhere, and how they are compared: one on a level of tiles, one
// on a level of objects. Tests and benchmarks play the same ones.
#pragma once

#include <bit>
#include <memory>
#include <string_view>

#include "engine/base/Error.h"
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/object/Runtime.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/scripts/RavuScriptActions.h"

namespace Brastel::Runs {

// What these runs end with. They change when the rules of the game do; replays and ghosts of players then end
// differently too.
inline constexpr uint64_t TILE_RUN_HASH = 9345769636220239624u, OBJECT_RUN_HASH = 10499181149034305216u;
// The two hashes belong to exactly this number of steps.
inline constexpr int STEPS = 10000;

// Throws for an unknown name, so a renamed tile can't silently leave a gap in the level.
inline const Tile& FindTile(std::string_view name) {
    for (const auto& [id, tile] : GetLevelCatalogue().tiles) {
        if (tile->name == name) return *tile;
    }
    throw ArgumentError("no tile " + std::string(name));
}

inline const RavuPrefab& FindPrefab(std::string_view name) {
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        if (prefab->name == name) return *prefab;
    }
    throw ArgumentError("no template " + std::string(name));
}

// 200 × 50 cells with 100 entities.
inline std::shared_ptr<LevelData> MakeTileLevel() {
    auto level = std::make_shared<LevelData>();
    auto put = [&](std::string_view name, int32_t x, int32_t y) {
        const Tile& tile = FindTile(name);
        // A tile with a prefab becomes an entity with an id; one without is plain terrain or part
        // of a floating zone.
        if (tile.prefab.empty()) {
            (tile.floatingZoneTile.empty() ? level->terrainTiles : level->floatingZoneTiles)
                .Set({x, y}, GenericTileData(tile));
        } else {
            auto id = int32_t(level->objectTiles.Count()) + 1;
            level->objectTiles.Set({x, y}, std::make_shared<ObjectTileData>(tile, id, Vector2()));
        }
    };
    for (int32_t x = 0; x < 200; ++x) {
        // The floor is three cells thick, and the last 10 of every 40 columns have ice on top.
        for (int32_t y = 0; y < 3; ++y) put(y == 2 && x % 40 >= 30 ? "Ice" : "Terrain", x, y);
        put("Terrain", x, 49);
        if (x % 25 == 12) put("Terrain lower right", x, 3);
        if (x % 25 == 13) put("Terrain", x, 3);
        if (x % 25 == 14) put("Terrain lower left", x, 3);
        // Five columns out of 17 get a cell overhead, at a height that changes from column to
        // column: x = 17 to 21 gives y = 17, 18, 19, 20 and 14.
        if (x % 17 < 5) put("Terrain", x, 14 + x % 7);
    }
    for (int32_t y = 3; y < 49; ++y) {
        put("Terrain", 0, y);
        put("Terrain", 199, y);
    }
    put("Character", 5, 3);
    constexpr std::array<std::string_view, 10> PADS{"Double jumper", "Bumper",  "Dasher",     "Hook anchor",
                                                    "Booster",       "Fan",     "Checkpoint", "Grabber",
                                                    "Saw",           "Switcher"};
    // The character counts too, so 99 pads follow. 37 and 184 have no common factor, so x, from 8
    // to 191, repeats only after 184 pads. No cell is used twice, which keeps the ids, taken from
    // the count, distinct.
    for (int32_t n = 0; level->objectTiles.Count() < 100; ++n) {
        std::string_view pad = PADS[size_t(n) % PADS.size()];
        put(pad, 8 + n * 37 % 184, pad == "Saw" ? 40 : 3 + n * 11 % 9);
    }
    return level;
}

// An object of the level's first layer or, with a parent, inside that one.
inline RavuObjectData& AddObject(
    LevelData& level, int32_t id, std::string_view name, Vector2 position, int32_t parentId = 0) {
    auto data = std::make_shared<RavuObjectData>();
    data->id = id;
    data->prefabId = FindPrefab(name).id;
    data->pos = position;
    data->scale = {1, 1};
    data->layerId = level.layers.front()->id;
    // 0 stands for no parent. A parent must be in the level already, because the new id is entered
    // among its children.
    data->parentId = parentId;
    level.objects.Set(id, data);
    (parentId ? level.GetRavuObject(parentId)->childrenIds : level.layers.front()->objectIds).push_back(id);
    return *data;
}

// 2,000 objects: ground, 50 crates that fall, and 30 platforms that scripts move for ever.
inline std::shared_ptr<LevelData> MakeObjectLevel() {
    using enum RavuPrefabPropertyId;
    using Value = RavuPropertyValue;
    std::shared_ptr<LevelData> level = LevelData::NewRavuLevel();
    int32_t nextId = 3;
    auto put = [&](std::string_view name, Vector2 position, PhysicsType physics) -> RavuObjectData& {
        RavuObjectData& data = AddObject(*level, nextId++, name, position);
        data.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(physics)));
        return data;
    };
    level->GetRavuObject(2)->scale = {60, 1};  // the ground
    for (float end : {-88.0f, 88.0f}) put("Square", {end, 22}, PhysicsType::STATIC).scale = {1, 40};
    for (int32_t n = 0; n < 30; ++n) {
        RavuObjectData& platform = put("Square", {-80 + 5.5f * float(n), 9}, PhysicsType::KINEMATIC);
        platform.scale = {5, 1};

        auto script = std::make_shared<RavuScript>();
        script->id = n + 1;
        script->activations.push_back(Create(RavuScriptActivationType::LEVEL_START));
        auto repeat = std::make_shared<RepeatWhileRavuScriptAction>();
        repeat->SetProperty("condition", RavuValue::Bool(true));
        // Up, then down, around y = 9. For n = 4 the platform goes to 11 and then to 7, with 3
        // seconds for each way. The condition is always true, so this repeats without end.
        for (float side : {1.0f, -1.0f}) {
            auto move = std::make_shared<MoveRavuScriptAction>();
            move->SetProperty("targetObjects", RavuValue::ObjectSet({platform.id}));
            move->SetProperty("position", RavuValue::Vector({platform.pos.x, 9 + side * float(1 + n % 3)}));
            move->SetProperty("duration", RavuValue::Float(1 + float(n % 5) * 0.5f));
            repeat->actions.push_back(move);
        }
        script->actions.push_back(repeat);
        level->ravuScripts.Set(script->id, script);
    }
    for (int32_t n = 0; n < 50; ++n) {
        put("Square", {-70 + 2.9f * float(n), 15 + float(n % 9)}, PhysicsType::DYNAMIC).rotation =
            float(n * 13);
    }
    // Fills up with solid figures below everything else. The id gives kind and place: 85, the
    // first one here, is a Square at (-5, -3), and each row holds 180.
    while (level->objects.Count() < 2000) {
        int32_t n = nextId;
        put(n % 2 ? "Square" : "Circle", {float(n % 180) - 90, -3 - float(n / 180)}, PhysicsType::STATIC);
    }
    return level;
}

inline Game& LoadInto(Scene& scene, std::shared_ptr<LevelData> level) {
    Game& game = *Content::Current().Get<Template>("prefabs/game")->Instantiate(scene.Root())->Get<Game>();
    if (!game.Initialize(level)) throw InvalidDataError("the level is broken");
    // A level of tiles brings its character as a tile; a level of objects needs this call.
    if (level->ravuLevel) game.SpawnCharacter();
    return game;
}
inline Game& Load(Runtime& runtime, std::shared_ptr<LevelData> level) {
    return LoadInto(runtime.AddScene("run"), std::move(level));
}

// The order matters: the seed is set after the reset and before the scripts of the level start
// run, so any random numbers they draw are the same in each run.
inline void Start(Game& game) {
    game.ResetState(true);
    game.SetRandomSeed(7);
    game.ProcessLevelStartScriptActivations();
}

// As if recorded: holds and taps of many lengths, to and fro through the level.
inline void Step(Game& game) {
    // Turns round at frames 200, 600, 1000 and so on. Input depends on nothing but game.frame, so
    // a run goes on alike after a snapshot. A character must exist by then.
    if (game.frame % 400 == 200) {
        auto* character = game.GetEntityWithType<CharacterEntity>();
        character->SetDirection(-character->GetDirection());
    }
    // Seven frames in a row share one value, so the button is held for multiples of 7 frames,
    // about two fifths of the time. Frames 0 to 6 give 0 and press it; 7 to 13 give 40503 in the
    // upper half, which leaves 3 when divided by 5, and let it go.
    uint32_t mixed = uint32_t(game.frame / 7) * 2654435761u;
    game.inputState.jump = (mixed >> 16) % 5 < 2;
    game.Step(Game::FIXED_STEP, false);
}

// Everything that a player could see or come to feel, bit by bit.
class Hash {
public:
    // The shift binds tighter than the last ^ and uses the old hash. It brings high bits down,
    // which the multiplication, carrying only upwards, can't do. The order of the values counts.
    void Add(uint64_t value) { hash = (hash ^ value) * 0x100000001B3u ^ hash >> 29; }
    // Takes the bits and not the number, so even 0 and -0 differ.
    void Add(float value) { Add(uint64_t(std::bit_cast<uint32_t>(value))); }
    void Add(Vector2 value) {
        Add(value.x);
        Add(value.y);
    }
    uint64_t hash = 0xCBF29CE484222325u;
};

inline uint64_t HashOf(const Game& game) {
    Hash hash;
    hash.Add(std::bit_cast<uint64_t>(game.time));
    hash.Add(uint64_t(game.logicState));
    hash.Add(uint64_t(game.random.seed));
    for (const Entity* entity : game.entities) {
        hash.Add(entity->pos);
        hash.Add(entity->scale);
        hash.Add(entity->rotation);
        if (auto* character = dynamic_cast<const CharacterEntity*>(entity)) {
            hash.Add(character->velocity);
            hash.Add(character->gravity);
            // The 1 keeps a direction of -1 from becoming a number with all bits set, which would
            // hide the state above it.
            hash.Add(uint64_t(character->logicState) << 8 | uint64_t(character->direction + 1));
        }
    }
    for (const auto& [id, object] : game.ravuObjects) {
        // Objects without a transform have no place to compare.
        if (!object->transform) continue;
        hash.Add(object->transform->Position().XY());
        hash.Add(object->transform->LocalAngle());
    }
    return hash.hash;
}

// What a run from the start comes to.
inline uint64_t Play(Game& game, int steps) {
    Start(game);
    for (int n = 0; n < steps; ++n) Step(game);
    return HashOf(game);
}

}
