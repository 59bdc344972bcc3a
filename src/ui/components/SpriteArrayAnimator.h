#pragma once

#include "engine/ui/Image.h"

namespace Zelk {

// Shows pictures one after the other on an image: a coin that turns.
class SpriteArrayAnimator : public engine::Component {
public:
    DESCRIBED;
    using Sprites = std::vector<engine::Asset<engine::Sprite>>;

    // These two show the first picture.
    void SetupSprites(Sprites sprites);
    void StopAnimation();
    void StartAnimation();

    float Alpha() const { return _image->color.a; }
    void SetAlpha(float alpha) { _image->color.a = alpha; }

protected:
    void OnEnable() override;
    void OnDisable() override { StopAnimation(); }

private:
    base::Async<> Play();

    base::Ref<engine::Image> _image;
    Sprites _sprites;
    bool _playOnEnable = false, _loop = true;
    float _delayBetweenFrames = 0.1f;
    base::Async<> _playing;
};

}  // namespace Zelk
