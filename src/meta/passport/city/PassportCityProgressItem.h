#pragma once

#include "engine/ui/Button.h"
#include "ui/images/AsyncLoadableImage.h"

#include <array>

namespace Zelk {

// A city's flag, in a ring that fills with the stage at which its levels are being played.
class PassportCityProgressItem : public engine::Component {
public:
    DESCRIBED;
    base::Event<> Clicked;

    // In percent: good, better, best.
    void Setup(const std::string& flagSprite, bool unlocked, std::array<int, 3> progressionByStages);

protected:
    void OnCreate() override;

private:
    base::Ref<AsyncLoadableImage> _flag;
    base::Ref<engine::CanvasGroup> _greyed;
    base::Ref<engine::Button> _button;
    base::Ref<engine::SceneObject> _unlockedObject;
    base::Ref<engine::Image> _goodProgress, _betterProgress, _bestProgress;
};

}  // namespace Zelk
