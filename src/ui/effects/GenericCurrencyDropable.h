#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace Zelk {

// A coin that is thrown up, bounces and lies there until it is tapped or its time is over. Then it goes.
class GenericCurrencyDropable : public engine::Component {
public:
    DESCRIBED;
    using Finished = base::Delegate<engine::SceneObject*>;  // gets the picture, for a flight from there

    // One of several is thrown to the side by that multiplier; one alone goes left and right in turn.
    void StartDrop(Finished onFinish, float xSpeedMultiplier, bool onlyOneCurrency);
    void SetIconSprite(engine::Asset<engine::Sprite> sprite) { _image->sprite = std::move(sprite); }
    float DurationSeconds() const { return _durationSeconds; }

protected:
    void OnCreate() override { _imageButton->Clicked.Add(this, &GenericCurrencyDropable::Finish); }
    void OnDisable() override { Finish(); }

private:
    base::Async<> DropAnimation(engine::Vec2 speed);
    void Finish();

    base::Ref<engine::Image> _image;
    base::Ref<engine::Button> _imageButton;
    float _durationSeconds = 2.5f;
    // In points and seconds.
    float _maxStartYSpeed = 1100, _maxStartXSpeed = 260, _grav = -3600;
    float _baseGroundOffset = -90, _maxRandomGroundOffset = 40, _bounceRatio = 0.4f;
    int _numOfBounces = 3;
    std::string _startFlySoundId = "CurrencyFlyStart", _endFlySoundId = "CurrencyFlyEnd";

    static inline float sign = 1;
    Finished _onFinish;
    bool _isDropping = false;
};

}  // namespace Zelk
