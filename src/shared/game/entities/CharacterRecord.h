// What a recorded character has done, for the level around it.
//
// In a run the character tells of it while it happens. A recorded one doesn't move by itself: what it did
// shows in how its state has changed from one step to the next. So while a record plays straight on, whoever
// plays it calls these for each of its steps, before the character gets the new state.
#pragma once

namespace Brastel {

class CharacterEntity;
struct CharacterEntityState;

// Tells the scripts of the level.
void Retell(CharacterEntity& character, const CharacterEntityState& from, const CharacterEntityState& to);
// Hits the unit that it has hit, if any.
void HitUnit(CharacterEntity& character, const CharacterEntityState& from, const CharacterEntityState& to);
// Whether a script has turned it in that step. Such a script has found it facing as before, and may go by
// that.
bool IsTurnedByScript(const CharacterEntityState& from, const CharacterEntityState& to);

}
