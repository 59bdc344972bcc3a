/*
 * Texts go through SDL while its video subsystem runs, and through a string of this process
 * otherwise; SetText() fills that string in both cases.
 */
#include "engine/app/Clipboard.h"

#include <SDL2/SDL.h>

#include <memory>

namespace engine {

static std::string own;

std::string Clipboard::Text() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return own;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void Clipboard::SetText(const std::string& text) {
    own = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

}  // namespace engine
