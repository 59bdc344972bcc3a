#pragma once

#include "base/Hold.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "hud/bottom/HudTab.h"

namespace Zelk {

class NotifierWidget;

// One button of the bottom bar.
class BottomBarButtonController : public engine::Component {
public:
    DESCRIBED;
    ButtonType Type = ButtonType::None;

    void Init(base::Delegate<bool> buttonAction);  // it is told whether the button is locked
    void Highlight(bool highlighted);
    void Unlock(bool unlocked);
    void PlayImpactAnimation();
    engine::SceneObject& Icon() const { return _icon->Owner(); }

    // Its icon comes up by itself while the bar is away, for something that flies to it.
    base::Hold TemporaryShow() { return _temporaryShows.Take("flight"); }
    bool IsTemporarilyShown() const { return _temporaryShows.Any(); }

private:
    base::Ref<engine::Button> _button;
    base::Ref<engine::Image> _icon;
    base::Ref<engine::SceneObject> _holder, _selectedPlate, _lock;  // the holder rises with the icon in it
    base::Ref<NotifierWidget> _badge;

    base::Holds _temporaryShows;
    bool _selected = false, _locked = false;
};

}  // namespace Zelk
