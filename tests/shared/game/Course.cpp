/*
 * Turns rows of letters into a level and plays it step by step. ReadLevel sorts the tiles into
 * terrain, floating zones and objects. Start makes the game from its prefab, hands it the level
 * and finds the character, and Restart brings both to the point where a test can take over.
 * Changes to the level have to come before Start, because the game is initialized from it there.
 */
#include "tests/shared/game/Course.h"

#include "src/shared/game/PhysicsLayers.h"
#include "tests/shared/game/Runs.h"
#include "tools/levels/MapLetters.h"

namespace Brastel {

namespace {

std::shared_ptr<LevelData> ReadLevel(
    std::initializer_list<std::string_view> rows, const Course::Properties& properties) {
    auto level = std::make_shared<LevelData>();
    int32_t y = int32_t(rows.size()), nextId = 1;
    for (std::string_view row : rows) {
        // Rows are read from the top, so y counts down: of three rows the first is at 2 and the
        // last at 0.
        --y;
        for (int32_t x = 0; x < int32_t(row.size()); ++x) {
            char letter = row[size_t(x)];
            if (letter == ' ') continue;
            const Tile& tile = Runs::FindTile(USUAL_LETTERS.at(letter));
            if (tile.prefab.empty()) {
                auto& layer = tile.floatingZoneTile.empty() ? level->terrainTiles : level->floatingZoneTiles;
                layer.Set({x, y}, GenericTileData(tile));
                continue;
            }
            auto data = std::make_shared<ObjectTileData>(tile, nextId++, Vector2());
            if (auto given = properties.find(letter); given != properties.end()) {
                for (const auto& [name, value] : given->second) data->properties.Set(name, value);
            }
            level->objectTiles.Set({x, y}, data);
        }
    }
    return level;
}

}

Course::Course(
    std::initializer_list<std::string_view> rows, const Properties& properties,
    const std::function<void(LevelData&)>& change) {
    level = ReadLevel(rows, properties);
    if (change) change(*level);
    Start();
}

Course::Course(std::shared_ptr<LevelData> shown) : level(std::move(shown)) { Start(); }

void Course::Start() {
    RegisterLayers();
    Object& root = runtime.AddScene("game").Root();
    game = Content::Current().Get<Template>("prefabs/game")->Instantiate(root)->Get<Game>();
    if (!game->Initialize(level)) throw InvalidDataError("the course is broken");
    game->ResetState(true);
    // In a tile level the character is one of the tiles and exists already; the other kind has to
    // spawn it.
    character = level->ravuLevel ? game->SpawnCharacter() : game->GetEntityWithType<CharacterEntity>();
    Restart();
}

void Course::Restart() {
    game->ResetState(true);
    game->SetRandomSeed(1);
    game->ProcessLevelStartScriptActivations();
    Run(61);
}

void Course::Run(int steps, bool press) {
    for (int n = 0; n < steps; ++n) {
        game->inputState.jump = press;
        game->Step(Game::FIXED_STEP, false);
    }
}

bool Course::RunUntil(const std::function<bool()>& condition, int steps, bool press) {
    // Tested before each step, so a condition that holds already costs no step. The last line
    // covers the final step.
    for (int n = 0; n < steps && !condition(); ++n) Run(1, press);
    return condition();
}

}
