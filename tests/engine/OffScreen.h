// A place to draw in tests: off screen, opened by whoever looks at pixels.
#pragma once

#include <SDL2/SDL.h>

#include <utility>

#include "engine/opengl/Window.h"

namespace Brastel {

inline Window* offScreenWindow = nullptr;

// Null on a machine without OpenGL; tests that look at pixels are skipped there.
inline Window* OffScreenWindow() {
    if (!offScreenWindow) offScreenWindow = Window::Open({.offScreen = true}).release();
    // The driver stays loaded to the end: what it holds would look like leaks without it.
    [[maybe_unused]] static const bool IS_KEPT =
        offScreenWindow && SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
    return offScreenWindow;
}

inline void CloseOffScreenWindow() {
    delete std::exchange(offScreenWindow, nullptr);
    SDL_FlushEvent(SDL_WINDOWEVENT);  // that it has lost the focus isn't for the next suite
}

}
