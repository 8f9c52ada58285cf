// Keeps rivals out of the player's way: names fade where they would lie over the player or over each other,
// and so does who runs in the very same place.
#pragma once

#include <span>

namespace Brastel {

class CharacterEntity;
class CharacterEntityView;

// Once a frame. `own` is null where nobody plays: then only names give way to each other. So they do with
// `keepsNames`, which tells who is near also when the runners themselves are hidden there.
void KeepRivalsClear(
    const CharacterEntity* own, std::span<CharacterEntityView* const> rivals, bool keepsNames = false);

}
