// The entities of a game, by their ids and cells.
#include <algorithm>

#include "src/shared/game/GameParts.h"

namespace Brastel {

Entity* Game::FindEntity(int32_t id) const {
    auto found = std::ranges::find(entities, id, &Entity::id);
    return found == entities.end() ? nullptr : *found;
}

// Skips ids that entities already hold, so none is given out twice: with 5 stored and 5 and 6
// taken it returns 7, and the counter moves on past 7.
int32_t Game::GetNextEntityId() {
    int32_t id = parts->nextEntityId;
    while (FindEntity(id)) id = FollowingId(id);
    parts->nextEntityId = FollowingId(id);
    return id;
}

Entity* Game::GetTileEntity(Vector2Int cell) const {
    auto found = std::ranges::find(entities, cell, &Entity::gridPos);
    return found == entities.end() ? nullptr : *found;
}

Entity* Game::AddTileEntity(const Tile& tile, Vector2Int cell, std::shared_ptr<const ObjectTileData> data) {
    Entity* entity = MakeTileEntity(tile, cell, std::move(data));
    entity->Initialize(*this);
    entity->InitializeTransform();
    return entity;
}

bool Game::RemoveTileEntity(Vector2Int cell) {
    Entity* entity = GetTileEntity(cell);
    if (entity) DestroyEntity(*entity);
    return entity != nullptr;
}

void Game::DestroyEntity(Entity& entity) {
    // It leaves the list before its object goes, so that lookups by id or cell can't find it any
    // more.
    std::erase(entities, &entity);
    DestroyTemplate(entity);
}

void Game::DestroyTemplate(Entity& entity) {
    Object* made = entity.object;
    // Climbs to the child of entityContainer above the entity. If the container isn't among its
    // ancestors, just the entity's own object is destroyed.
    for (Object* o = made; o->Parent(); o = o->Parent()) {
        if (o->Parent() == entityContainer.Get()) made = o;  // the root of its template
    }
    made->Destroy();
}

}
