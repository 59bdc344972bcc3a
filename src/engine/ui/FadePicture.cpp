/*
 * Lends out one kept render target and drops it after a time without use. Whoever calls Take()
 * owns the picture until GiveBack().
 */
#include "engine/ui/FadePicture.h"

#include "engine/draw/Graphics.h"

#include <utility>

namespace engine {

namespace {

constexpr int FramesKept = 60;  // making it anew for every window that opens would be seen

std::unique_ptr<RenderTarget> kept;
unsigned windowOfKept = 0;
int framesUnused = 0;

}  // namespace

std::unique_ptr<RenderTarget> FadePicture::Take(int width, int height) {
    // Leaves nothing kept, so a second Take() before GiveBack() makes another picture.
    auto picture = std::exchange(kept, nullptr);
    const Vec2 size{float(width), float(height)};
    // A picture of another window or size is freed on return.
    if (picture && windowOfKept == CurrentWindow() && picture->Picture()->Size() == size) return picture;
    return std::make_unique<RenderTarget>(width, height);
}

void FadePicture::GiveBack(std::unique_ptr<RenderTarget> picture) {
    kept = std::move(picture);
    windowOfKept = CurrentWindow();
    framesUnused = 0;
}

void FadePicture::EndFrame() {
    // Goes at the 61st call since it was given back.
    if (kept && ++framesUnused > FramesKept) kept = nullptr;
}

}  // namespace engine
