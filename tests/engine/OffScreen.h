// A place to draw in tests: off screen, opened once for the whole program.
#pragma once

#include "engine/opengl/Window.h"

namespace Brastel {

// Null on a machine without OpenGL; tests that look at pixels are skipped there. It stays open to the end:
// drivers that are unloaded before look like leaks.
inline Window* OffScreenWindow() {
    static Window* const WINDOW = Window::Open({.offScreen = true}).release();
    return WINDOW;
}

}
