#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Slider.h"
#include "ui/screens/ScreensViewPresenter.h"
#include "ui/widgets/texts/TipsViews.h"

namespace Zelk {

// The loading screen. It is there from the first picture on, before the game has anything else.
class LoadingViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;

    void UpdateProgress(float progress);
    void ShowTips(IContext& context);

private:
    base::Ref<engine::Slider> _progress;
    base::Ref<TextTipsView> _tips;
    engine::Tween _filling;
};

}  // namespace Zelk
