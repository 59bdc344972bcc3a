#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"

// Components that give an image a material of its own, and change it.

namespace Zelk {

// A band of light sweeps over an image, again and again.
class ShineEffectController : public engine::Component {
public:
    DESCRIBED;

    void SetupSprite(const engine::Asset<engine::Sprite>& sprite) { _image->sprite = sprite; }
    void SetupShineTime(float seconds) { _shineTime = seconds; }  // from the next start on
    // The band is before the picture at -0.5 and past it at 0.5. Starts anew.
    void ApplyOffsetValues(float startValue, float endValue);

protected:
    void OnEnable() override { Restart(); }
    void OnDisable() override { Stop(); }

private:
    void Restart();
    void Stop();

    base::Ref<engine::Image> _image;
    float _shineStartTime = 0.1f, _shineTime = 0.2f, _pauseTime = 5;
    float _startValue = -0.5f, _endValue = 0.5f;
    std::shared_ptr<engine::Material> _glow;
    engine::Tween _tween;
};

// Shifts hue, saturation, value and opacity of the image beside it, while it is on.
class HSVImage : public engine::Component {
public:
    DESCRIBED;
    engine::Vec4 HSVAAdjust;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    engine::Asset<engine::Material> _originalMaterial;
};

// Lets a clip or a tween move one number of an image's material, from 0 to 1. Others that share the material keep it.
class SetMaterialPropertySlider : public engine::Component {
public:
    DESCRIBED;
    float SliderValue() const { return _value; }
    void SetSliderValue(float value) { _value = value; }

protected:
    void OnEnable() override { ApplyMatProperty(); }
    void OnLateUpdate() override { ApplyMatProperty(); }

private:
    void ApplyMatProperty();

    base::Ref<engine::Image> _target;
    std::string _propertyName;
    float _value = 0, _lastAppliedValue = -1;
    std::shared_ptr<engine::Material> _currentMaterial;
};

}  // namespace Zelk
