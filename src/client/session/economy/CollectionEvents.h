// Events that hide something in races for their shop. Races do so only for players who have a record of the
// event, so everybody gets theirs on the way to the menu: nobody has to find the shop first.
#pragma once

#include <functional>
#include <memory>

namespace Brastel {

struct GameEvent;

// Gets the records that are missing. Quietly: what fails is tried again with the next menu.
void TakePartInEvents();
// Covers the screen until the record is there.
void TakePart(const std::shared_ptr<GameEvent>& event, std::function<void()> then);

}
