/*
 * Gathers what SDL reports about the window and the program's life, and passes it on once a frame.
 * The watch may run on another thread, so it only stores into atomics; the INPUT phase empties
 * them and raises the events on the frame's own thread. Quitting just sets a flag, and the PRESENT
 * phase then raises the pause, so listeners hear of the end while the frame still runs.
 */
#include "engine/platform/Application.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/object/Runtime.h"

namespace Brastel {

namespace {

std::vector<std::string>& Arguments() {
    static std::vector<std::string> arguments;
    return arguments;
}

}

Application::Application() {
    SDL_InitSubSystem(SDL_INIT_EVENTS);  // without a window too: signals that end the program come as events
    SDL_AddEventWatch(Watch, this);
    Runtime& runtime = Runtime::Current();
    runtime.AddPhaseWork(FramePhase::INPUT, [this] { Dispatch(); });
    runtime.AddPhaseWork(FramePhase::PRESENT, [this] {
        if (quit) SetPaused(true);
    });
}

Application::~Application() {
    // The watch goes first, so that no event reaches an object being destroyed.
    SDL_DelEventWatch(Watch, this);
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

Application& Application::Current() { return Runtime::Current().Service<Application>(); }

void Application::Quit() { quit = true; }

// The pause comes before the clock knows of the sleep, so that listeners can tell how long it was.
void Application::NoteSleep() {
    if (paused) return;
    SetPaused(true);
    // Makes the next Dispatch raise the return, unless a newer report replaces it.
    reportedPaused = 0;
}

void Application::Dispatch() {
    SDL_PumpEvents();
    // Reads and clears in one step, so no report is lost in between. Only the last of a frame
    // counts: minimised and restored again raises no pause.
    const int newPaused = reportedPaused.exchange(-1), newFocus = reportedFocus.exchange(-1);
    if (newPaused >= 0) SetPaused(newPaused);
    if (newFocus >= 0) onFocus.Raise(newFocus);
    if (reportedQuit) Quit();
}

void Application::SetPaused(bool value) {
    if (paused == value) return;
    paused = value;
    onPaused.Raise(value);
}

// Mobile systems call this from a thread of their own.
int Application::Watch(void* self, SDL_Event* event) {
    auto& application = *static_cast<Application*>(self);
    // Window events keep their kind in a field of their own. Those numbers are small and don't
    // clash with the event types handled here, so one switch serves both.
    const uint32_t type = event->type == SDL_WINDOWEVENT ? uint32_t(event->window.event) : event->type;
    switch (type) {
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN:
        case SDL_APP_WILLENTERBACKGROUND:
            application.reportedPaused = 1;
            break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED:
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_APP_DIDENTERFOREGROUND:
            application.reportedPaused = 0;
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            application.reportedFocus = 1;
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            application.reportedFocus = 0;
            break;
        case SDL_QUIT:
            application.reportedQuit = true;
            break;
        default:
            break;
    }
    return 0;
}

void Application::SetArguments(int count, const char* const* arguments) {
    // Leaves out the program's name; a count of 0 gives an empty list.
    Arguments().assign(arguments + std::min(count, 1), arguments + count);
}

bool Application::HasArgument(std::string_view argument) {
    return std::ranges::find(Arguments(), argument) != Arguments().end();
}

std::string Application::ArgumentAfter(std::string_view argument) {
    const auto found = std::ranges::find(Arguments(), argument);
    // The distance is 0 when the argument is missing and 1 when it comes last, with nothing after
    // it.
    return std::ranges::distance(found, Arguments().end()) > 1 ? *std::next(found) : "";
}

}
