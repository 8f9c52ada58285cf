/*
 * Uses the system's clipboard through SDL while video is running, and a string of its own
 * otherwise.
 */
#include "engine/platform/Clipboard.h"

#include <SDL2/SDL.h>

namespace Brastel::Clipboard {

namespace {

std::string& Own() {
    static std::string text;
    return text;
}

}

std::string Get() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return Own();
    char* text = SDL_GetClipboardText();
    std::string copied = text ? text : "";
    // SDL hands over a copy that the caller must free.
    SDL_free(text);
    return copied;
}

void Set(const std::string& text) {
    Own() = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

}
