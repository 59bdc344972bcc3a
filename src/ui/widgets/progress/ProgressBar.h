#pragma once

#include "base/Enum.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

ENUM(ProgressBarAlignment, Horizontal, Vertical);

// How far something is, from 0 to 1, with or without numbers on it.
//
//     _bar->SetProgress(0.4f);                              _bar->AnimateProgressTo(1, 0.5f).OnComplete(…);
//     _bar->SetupProgressBar(3, 10);     // "3/10"          _bar->SetupProgressBarWithAnimation(3, 5, 10);
class ProgressBar : public engine::Component {
public:
    DESCRIBED;
    float least = 0.03f;  // what is begun shows at least so much, when it is set in numbers
    std::string slash = "/";

    void SetProgress(float value);
    float Progress() const { return _progress; }
    // One that is under way is completed first. A hidden bar stays as it is, and calls onComplete at once.
    engine::Tween AnimateProgressTo(float value, float duration = 0.5f, engine::Curve ease = engine::Ease::OutQuad,
                                    base::Delegate<float> onComplete = nullptr,
                                    base::Delegate<float> onUpdate = nullptr);
    void Clean() { _tween.Kill(); }

    void SetupProgressBar(int64_t current, int64_t max);
    // The bar is only the way from `start` to `max`: 5 steps from 10 to 20 fill half of it and read "15/20".
    void SetupProgressBarWithRelative(int64_t relative, int64_t start, int64_t max);
    // Without "of how many".
    void SetProgressBarInShortForm(int64_t current, int64_t max);
    engine::Tween SetupProgressBarWithAnimation(int64_t previous, int64_t current, int64_t max, float duration = 0.5f);
    // A second filling leaps to the target, and the first one follows it slowly. Meanwhile the bar takes no other
    // numbers and no other bonus.
    base::Async<> SetupProgressBarWithBonusAnimation(int64_t target, const std::string& bonusText,
                                                     base::Delegate<float> onProgress = nullptr);
    int64_t CurrentProgress() const { return _current; }

protected:
    void OnEnable() override;
    void OnDisable() override { _isBonusAnimationPlaying = false; }
    bool NeedsRect() const override { return true; }

private:
    void Show();
    void Fill(engine::Image& image, float share) const;
    void SetNumbers(int64_t current, int64_t start, int64_t max);
    void Draw(double current);
    void FillFromNothing();
    base::Async<> PlayBonus(int64_t target, std::string text, base::Delegate<float> onProgress);

    base::Ref<engine::Image> _fillImage;          // a filled one, or one that is stretched from the left of its parent
    base::Ref<engine::RectTransform> _highlight;  // moves along with the end of the filling
    base::Ref<engine::Label> _progressNumberText;
    ProgressBarAlignment _progressBarAlignment = ProgressBarAlignment::Horizontal;

    bool _showInitialFillingAnimation = false;  // fills up whenever it appears or gets its numbers
    float _delayBeforeInitialFillingAnimation = 1, _initialFillingAnimationDuration = 1;

    base::Ref<engine::Image> _bonusProgressImage;
    base::Ref<engine::Label> _bonusNumberText;
    base::Ref<engine::Animator> _bonusAnimator;  // hears "Show"
    float _bonusProgressDuration = 4;

    float _progress = 0;
    int64_t _current = 0, _start = 0, _max = 0;  // the bar is the way from start to max; current counts from start
    bool _isBonusAnimationPlaying = false;
    base::Async<> _bonus;
    engine::Tween _tween;
};

}  // namespace Zelk
