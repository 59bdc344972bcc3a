/*
 * A coroutine kept in _playing changes the image's sprite after each delay. Starting stops the
 * former one first, so that two never write to the same image.
 */
#include "ui/components/SpriteArrayAnimator.h"

namespace Zelk {

DESCRIBE(SpriteArrayAnimator, BASE(engine::Component), FIELD(_image), FIELD(_sprites), FIELD(_playOnEnable),
         FIELD(_loop), FIELD(_delayBetweenFrames), METHOD(StartAnimation), METHOD(StopAnimation));

void SpriteArrayAnimator::OnEnable() {
    if (!_playOnEnable) return;
    if (!_image || _sprites.empty()) return base::LogError("Empty Sprites array or Image: {}", Owner().Path());
    StartAnimation();
}

void SpriteArrayAnimator::SetupSprites(Sprites sprites) {
    _sprites = std::move(sprites);
    // After the exchange, so that the first of the new sprites shows. It does not start playing
    // again.
    StopAnimation();
}

void SpriteArrayAnimator::StartAnimation() {
    StopAnimation();
    if (_sprites.size() > 1) _playing = Start(Play());
}

void SpriteArrayAnimator::StopAnimation() {
    _playing.Stop();
    if (_image && !_sprites.empty()) _image->sprite = _sprites.front();
}

base::Async<> SpriteArrayAnimator::Play() {
    // With _loop the index grows on and the modulo wraps it: of 4 sprites, index 5 shows sprite 1.
    for (size_t index = 0; _loop || index < _sprites.size(); index++) {
        _image->sprite = _sprites[index % _sprites.size()];
        co_await base::Seconds(_delayBetweenFrames);
    }
}

}  // namespace Zelk
