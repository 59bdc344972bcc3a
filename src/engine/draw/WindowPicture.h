#pragma once

#include "engine/draw/RenderTarget.h"
#include "engine/draw/Renderer.h"

#include <optional>

namespace engine {

// Brings a frame into the window: directly, or for a weak device by way of a smaller picture, which is stretched.
class WindowPicture {
public:
    // `mostLines` is the greatest height in pixels that is drawn; 0: that of the window.
    void Render(Renderer& renderer, Vec2 window, int mostLines);

private:
    std::optional<RenderTarget> _smaller;
};

}  // namespace engine
