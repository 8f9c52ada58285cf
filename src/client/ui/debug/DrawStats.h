// What drawing the last frame has cost, as developers read it.
#pragma once

#include <string>

#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"

namespace Brastel {

// "SP: 12 DC: 14 VC: 1437": changes of state, draw calls, vertices.
inline std::string DrawStats() {
    const DrawCounts& counts = Runtime::Current().Service<Painter>().Counts();
    return "SP: " + std::to_string(counts.stateChanges) + " DC: " + std::to_string(counts.drawCalls) +
           " VC: " + std::to_string(counts.vertices);
}

}
