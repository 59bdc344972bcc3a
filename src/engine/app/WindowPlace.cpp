/*
 * Brings a window back to where it was in an earlier run. The constructor reads the place from a
 * JSON file, Open() puts the window there and shows it, Follow() watches where it comes to rest,
 * and Save() writes the file. They share _kept, which holds the last place the window had while
 * neither maximised, minimised nor full screen, and apart from that whether it was maximised.
 */
#include "engine/app/WindowPlace.h"

#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/draw/Window.h"

#include <SDL2/SDL.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace engine {

DESCRIBE(WindowPlace::Place, FIELD(x), FIELD(y), FIELD(width), FIELD(height), FIELD(isMaximised));

namespace {

constexpr float firstShare = 0.85f;  // of the desktop's height

struct Frame {
    int top = 0, left = 0, bottom = 0, right = 0;
};
constexpr Frame usualFrame{.top = 40};

// The desktop tells it a moment after the window has appeared, if it gives it one.
Frame FrameOf(const Window& window) {
    Frame frame;
    // Waits a tenth of a second at most. A window without a title bar uses all of it and gets a
    // frame of zeros.
    for (int tries = 0; tries < 10 && frame.top == 0; tries++) {
        SDL_Delay(10);
        SDL_PumpEvents();
        SDL_GetWindowBordersSize(window.Handle(), &frame.top, &frame.left, &frame.bottom, &frame.right);
    }
    return frame;
}

// Also if the desktop has made it so, which tells nobody.
bool IsFullScreen(const Window& window) {
    SDL_Rect display;
    if (SDL_GetDisplayBounds(std::max(0, SDL_GetWindowDisplayIndex(window.Handle())), &display) != 0) return false;
    int width = 0, height = 0;
    SDL_GetWindowSize(window.Handle(), &width, &height);
    return width >= display.w && height >= display.h;
}

// It has a size and place of its own, to which it comes back.
bool IsFree(const Window& window) {
    return !(SDL_GetWindowFlags(window.Handle()) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_MINIMIZED)) &&
           !IsFullScreen(window);
}

// As near to there, and as large, as its frame may be on that display.
void Put(const Window& window, SDL_Rect place, const Frame& frame) {
    SDL_Rect free;
    if (SDL_GetDisplayUsableBounds(std::max(0, SDL_GetRectDisplayIndex(&place)), &free) != 0) return;
    // SDL's position and size leave out the frame, so the room for the inside is smaller. With
    // 1040 usable lines and a title bar of 40, a height of 1020 becomes 1000, and y becomes 40.
    // Limiting the size first also keeps the bounds of the clamps in order.
    free = {free.x + frame.left, free.y + frame.top, free.w - frame.left - frame.right,
            free.h - frame.top - frame.bottom};
    if (free.w <= 0 || free.h <= 0) return;
    place.w = std::min(place.w, free.w);
    place.h = std::min(place.h, free.h);
    SDL_SetWindowSize(window.Handle(), place.w, place.h);
    SDL_SetWindowPosition(window.Handle(), std::clamp(place.x, free.x, free.x + free.w - place.w),
                          std::clamp(place.y, free.y, free.y + free.h - place.h));
}

}  // namespace

WindowPlace::WindowPlace(std::filesystem::path file) : _file(std::move(file)) {
    const auto text = base::ReadFile(_file);
    if (!text) return;
    try {
        base::FromJson(base::ParseJson(*text, _file.string()), _kept);
    } catch (const std::exception& error) {
        base::LogWarning("the window's place is forgotten: {}", error.what());
        // Nothing half read may stay; an empty place makes Open() choose one.
        _kept = {};
    }
}

WindowPlace::Place WindowPlace::Now(const Window& window) {
    Place place;
    SDL_GetWindowPosition(window.Handle(), &place.x, &place.y);
    SDL_GetWindowSize(window.Handle(), &place.width, &place.height);
    return place;
}

void WindowPlace::Open(Window& window) {
    SDL_Rect desktop{};
    SDL_GetDisplayUsableBounds(0, &desktop);
    Place place = _kept;
    // With no kept size the window keeps its proportions: 540 by 960 on a usable desktop of 1920
    // by 1040 becomes 497 by 884, at 711, 98.
    if (place.width <= 0 || place.height <= 0) {
        const Place asked = Now(window);
        place.height = int(float(desktop.h) * firstShare);
        place.width = place.height * asked.width / asked.height;
        place.x = desktop.x + (desktop.w - place.width) / 2;
        place.y = desktop.y + (desktop.h - place.height + usualFrame.top) / 2;
    }
    // First with a guessed frame, so that the window appears about where it belongs, then with the
    // real one, which is known only once it is shown. Maximising comes last, so that the window
    // has this place to return to.
    Put(window, {place.x, place.y, place.width, place.height}, usualFrame);
    SDL_ShowWindow(window.Handle());
    Put(window, {place.x, place.y, place.width, place.height}, FrameOf(window));
    if (_kept.isMaximised) SDL_MaximizeWindow(window.Handle());
}

void WindowPlace::Follow(const Window& window) {
    constexpr double rest = 0.5;  // seconds; on its way to its largest size, too, it is not maximised yet
    if (!IsFree(window)) {
        _seen = {};
        return;
    }
    const Place now = Now(window);
    // A place counts only after half a second without change, so those passed through while
    // dragging are not kept.
    if (now != _seen) {
        _seen = now;
        _seenSince = base::Clock::Stopwatch();
    } else if (base::Clock::Stopwatch() - _seenSince > rest) {
        _kept = now;
    }
}

void WindowPlace::Save(const Window& window) {
    const Uint32 flags = SDL_GetWindowFlags(window.Handle());
    // A window that is not free leaves the place that Follow() kept. A minimised one does not tell
    // whether it was maximised, so the earlier answer stands.
    if (IsFree(window)) _kept = Now(window);
    if (!(flags & SDL_WINDOW_MINIMIZED)) _kept.isMaximised = flags & SDL_WINDOW_MAXIMIZED;
    base::Guard([&] { base::WriteJson(_file, base::ToJson(base::TypeOf<Place>(), &_kept)); });
}

}  // namespace engine
