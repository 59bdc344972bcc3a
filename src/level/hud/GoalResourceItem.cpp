/*
 * Keeps one goal's count in two parts, `_left` and `_flying`, and writes their sum. A flight that
 * starts moves one from the first to the second, and its arrival takes it away. Show derives the
 * number, the `+` and the check mark from both and `_awaitsMore`.
 */
#include "level/hud/GoalResourceItem.h"

#include "engine/motion/Tween.h"

#include <algorithm>

namespace Zelk {

using engine::Tween;

DESCRIBE(GoalResourceItem, BASE(engine::Component), FIELD(_icon), FIELD(_amount), FIELD(_check), FIELD(_glow),
         FIELD(_hit));

void GoalResourceItem::Init(const GoalViewData& goal) {
    _goalType = goal.Type;
    _icon->sprite = engine::Asset<engine::Sprite>(goal.Sprite);
    Icon().SetActive(!goal.Sprite.empty());
    _flying = 0;
    _awaitsMore = goal.AwaitsMore;
    Highlight(false);
    SetLeft(goal.LeftCount);
}

void GoalResourceItem::OnFlightStarted() {
    // The sum stays the same, so nothing is redrawn: 5 left become 4 and 1 flying. With `_left` at
    // 0 the sum would grow, so callers check that first.
    _left = std::max(0, _left - 1);
    _flying++;
}

void GoalResourceItem::OnArrived() {
    _flying = std::max(0, _flying - 1);
    PlayHit();
    Show();
}

void GoalResourceItem::SetLeft(int left) {
    // Those in the air are kept: setting 3 with 2 flying shows 5.
    _left = std::max(0, left);
    Show();
}

void GoalResourceItem::SetAwaitsMore(bool awaitsMore) {
    _awaitsMore = awaitsMore;
    Show();
}

// Many arrive together: each would begin it anew, and it would never be seen.
void GoalResourceItem::PlayHit() {
    if (Tween::IsTweening(Icon())) return;
    _hit->Play();
    Tween::PunchScale(Icon(), {0.28f, 0.18f, 0}, 0.26f, 4, 0.5f);
}

void GoalResourceItem::Highlight(bool on) { _glow->SetActive(on); }

void GoalResourceItem::Show() {
    _amount->text = Count() > 0 ? std::to_string(Count()) : moreToCome;
    _amount->Owner().SetActive(!IsCompleted());
    _check->SetActive(IsCompleted());
}

}  // namespace Zelk
