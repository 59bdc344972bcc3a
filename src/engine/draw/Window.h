#pragma once

#include "engine/draw/Bitmap.h"

#include <memory>
#include <string>

struct SDL_Window;

namespace engine {

// The game's window with its graphics context; one at a time. With SDL_VIDEODRIVER=offscreen nothing shows, all else
// works the same. Events are read from SDL by whoever handles input.
class Window {
public:
    struct Options {
        std::string title = "Mossgate";
        int width = 540, height = 960;  // in the desktop's units; the drawing surface may have more pixels
        bool resizable = true;
        bool waitForDisplay = true;  // Show() waits for the display's refresh
        bool isHidden = false;       // until somebody has found it a place
    };

    // Throws a std::runtime_error that says in one line what is missing: no display, no OpenGL ES 3.
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    Vec2 PixelSize() const;
    // Pixels for each of the desktop's units, in which mouse positions come.
    float PixelScale() const;
    void Resize(int width, int height);
    void SetTitle(const std::string& title);
    void SetIcon(const Bitmap& picture);
    // False while it is minimised.
    bool IsSeen() const;

    // What was drawn since the last Show().
    Bitmap Read() const;
    // Brings what was drawn to the display.
    void Show();

    SDL_Window* Handle() const { return _window; }

private:
    SDL_Window* _window = nullptr;
    void* _context = nullptr;
};

}  // namespace engine
