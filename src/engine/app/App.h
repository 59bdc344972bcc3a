#pragma once

#include "engine/app/WindowPlace.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Window.h"
#include "engine/draw/WindowPicture.h"
#include "engine/scene/Scene.h"

#include <memory>
#include <optional>

namespace engine {

// The window, the scene in it, and the loop that drives both.
class App : public base::Object {
public:
    struct Options {
        int width = 540, height = 960;  // of the window, in the desktop's units
        bool isKept = false;            // or where and how large the player has left it, and at first as it suits
        // Time moves only by Step(), exactly, and only Shot() draws: an hour of play takes as long as it computes.
        bool simulated = false;
    };
    explicit App(const Options& options);
    // In simulated time, in a window that stays open after it: for tests.
    explicit App(Window& window);
    ~App() override;

    // Until the player closes the window or Application::Quit().
    void Run();
    // One frame. In simulated time it takes exactly so long; `seconds` may then be anything.
    void Step(double seconds);
    void Resize(int width, int height);
    // What the screen shows now.
    Bitmap Shot();

private:
    void Begin();
    void ShowIcon();
    void Draw();
    void Render();

    bool _simulated, _draws;
    std::unique_ptr<Window> _ownWindow;
    Window* _window;
    std::optional<WindowPlace> _place;
    std::unique_ptr<Renderer> _renderer;  // made for the first picture
    WindowPicture _picture;
    Scene _scene;
};

}  // namespace engine
