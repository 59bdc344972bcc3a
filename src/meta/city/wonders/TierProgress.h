#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

// A bar with "3/5" on it, and a check mark in place of that at the goal.
class TierProgress : public engine::Component {
public:
    DESCRIBED;

    void Setup(int current, int goal);
    void SetFillAmount(float value);
    // For clips: both catch up with the last Setup.
    void IncrementText();
    void IncrementProgressBar();
    void RunFillAnimation(float from, float to, float animationLength, float delayBeforeFilling);

private:
    float Share() const { return _goal == 0 ? 1 : float(_current) / float(_goal); }

    std::vector<base::Ref<engine::Image>> _fillImages;
    base::Ref<engine::Label> _progressText;
    base::Ref<engine::SceneObject> _checkMarkHolder;
    float _progressFillingDuration = 0.5f;

    int _current = 0, _goal = 0;
    engine::Tween _filling;
};

}  // namespace Zelk
