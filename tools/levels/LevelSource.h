// Levels as texts that a person reads and changes.
//
//     theme christmas                     what the level is: theme, laps, gravity, music, centerCamera ...
//     itemSpawn 31 14                     where races hide what collection events look for
//
//     letters                             what the letters of the map stand for, beside the usual ones
//         u  Button  linkedObjects=gate
//         d  Door    name=gate
//
//     map                                 a level of tiles, drawn with letters
//                    u
//          C    ^        d   F
//         #######################
//
// Further maps follow on the right; `map 4` stands 4 cells higher. The usual letters stand in
// MapLetters.h. `behind`, `front` and `under` are maps of decoration that lie on the map before them; images
// in them lie where their `layer` says. A `name` is how links call an entity.
//
//     layer ground                        a level of objects; indented ones lie in the one above them
//         Terrain at 0 0 paths="0 0, 40 0, 40 -9, 0 -9" CORNER_RADIUS=1
//         Group as lift at 12 2
//             Square at 0 0 scale 4 1 PHYSICS_TYPE=KINEMATIC
//
//     variable FLOAT speed = 2
//
//     script raise the lift               `function` instead is for others to run
//         when COLLISION_ENTER OBJECT_PLAYER() lift
//         if BOOL_LESS($speed, 3)
//         MOVE targetObjects=lift position=(12, 9) duration=2 easing=SINE_IN_OUT
//         REPEAT count=3
//             WAIT duration=0.5
//
// Values are numbers, true and false, "texts", (x, y), #RRGGBBAA, names of objects, [lists, of, them],
// $variables, names of enumerations, and any kind of value with its operands: FLOAT_ADD($speed, 1).
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "src/shared/level/LevelData.h"

namespace Brastel {

// Throws a FormatError that names the line.
std::shared_ptr<LevelData> ReadLevelSource(std::string_view text, const std::string& fileName);

}
