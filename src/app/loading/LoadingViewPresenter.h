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

protected:
    void OnUpdate() override;

private:
    base::Ref<engine::Slider> _progress;
    base::Ref<TextTipsView> _tips;
    base::Ref<engine::Label> _percentageText;
    base::Ref<ILocalizationManager> _texts;
    int _percent = -1;
    engine::Tween _filling;
};

}  // namespace Zelk
