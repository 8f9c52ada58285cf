#include "engine/opengl/Window.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>

#include <string>

#include "engine/base/Log.h"
#include "engine/draw/Display.h"
#include "engine/opengl/Graphics.h"

namespace Brastel {

namespace {
Window* currentWindow = nullptr;
}

struct Window::Parts {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool offScreen = false;
    std::unique_ptr<Graphics> graphics;

    ~Parts() {
        graphics = nullptr;
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    bool Start(const char* driver) {
        if (driver) SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
        std::string found = SDL_GetCurrentVideoDriver();
        offScreen = found == "offscreen";
        if (found != "dummy") return true;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        SDL_SetError("the system offers only a dummy driver");
        return false;
    }

    bool Open(const WindowSettings& settings) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
        if (settings.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
        window = SDL_CreateWindow(
            settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.size.x,
            settings.size.y, flags);
        context = window ? SDL_GL_CreateContext(window) : nullptr;
        return context != nullptr;
    }
};

std::unique_ptr<Window> Window::Open(const WindowSettings& settings) {
    if (currentWindow) {
        Log::Error("there is a window already");
        return nullptr;
    }
    std::unique_ptr<Window> window(new Window);
    window->parts = std::make_unique<Parts>();
    Parts& parts = *window->parts;
    if (!(!settings.offScreen && parts.Start(nullptr)) && !parts.Start("offscreen")) {
        Log::Warning(std::string("there is no display: ") + SDL_GetError());
        return nullptr;
    }
    if (!parts.Open(settings)) {
        Log::Warning(std::string("no window with OpenGL ES 3 can be opened: ") + SDL_GetError());
        return nullptr;
    }
    try {
        parts.graphics = std::make_unique<Graphics>();
    } catch (...) {
        Log::Error("graphics could not be initialized: " + Log::CurrentException());
        return nullptr;
    }
    if (!settings.offScreen) {
        Log::Info(
            std::string("drawing with ") + reinterpret_cast<const char*>(glGetString(GL_RENDERER)) +
            (parts.offScreen ? ", off screen" : ""));
    }
    currentWindow = window.get();
    Display::SetSize(settings.size);
    window->SetVerticalSync(true);
    return window;
}

Window::~Window() {
    if (currentWindow == this) currentWindow = nullptr;
}

Window* Window::Current() { return currentWindow; }

void Window::ShowMessage(const std::string& text) {
    if (SDL_ShowSimpleMessageBox(
            SDL_MESSAGEBOX_ERROR, WindowSettings().title.c_str(), text.c_str(), nullptr) != 0)
        Log::Warning(std::string("no message can be shown: ") + SDL_GetError());
}

bool Window::IsOffScreen() const { return parts->offScreen; }
bool Window::IsShown() const {
    return !(SDL_GetWindowFlags(parts->window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
}

void Window::SetVerticalSync(bool value) {
    // Late frames are shown at once where the driver can do that.
    if (!value || SDL_GL_SetSwapInterval(-1) != 0) SDL_GL_SetSwapInterval(value ? 1 : 0);
}

int Window::RefreshRate() const {
    SDL_DisplayMode mode;
    int display = SDL_GetWindowDisplayIndex(parts->window);
    bool known = display >= 0 && SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0;
    return known ? mode.refresh_rate : 60;
}

Vector2Int Window::PixelSize() const {
    Vector2Int size;
    SDL_GL_GetDrawableSize(parts->window, &size.x, &size.y);
    return size;
}

void Window::Present() { SDL_GL_SwapWindow(parts->window); }

}
