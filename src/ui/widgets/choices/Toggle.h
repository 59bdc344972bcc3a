#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace Zelk {

// On or off, by the Button beside it: a switch with a knob ("widgets/Toggle") or a box with a mark
// ("widgets/CheckBox").
class Toggle : public engine::Component {
public:
    DESCRIBED;

    bool IsOn() const { return _isOn; }
    void SetIsOn(bool isOn);     // at once, and nobody is told
    base::Event<bool> Switched;  // by the player

protected:
    void OnCreate() override;

private:
    void OnClicked();
    void Show(float seconds);

    bool _isOn = false;
    base::Ref<engine::Image> _track;
    engine::Asset<engine::Sprite> _on{"toggle_on"}, _off{"toggle_off"};
    base::Ref<engine::SceneObject> _knob, _mark;
    float _knobWay = 40;  // from the middle to either side
    engine::Tween _motion;
};

}  // namespace Zelk
