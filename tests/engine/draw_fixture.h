#pragma once

#include "engine/draw/RenderTarget.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Window.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>

namespace engine {

// The one window of a test program, which nobody sees. It stays open to the end: opening takes long, and the driver's
// own leaks count only once it is unloaded.
inline Window& TestWindow() {
    static Window* window = [] {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        return new Window({.width = 200, .height = 100});
    }();
    return *window;
}

// A camera whose units are pixels.
class DrawTest : public testing::Test {
protected:
    static constexpr int Width = 200, Height = 100;

    explicit DrawTest(int texturesPerDraw = 0) : window(TestWindow()), renderer(texturesPerDraw) {
        camera.projection = Matrix::Orthographic({0, 0, Width, Height});
        camera.clear = Black;
    }

    Bitmap Finish() {
        renderer.End();
        renderer.Render(window.PixelSize());
        return window.Read();
    }

    // A texture of one colour.
    static std::shared_ptr<Texture> Plain(const Color& color, int width = 4, int height = 4) {
        return std::make_shared<Texture>(Bitmap(width, height, color));
    }

    Window& window;
    Renderer renderer;
    CameraView camera;
};

inline void ExpectColor(const Bitmap& image, int x, int y, const Color& wanted, float tolerance = 0.02f) {
    const Color is = image.Get(x, y);
    const auto near = [&](float a, float b) { return std::abs(a - b) <= tolerance; };
    EXPECT_TRUE(near(is.r, wanted.r) && near(is.g, wanted.g) && near(is.b, wanted.b) && near(is.a, wanted.a))
        << "at " << x << ", " << y << ": " << is.r << " " << is.g << " " << is.b << " " << is.a << ", not " << wanted.r
        << " " << wanted.g << " " << wanted.b << " " << wanted.a;
}

inline constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

}  // namespace engine
