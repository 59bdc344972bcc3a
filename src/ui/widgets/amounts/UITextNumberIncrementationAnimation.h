#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Label.h"

namespace Zelk {

// Counts labels towards a goal, and lets its animator tell how it went: "Hit" as it begins, then "Stop" or "Completed";
// "CompletedIdle" for a goal that was reached before.
class UITextNumberIncrementationAnimation : public engine::Component {
public:
    DESCRIBED;
    base::Event<> TextUpdated;

    void Setup(float delay, int64_t startNumber, int64_t goalNumber, bool isInsufficient, bool wasInsufficient);
    void Animate();  // once for each Setup; when it is seen

protected:
    void OnEnable() override;

private:
    base::Async<> Count();
    void Write(int64_t number);
    void Trigger(const char* name);

    std::vector<base::Ref<engine::Label>> _textsToAnimate;
    base::Ref<engine::Animator> _animator;
    float _timeOfAnimation = 1;
    int _oneByOneAnimationMaxNumber = 8;  // so many steps or less take their share of that time

    int64_t _startNumber = 0, _goalNumber = 0;
    float _delay = 0;
    bool _isInsufficient = false, _wasInsufficient = false, _animateOnEnable = false, _animated = false;
};

}  // namespace Zelk
