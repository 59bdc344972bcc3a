#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/widgets/clocks/UITimerComponent.h"

namespace Zelk {

// A booster as the player sees it: before a level to take along, and in it to use.
struct BoosterViewData {
    enum class State { Locked, Empty, Infinite, NonEmpty, Free };

    std::string Uid;
    std::string Sprite;
    int Amount = 0;
    State ItsState = State::Empty;
    bool IsChosen = false;
    int64_t SecondsLeft = 0;  // of an infinite one
};

class BoostButton : public engine::Component {
public:
    DESCRIBED;

    void Show(const BoosterViewData& booster);
    const BoosterViewData& Booster() const { return _booster; }
    // It calls for attention so many times; below 0, until it is stopped.
    void Hint(float cycleTime, int cyclesCount);
    void StopHint();
    bool IsHinting() const { return _hinting.IsActive(); }

    base::Event<const BoosterViewData&> Clicked;

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Button> _button;
    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _amount;
    base::Ref<engine::SceneObject> _body, _badge, _lock, _chosen, _plus, _free, _glow;
    base::Ref<UITimerComponent> _infiniteTimer;
    BoosterViewData _booster;
    engine::Tween _hinting;
};

}  // namespace Zelk
