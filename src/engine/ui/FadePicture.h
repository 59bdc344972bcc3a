#pragma once

#include "engine/draw/RenderTarget.h"

namespace engine {

// The second screen in which a CanvasGroup fades as one. It is large, so one serves all groups of a frame, one after
// the other, and goes when none has faded for a while.
class FadePicture {
public:
    static std::unique_ptr<RenderTarget> Take(int width, int height);
    static void GiveBack(std::unique_ptr<RenderTarget> picture);
    static void EndFrame();
};

}  // namespace engine
