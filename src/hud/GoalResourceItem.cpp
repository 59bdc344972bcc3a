/*
 * Counts a goal down as its pieces land: a starting flight moves one from _left to _flying, and
 * the label shows their sum, so 5 stays 4 + 1 until the arrival makes it 4.
 */
#include "hud/GoalResourceItem.h"

#include "engine/motion/Tween.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(GoalResourceItem, BASE(engine::Component), FIELD(_icon), FIELD(_amount), FIELD(_check), FIELD(_glow),
         FIELD(_hit));

void GoalResourceItem::Init(const GoalViewData& goal) {
    _goalType = goal.Type;
    _icon->sprite = engine::Asset<engine::Sprite>(goal.Sprite);
    _left = goal.LeftCount;
    _flying = 0;
    _isChecked = false;
    Highlight(false);
    Show();
}

void GoalResourceItem::OnFlightStarted() {
    _left = std::max(0, _left - 1);
    _flying++;
}

void GoalResourceItem::OnArrived() {
    _flying = std::max(0, _flying - 1);
    if (_hit) _hit->Play();
    // Arrivals can overlap; without the reset a new punch would start from a half-scaled icon.
    engine::Tween::KillAll(Icon());
    Icon().SetLocalScale({1, 1, 1});
    engine::Tween::PunchScale(Icon(), {0.22f, 0.22f, 0}, 0.3f, 4, 0.5f);
    Show();
}

void GoalResourceItem::SetLeft(int left) {
    _left = left;
    Show();
}

void GoalResourceItem::Highlight(bool on) {
    if (_glow) _glow->SetActive(on);
}

void GoalResourceItem::Show() {
    _amount->text = std::to_string(_left + _flying);
    _amount->Owner().SetActive(!IsCompleted());
    _check->SetActive(IsCompleted());
    // The exchange stores the new state first, so the pop plays only on the step from unchecked to
    // checked.
    if (!std::exchange(_isChecked, IsCompleted()) && _isChecked) engine::Tween::Play(*_check, "pop");
}

}  // namespace Zelk
