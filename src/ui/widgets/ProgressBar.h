#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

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
    engine::Tween AnimateProgressTo(float value, float duration = 0.5f);

    void SetupProgressBar(int64_t current, int64_t max);
    // The bar is only the way from `start` to `max`: 5 steps from 10 to 20 fill half of it and read "15/20".
    void SetupProgressBarWithRelative(int64_t relative, int64_t start, int64_t max);
    // Without "of how many".
    void SetProgressBarInShortForm(int64_t current, int64_t max);
    engine::Tween SetupProgressBarWithAnimation(int64_t previous, int64_t current, int64_t max, float duration = 0.5f);

protected:
    void OnEnable() override { Show(); }
    bool NeedsRect() const override { return true; }

private:
    void Show();
    float Share(double current, int64_t max) const;
    void Write(int64_t current, int64_t max);

    base::Ref<engine::Image> _fillImage;          // a filled one, or one that is stretched from the left of its parent
    base::Ref<engine::RectTransform> _highlight;  // moves along with the end of the filling
    base::Ref<engine::Label> _progressNumberText;
    float _progress = 0;
    engine::Tween _tween;
};

}  // namespace Zelk
