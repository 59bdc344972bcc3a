/*
 * Decides which touches count and where they go. A press is timed from pointer down in OnUpdate,
 * which reports it once it is long enough; a click, an exit or a disable ends it through
 * ReleaseLongPress. The touch area narrows its rectangle to a band of screen heights.
 */
#include "ui/buttons/TouchAreas.h"

#include "base/Clock.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

DESCRIBE(PressedDetector, BASE(engine::Component), FIELD(_longPressDuration));
DESCRIBE(SliderWrapper, BASE(engine::Component));
DESCRIBE(TouchableExtention, BASE(engine::Graphic), FIELD(_top), FIELD(_bottom));
DESCRIBE(ScrollRectNoTouchInput, BASE(engine::ScrollView));

void PressedDetector::Init(base::Delegate<> onLongPress, base::Delegate<> onRelease) {
    _onLongPress = std::move(onLongPress);
    _onRelease = std::move(onRelease);
}

void PressedDetector::StartLongPressDetection() { _pressTime = base::Clock::Time(); }

void PressedDetector::OnUpdate() {
    if (!_pressTime || base::Clock::Time() - *_pressTime < _longPressDuration) return;
    // Clearing the time makes each press report once. With 0.5 seconds, a press at 10.0 is
    // reported in the first update at 10.5 or later.
    _pressTime.reset();
    _isLongPress = true;
    _onLongPress();
}

bool PressedDetector::ReleaseLongPress() {
    _pressTime.reset();
    // The flag is cleared before the call, so if onRelease disables this object, OnDisable does
    // not release a second time.
    if (!std::exchange(_isLongPress, false)) return false;
    _onRelease();
    return true;
}

void PressedDetector::OnPointerClick(const engine::Pointer& pointer) {
    if (ReleaseLongPress()) return;
    std::vector<engine::Graphic*> hits;
    engine::Canvas::Hit(pointer.position, hits);
    std::vector<base::Ref<engine::SceneObject>> beneath;  // a tap may destroy what comes after it
    const auto* canvas = GetComponentInParent<engine::Canvas>();
    for (const auto* hit : hits) {
        // Its own object is left out, or the click would come back here without end.
        if (&hit->Owner() != &Owner() && hit->Owner().IsInside(canvas->Owner())) beneath.emplace_back(&hit->Owner());
    }
    for (const auto& object : beneath) {
        if (auto* handler = object ? object->GetComponent<ClickHandler>() : nullptr) handler->OnPointerClick(pointer);
    }
}

bool TouchableExtention::Catches(engine::Vec2 point) const {
    if (!Graphic::Catches(point)) return false;
    const engine::Rect &own = Owner().Rect()->Rect(), seen = engine::Canvas::ScreenRect(*Owner().Rect());
    // Maps the local height to the screen: with own.y -50 and height 100, seen.y 200 and height
    // 300, a point at 0 gives 200 + 50 * 3 = 350.
    const float y = seen.y + (point.y - own.y) * (seen.height / own.height);
    return _bottom <= y && y <= _top;
}

}  // namespace Zelk
