/*
 * Works out where the container must be anchored for an item to be centred, and tweens it there.
 * The former tween is killed first, so that two never move the list at once.
 */
#include "ui/components/ScrollToAction.h"

namespace Zelk {

float ScrollToAction::CentredAt(engine::SceneObject& item) const {
    // At y 900 and 100 high, in a viewport 600 high: -900 - 50 + 300 = -650.
    return -item.Rect()->AnchoredPosition().y - item.Rect()->Size().y / 2 + _viewport->Rect()->Size().y / 2;
}

base::Async<> ScrollToAction::DoScrollVertical(engine::SceneObject* from, engine::SceneObject* to,
                                               float durationMultiplier) {
    constexpr float pointsASecond = 2000, shortest = 0.5f;
    if (!to) co_return;
    Reset();
    engine::RectTransform& list = *_container->Rect();
    if (from) list.SetAnchoredPosition({list.AnchoredPosition().x, CentredAt(*from)});
    const engine::Vec2 start = list.AnchoredPosition(), end{start.x, CentredAt(*to)};
    // 3000 points take 1.5 seconds, 400 still 0.5. The multiplier comes last and may go below that
    // minimum.
    const float seconds = std::max(std::abs(end.y - start.y) / pointsASecond, shortest) * durationMultiplier;
    _tween = engine::Tween::MoveAnchored(*_container, end, seconds).SetEase(engine::Ease::InOutQuad);
    co_await _tween.Done();
}

}  // namespace Zelk
