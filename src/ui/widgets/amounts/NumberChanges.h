#pragma once

#include "engine/motion/Animator.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

// Ways to show by how much a number has changed.

namespace Zelk {

// "widgets/BalanceChange": "+5" with its currency's picture, for one currency after another.
class BalanceChangingAnimator : public engine::Component {
public:
    DESCRIBED;
    using Changes = std::vector<std::pair<engine::Asset<engine::Sprite>, int64_t>>;

    base::Async<> ApplyDelta(Changes changes);

private:
    base::Ref<engine::Animator> _animation;  // its object is on only while it plays
    base::Ref<UICurrencyBaseComponent> _uiCurrencyComponent;
};

// A number in a label, which rolls evenly to its new value.
class TextMeshNumberDeltaAnimation : public engine::Component {
public:
    DESCRIBED;
    void SetNumber(int64_t number);
    void AddNumber(int64_t number) { SetNumber(_curNumber + number); }
    // A roll that still goes on jumps to its end first.
    void AnimateDelta(int64_t delta, float seconds);

private:
    void Show(int64_t number);

    base::Ref<engine::Label> _text;
    int64_t _curNumber = 0, _goalNumber = 0;
    engine::Tween _roll;
};

// "widgets/IncrementText": "+3" that pops up and fades.
class SimpleIncrementText : public engine::Component {
public:
    DESCRIBED;
    void Show(int64_t incrementNumber, const std::string& mask = "+{0}");

protected:
    void OnDisable() override { Hide(); }

private:
    void Hide();
    void Pose(float alpha, float scale);

    base::Ref<engine::Label> _text;
    engine::Curve _fadeAnimCurve, _scaleUpCurve;
    float _duration = 1;
    engine::Tween _pop;
};

}  // namespace Zelk
