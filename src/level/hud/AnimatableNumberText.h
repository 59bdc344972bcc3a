#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"

namespace Zelk {

// A number in the label beside it, set at once or counted to. A count that is cut short shows its end.
class AnimatableNumberText : public engine::Component {
public:
    DESCRIBED;
    bool _commaFormatting = true;  // 12 345
    bool _slashMaxFormat = false;  // 12/40

    void SetMaxScore(int max);
    void SetScoreInstant(int score);
    void SetScoreAnimated(int score, float seconds) { SetScoreAnimated(_current, score, seconds); }
    void SetScoreAnimated(int previous, int current, float seconds);
    void KillIfNeeded();
    std::string GetCurrentText(int value) const;

    int Current() const { return _current; }  // where it is counting to
    base::Event<int> Stepped;                 // a count shows another number

private:
    void Show(int value);

    int _max = 0, _current = 0, _shown = 0;
    engine::Tween _scoreTween;
};

}  // namespace Zelk
