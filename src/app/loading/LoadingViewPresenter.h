#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

// The loading screen. It is there from the first picture on, before the game has anything else.
class LoadingViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;

    void UpdateProgress(float progress);
    void ShowTip(const std::string& text);

private:
    base::Ref<engine::Slider> _progress;
    base::Ref<engine::SceneObject> _tipPlate;
    base::Ref<engine::Label> _tip;
    engine::Tween _filling;
};

}  // namespace Zelk
