/*
 * Adds a scene to a runtime, instantiates the game template under its root and loads a level into
 * it, then spawns or looks up the character to play. Failure surfaces as an exception that names
 * the level, never as a null.
 */
#include "src/shared/game/LoadGame.h"

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

Game& LoadGame(Runtime& runtime, const std::shared_ptr<LevelData>& level) {
    Object& root = runtime.AddScene("game").Root();
    Game& game = *Content::Current().Get<Template>("prefabs/game")->Instantiate(root)->Get<Game>();
    if (!game.Initialize(level)) throw InvalidDataError(level->id + " can't be loaded whole");
    return game;
}

CharacterEntity& FindCharacter(Game& game) {
    CharacterEntity* character =
        game.levelData->ravuLevel ? game.SpawnCharacter() : game.GetEntityWithType<CharacterEntity>();
    if (!character) throw InvalidDataError(game.levelData->id + " has no start");
    return *character;
}

}
