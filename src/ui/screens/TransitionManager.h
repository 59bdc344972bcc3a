#pragma once

#include "base/OrderedMap.h"
#include "core/context/IContext.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "ui/screens/Transition.h"
#include "ui/screens/TransitionPrefab.h"
#include "ui/views/AnimatorShowable.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// How the screen that is left fades away once the next one is there.
struct ScreenFadeOutParams {
    float PreFadePauseTime = 0, FadeOutTime = 0;
};

// Raises and lowers the curtain that hides a change of screens. Whoever has to wait for longer sees how far it is, and
// a tip.
class TransitionManager : public engine::Component {
public:
    DESCRIBED;

    // Until it covers everything. The context is that of the screens: it knows the player and the themes.
    base::Async<ScreenFadeOutParams> BeginTransition(ScreenType screen, ScreenType previousScreen,
                                                     const IContext& context);
    // Until it begins to open. Without a curtain it does nothing.
    base::Async<> EndTransition();
    bool IsGone() const { return !_current || !_current->IsVisible(); }

    bool CanShowProgressBar() const;
    void SetProgressValue(float value);
    float ProgressFillDuration() const { return _progressTweenTime; }

protected:
    void OnCreate() override;

private:
    base::Async<base::Ref<TransitionPrefab>> FindCurtain(std::string name);
    base::Async<> ShowTips(base::Ref<const IContext> context);
    void FillTo(float value, float seconds);
    void HideExtras();

    base::Ref<TransitionPrefab> _curtain;  // for screens without one of their own
    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::Animator> _loadingBar;  // turns on curtains that have no bar
    base::Ref<AnimatorShowable> _tipsPlate;
    base::Ref<engine::Label> _tipsText;
    float _progressTweenTime = 1;
    float _timeBeforeShowingProgressBar = 0.5f, _timeBeforeShowingTips = 0.5f;

    base::OrderedMap<std::string, base::Ref<TransitionPrefab>> _curtains;  // those that were used, by name

    std::shared_ptr<DefaultTransition> _kind;  // of the present change; null for the plain curtain
    base::Ref<TransitionPrefab> _current;
    double _begun = 0;
    float _progressTarget = 0;

    base::Async<> _tips;
};

}  // namespace Zelk
