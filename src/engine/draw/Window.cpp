#include "engine/draw/Window.h"

#include "base/Error.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Uploads.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <algorithm>
#include <utility>

namespace engine {

namespace {

[[noreturn]] void Fail(const std::string& what) {
    const std::string reason = SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw base::Unavailable(what + (reason.empty() ? "" : ": " + reason));
}

bool IsOffscreen() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::string_view(driver) == "offscreen";
}

}  // namespace

Window::Window(const Options& options) {
    if (CurrentWindow() != 0) throw base::BadCall("there is a window already");
    constexpr const char* noDisplay = "no display to open a window on (SDL_VIDEODRIVER=offscreen draws without one)";
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail(noDisplay);
    // SDL falls back to drawing for nobody; who did not ask for that would wait for a window that never comes.
    if (IsOffscreen() && !SDL_GetHint(SDL_HINT_VIDEODRIVER)) {
        SDL_ClearError();
        Fail(noDisplay);
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings the window back counts, too
    SDL_EnableScreenSaver();                              // a match-3 game may be left lying open
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (options.resizable ? SDL_WINDOW_RESIZABLE : 0) |
                         (options.isHidden ? SDL_WINDOW_HIDDEN : 0);
    _window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                               options.height, flags);
    if (!_window) Fail("cannot open a window with OpenGL ES 3");
    SDL_SetWindowMinimumSize(_window, std::min(options.width, 270), std::min(options.height, 480));
    _context = SDL_GL_CreateContext(_window);
    if (!_context) {
        SDL_DestroyWindow(_window);
        Fail("this graphics driver has no OpenGL ES 3");
    }
    SDL_GL_SetSwapInterval(options.waitForDisplay ? 1 : 0);
    SetCurrentWindow(true);
    Uploads::Open();
}

Window::~Window() {
    Uploads::Close();
    SetCurrentWindow(false);
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vec2 Window::PixelSize() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(_window, &width, &height);
    return {float(width), float(height)};
}

float Window::PixelScale() const {
    int width = 0, height = 0;
    SDL_GetWindowSize(_window, &width, &height);
    return width > 0 ? PixelSize().x / float(width) : 1.0f;
}

void Window::Resize(int width, int height) {
    if (!IsOffscreen()) return SDL_SetWindowSize(_window, width, height);
    // That driver's surfaces keep their size, so the context moves to a new one.
    SDL_Window* other = SDL_CreateWindow(SDL_GetWindowTitle(_window), 0, 0, width, height, SDL_WINDOW_OPENGL);
    if (!other) throw base::Unavailable(std::string("cannot draw in this size: ") + SDL_GetError());
    SDL_GL_MakeCurrent(other, _context);
    SDL_DestroyWindow(std::exchange(_window, other));
}

void Window::SetTitle(const std::string& title) { SDL_SetWindowTitle(_window, title.c_str()); }

void Window::SetIcon(const Bitmap& picture) {
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32, SDL_PIXELFORMAT_RGBA32);
    if (!icon) return;
    for (int y = 0; y < picture.height; y++) {
        auto* row = static_cast<Uint8*>(icon->pixels) + (picture.height - 1 - y) * icon->pitch;
        for (int x = 0; x < picture.width; x++) {
            const Color color = picture.Get(x, y);
            for (const float part : {color.r, color.g, color.b, color.a}) *row++ = Uint8(part * 255 + 0.5f);
        }
    }
    SDL_SetWindowIcon(_window, icon);
    SDL_FreeSurface(icon);
}

bool Window::IsSeen() const { return !(SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED); }

Bitmap Window::Read() const {
    const Vec2 size = PixelSize();
    Bitmap image(int(size.x), int(size.y));
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    // A window has nothing behind it, whatever the last blending left in its opacity.
    for (std::size_t i = 3; i < image.pixels.size(); i += 4) image.pixels[i] = 255;
    return image;
}

void Window::Show() {
    SDL_GL_SwapWindow(_window);
    // Without a display nothing holds the game back, and the driver would pile up dozens of frames that it has yet to
    // draw.
    if (IsOffscreen()) glFinish();
}

}  // namespace engine
