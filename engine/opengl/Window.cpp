/*
 * Opens the one window through SDL with an OpenGL ES 3 context, and passes questions and wishes
 * about it on to SDL. Window::Open first starts a video driver, then makes window and context,
 * then the graphics, and only when all of that worked does the window become the current one. Each
 * step may fail; the unfinished window is then dropped, and the destructor of Parts takes down
 * what was there.
 */
#include "engine/opengl/Window.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cstdlib>
#include <string>

#include "engine/base/Log.h"
#include "engine/draw/Display.h"
#include "engine/files/Picture.h"
#include "engine/opengl/Graphics.h"

namespace Brastel {

namespace {

Window* currentWindow = nullptr;

// SDL itself may end with one of its drivers that show nothing.
bool IsOffScreenWanted() {
    const char* driver = std::getenv("SDL_VIDEODRIVER");
    return driver && std::string_view(driver) == "offscreen";
}

// Of what the system's bars leave free. The window's own frame takes some of the rest.
constexpr float FIRST_SHARE = 0.8f, LARGEST_SHARE = 0.95f;

// Without a wanted size it takes the largest 16:9 area in 0.8 of the free room: 1920 by 1080 gives
// a unit of 96 and so 1536 by 864. A wanted size is only ever shrunk, by one factor for both sides
// so that its shape stays: 2560 by 1440 becomes about 1824 by 1026 there.
Vector2Int FitDisplay(Vector2Int size) {
    SDL_Rect free;
    if (SDL_GetDisplayUsableBounds(0, &free) != 0) return size.x > 0 ? size : WindowSettings().size;
    const Vector2 room{float(free.w), float(free.h)};
    if (size.x <= 0 || size.y <= 0) {
        const float unit = FIRST_SHARE * std::min(room.x / 16, room.y / 9);
        return {int(unit * 16), int(unit * 9)};
    }
    const float share =
        std::min({1.0f, LARGEST_SHARE * room.x / float(size.x), LARGEST_SHARE * room.y / float(size.y)});
    return {int(float(size.x) * share), int(float(size.y) * share)};
}

}

struct Window::Parts {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool offScreen = false;
    std::unique_ptr<Graphics> graphics;

    ~Parts() {
        // Graphics go first, while the context they were made in still exists; the context goes
        // before its window, and the video system last.
        graphics = nullptr;
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    bool Start(const char* driver) {
        // SDL reads the hint while it starts, so it has to be set before.
        if (driver) SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
        std::string found = SDL_GetCurrentVideoDriver();
        offScreen = found == "offscreen";
        // Off screen counts only if it was asked for, by the argument or the variable; a driver
        // that SDL fell back to by itself is refused, and so is "dummy".
        if (offScreen ? driver || IsOffScreenWanted() : found != "dummy") return true;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        // Window::Open logs this text. It is set after the quit, so that nothing there can replace
        // it.
        SDL_SetError("the system offers none");
        return false;
    }

    bool Open(const WindowSettings& settings) {
        // SDL uses these when it creates the window and the context, so they must come before
        // both.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
        const Vector2Int size = offScreen ? settings.size : FitDisplay(settings.size);
        if (settings.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
        window = SDL_CreateWindow(
            settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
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
    if (!parts.Start(settings.offScreen ? "offscreen" : nullptr)) {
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
    // On dense displays the drawable has more pixels than the window's size says, so it is asked
    // for. Off screen the wanted size holds as it is.
    Display::SetSize(parts.offScreen ? settings.size : window->PixelSize());
    // SDL holds the screen saver back by default once video runs; this allows it again.
    SDL_EnableScreenSaver();
    window->SetVerticalSync(true);
    return window;
}

Window::~Window() {
    // This runs before the parts are destroyed, so Current gives null while they go.
    if (currentWindow == this) currentWindow = nullptr;
}

Window* Window::Current() { return currentWindow; }

// Without a window, a temporary Parts starts the video system and shuts it down again at the end
// of the expression.
bool Window::HasDisplay() { return currentWindow || Parts().Start(nullptr); }

void Window::ShowMessage(const std::string& text) {
    Log::Error(text);
    if (SDL_ShowSimpleMessageBox(
            SDL_MESSAGEBOX_ERROR, WindowSettings().title.c_str(), text.c_str(), nullptr) != 0)
        Log::Warning(std::string("no message can be shown: ") + SDL_GetError());
}

bool Window::IsOffScreen() const { return parts->offScreen; }
void Window::Raise() {
    if (SDL_GetWindowFlags(parts->window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(parts->window);
    SDL_RaiseWindow(parts->window);
}

void Window::SetIcon(const Picture& picture) {
    // The surface only borrows the picture's pixels, in rows without gaps. SDL makes its own copy
    // for the icon, so the surface can go at once.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<uint8_t*>(picture.pixels.data()), picture.width, picture.height, 32, picture.width * 4,
        SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(parts->window, surface);
    SDL_FreeSurface(surface);
}

bool Window::IsFullScreen() const {
    return SDL_GetWindowFlags(parts->window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
}
void Window::SetFullScreen(bool value) {
    SDL_SetWindowFullscreen(parts->window, value ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

Vector2Int Window::Size() const {
    Vector2Int size;
    SDL_GetWindowSize(parts->window, &size.x, &size.y);
    return size;
}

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
    // The order matters: mode is filled only if the display is known and the call succeeds. SDL
    // gives a rate of 0 when it doesn't know it, and then 60 is assumed.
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
