/*
 * Makes a framebuffer that draws into a texture, with a depth and stencil buffer of the same size
 * beside it, and reads its pixels back. Both the constructor and Read() leave the default
 * framebuffer bound.
 */
#include "engine/draw/RenderTarget.h"

#include "base/Error.h"
#include "engine/draw/Graphics.h"

#include <GLES3/gl3.h>

namespace engine {

RenderTarget::RenderTarget(int width, int height)
    : _picture(std::make_shared<Texture>(Bitmap(width, height))), _window(CurrentWindow()) {
    glGenRenderbuffers(1, &_stencil);
    glBindRenderbuffer(GL_RENDERBUFFER, _stencil);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _picture->Id(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, _stencil);
    const bool usable = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    if (!usable) throw base::Unavailable("the graphics driver cannot draw into a texture of this size");
}

RenderTarget::~RenderTarget() {
    // A framebuffer's name means something only in the context that made it, so the window noted
    // at construction goes along.
    LetGo(GraphicsKind::Framebuffer, _framebuffer, _window);
    LetGo(GraphicsKind::Renderbuffer, _stencil, _window);
}

Bitmap RenderTarget::Read() const {
    Bitmap image(_picture->Width(), _picture->Height());
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // GL delivers the lowest row first, which is the order bitmaps have, so nothing is flipped.
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return image;
}

}  // namespace engine
