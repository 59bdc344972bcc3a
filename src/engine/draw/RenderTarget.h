#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// A texture that cameras can draw into.
class RenderTarget {
public:
    RenderTarget(int width, int height);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    const std::shared_ptr<Texture>& Picture() const { return _picture; }
    // What Renderer::Render() drew last.
    Bitmap Read() const;

    unsigned Id() const { return _framebuffer; }  // for the renderer

private:
    std::shared_ptr<Texture> _picture;
    unsigned _framebuffer = 0, _stencil = 0, _window = 0;
};

}  // namespace engine
