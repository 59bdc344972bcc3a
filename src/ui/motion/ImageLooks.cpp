/*
 * Gives images materials of their own and drives the properties of these. The shine runs a looping
 * tween between enabling and disabling, the hue shift swaps a material in and puts the old one
 * back, and the slider compares its value each late update and writes it on a change.
 */
#include "ui/motion/ImageLooks.h"

namespace Zelk {

using engine::Material;

DESCRIBE(ShineEffectController, BASE(engine::Component), FIELD(_image), FIELD(_shineStartTime), FIELD(_shineTime),
         FIELD(_pauseTime), FIELD(_startValue), FIELD(_endValue));
DESCRIBE(HSVImage, BASE(engine::Component), FIELD(HSVAAdjust));
DESCRIBE(SetMaterialPropertySlider, BASE(engine::Component), FIELD(_target), FIELD(_propertyName), FIELD(_value));

void ShineEffectController::ApplyOffsetValues(float startValue, float endValue) {
    _startValue = startValue;
    _endValue = endValue;
    if (IsActive()) Restart();
}

void ShineEffectController::Restart() {
    // Ends the running loop first, or two would write the same property.
    Stop();
    if (!_glow) {
        _glow = std::make_shared<Material>("Shine", "Glow");
        _image->material = _glow;
    }
    static const engine::Property shine("_Shine");
    // The half moves the offset into the material's range: -0.5 becomes 0, and 0.5 becomes 1.
    auto sweep = engine::Tween::Value(this, _startValue, _endValue, _shineTime,
                                      [this](float offset) { _glow->Set(shine, offset + 0.5f); });
    sweep.SetEase(engine::Ease::InOutQuad);
    _tween = engine::Sequence().Append(sweep).Wait(_pauseTime).SetDelay(_shineStartTime).SetLoops(-1).SetOwner(this);
}

void ShineEffectController::Stop() {
    _tween.Kill();
    if (_glow) _glow->Set("_Shine", 0.0f);
}

void HSVImage::OnEnable() {
    auto hue = std::make_shared<Material>("HSVImage", "Hue");
    // Read only here, so a later change to the field shows after the next enabling.
    hue->Set("_HSVAAdjust", HSVAAdjust);
    _originalMaterial = std::exchange(GetComponent<engine::Image>()->material, hue);
}

void HSVImage::OnDisable() {
    if (auto* image = GetComponent<engine::Image>()) image->material = _originalMaterial;
}

void SetMaterialPropertySlider::ApplyMatProperty() {
    if (!_target || _propertyName.empty()) return SetEnabled(false);
    _value = engine::Clamp01(_value);
    if (!_target->material) return;
    // A material that is not our copy, at first or after someone replaced it, is copied anew and
    // gets the value even if that has not changed.
    if (_target->material.Get() != _currentMaterial.get()) {
        _currentMaterial = std::make_shared<Material>(*_target->material);
        _target->material = _currentMaterial;
    } else if (_value == _lastAppliedValue) {
        return;
    }
    _lastAppliedValue = _value;
    _currentMaterial->Set(_propertyName, _value);
}

}  // namespace Zelk
