#include "engine/ui/Keyboard.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

// Lifts its object so far that an on-screen keyboard does not cover the field that is written in.
class VirtualKeypadHandler : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnLateUpdate() override {
        float lift = 0;
        if (const auto* focus = engine::Keyboard::IsOnScreen() ? engine::Keyboard::Focused() : nullptr)
            lift = std::max(engine::Keyboard::Height() + _margin - (focus->ScreenArea().y - _lift), 0.0f);
        if (std::abs(lift - _lift) < 1) return;
        engine::RectTransform& rect = *Owner().Rect();
        rect.SetAnchoredPosition(rect.AnchoredPosition() + engine::Vec2(0, lift - _lift));
        _lift = lift;
    }

private:
    float _margin = 40;
    float _lift = 0;
};
DESCRIBE(VirtualKeypadHandler, BASE(engine::Component), FIELD(_margin));

}  // namespace Zelk
