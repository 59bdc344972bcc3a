/*
 * Draws a frame straight into the window while that is low enough, and otherwise into a kept
 * smaller target that is stretched over it.
 */
#include "engine/draw/WindowPicture.h"

#include "engine/draw/Graphics.h"

#include <GLES3/gl3.h>

namespace engine {

void WindowPicture::Render(Renderer& renderer, Vec2 window, int mostLines) {
    if (mostLines <= 0 || int(window.y) <= mostLines) {
        _smaller.reset();
        ClearWindow();
        return renderer.Render(window);
    }
    // Keeps the window's proportions: 1080 by 1920 with 960 lines gives 1080 * 960 / 1920 = 540
    // columns.
    const int height = mostLines, width = std::max(1, int(window.x) * height / int(window.y));
    const Vec2 size{float(width), float(height)};
    if (!_smaller || _smaller->Picture()->Size() != size) _smaller.emplace(width, height);
    DrawWindowInto(_smaller->Id());
    ClearWindow();
    renderer.Render(size);
    DrawWindowInto(0);
    BindFramebuffer(0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _smaller->Id());
    glBlitFramebuffer(0, 0, width, height, 0, 0, int(window.x), int(window.y), GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

}  // namespace engine
