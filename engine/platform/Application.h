// The program among others on the device: how it was started, whether the player sees it, when it ends.
//
//     Application::SetArguments(argc, argv);
//     while (!Application::Current().HasQuit()) runtime.RunFrame(frameTimer.Next());
#pragma once

#include <atomic>
#include <string>
#include <string_view>

#include "engine/object/Event.h"

union SDL_Event;

namespace Brastel {

class Application {
public:
    Application();
    ~Application();
    static Application& Current();  // that of the current runtime

    // With true when the program is minimised or hidden, when the device falls asleep and before the program
    // ends: the last moment to write a file. With false when the player is back.
    Event<bool> onPaused;
    // The window has got the keyboard, or lost it. The game runs on either way.
    Event<bool> onFocus;

    bool IsPaused() const { return paused; }

    // Ends the program after this frame. Closing the window does the same.
    void Quit();
    bool HasQuit() const { return quit; }

    // The device slept between the last frame and the one to come.
    void NoteSleep();

    static void SetArguments(int count, const char* const* arguments);
    // Whether the program was started with exactly that argument.
    static bool HasArgument(std::string_view argument);
    // What follows it: "a" after "-server" in "-server a". Empty when it is missing.
    static std::string ArgumentAfter(std::string_view argument);

#ifdef NDEBUG
    static constexpr bool IS_DEBUG_BUILD = false;
#else
    static constexpr bool IS_DEBUG_BUILD = true;
#endif

private:
    void Dispatch();
    void SetPaused(bool value);
    static int Watch(void* self, SDL_Event* event);

    // Reported since the last frame, perhaps by another thread: 1 yes, 0 no, -1 nothing new.
    std::atomic<int> reportedPaused{-1}, reportedFocus{-1};
    std::atomic<bool> reportedQuit{false};
    bool paused = false, quit = false;
};

}
