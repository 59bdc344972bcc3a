#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

// Small effects of size, whose numbers stand in the view.
namespace Zelk {

// The bump of a thing on which something lands. Its curve rises and comes back to 0; at 1 the size is doubled.
class ImpactAnimator : public engine::Component {
public:
    DESCRIBED;
    void Run();  // nothing while a bump is under way

private:
    base::Ref<engine::SceneObject> _targetTransform;  // none: its own object
    float _duration = 0.25f;
    engine::Curve _scaleCurve{{{0, 0}, {0.3f, 0.15f}, {1, 0}}};
    engine::Tween _tween;
};

// Shows and hides its object by its size. Each way begins where the other has got to.
class ScaleUpAnimator : public engine::Component {
public:
    DESCRIBED;
    void PlayForth();
    void PlayBack();
    void SetStartScaleInstantly() { Owner().SetLocalScale(_startScale); }
    void SetTargetScaleInstantly() { Owner().SetLocalScale(_targetScale); }
    bool LastPlayedForth() const { return _lastPlayedForth; }

protected:
    void OnEnable() override;

private:
    void ScaleTo(engine::Vec3 scale, float duration, const engine::Curve& curve);

    float _forthDuration = 0.5f, _backDuration = 0.5f;
    engine::Curve _forthAnimationCurve = engine::Ease::Linear, _backAnimationCurve = engine::Ease::Linear;
    engine::Vec3 _startScale{0, 0, 0}, _targetScale{1, 1, 1};
    bool _playForthOnEnable = false, _lastPlayedForth = false;
    engine::Tween _tween;
};

// Draws the eye while it is enabled: groups of pulses, with a rest after each.
class ThrobbingAnimator : public engine::Component {
public:
    DESCRIBED;
    // Hears after each group how many came before it, until this is disabled.
    void SetStepDoneCallback(std::function<void(int)> callback) { _stepDoneCallback = std::move(callback); }

protected:
    void OnCreate() override { _initialScale = Owner().LocalScale().x; }
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnStepDone();

    float _prePause = 1.1f, _scale = 2, _duration = 0.5f, _pause = 0;
    int _throbsBeforePause = 1;

    float _initialScale = 1;
    int _counter = 0;
    std::function<void(int)> _stepDoneCallback;
    engine::Tween _tween;
};

}  // namespace Zelk
