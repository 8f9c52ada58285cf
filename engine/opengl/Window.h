// The window and its graphics. A program has at most one; without one everything but drawing goes on.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Vector.h"

namespace Brastel {

struct Picture;

struct WindowSettings {
    std::string title = "Brastel";
    Vector2Int size{1280, 720};  // none: most of the display; it never gets larger than that
    bool fullScreen = false;
    bool offScreen = false;  // draws to memory only: tests, captures, machines without a display
};

class Window {
public:
    // Null when there is no display, window or graphics; the log says what is missing. It is off screen only
    // when the settings or the variable SDL_VIDEODRIVER ask for that.
    static std::unique_ptr<Window> Open(const WindowSettings& settings);
    ~Window();
    Window(const Window&) = delete;

    static Window* Current();  // null while there is no window
    static bool HasDisplay();

    // A message of the system's own, for when nothing can be drawn. Waits until it is read.
    static void ShowMessage(const std::string& text);

    bool IsOffScreen() const;
    bool IsShown() const;  // neither hidden nor minimised
    void Raise();          // shown, over all others
    void SetIcon(const Picture& picture);
    bool IsFullScreen() const;
    void SetFullScreen(bool value);
    Vector2Int Size() const;  // as the settings take it
    void SetVerticalSync(bool value);
    Vector2Int PixelSize() const;
    int RefreshRate() const;  // of its display, in frames a second
    void Present();           // shows what was drawn; the painter calls it

private:
    Window() = default;
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}
