#pragma once

#include "engine/motion/Particles.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "level/hud/GoalViewHelper.h"

namespace Zelk {

// One goal: its picture, and how many are missing or that it is done. What is still flying to it counts as missing.
class GoalResourceItem : public engine::Component {
public:
    DESCRIBED;
    static constexpr const char* moreToCome = "+";

    void Init(const GoalViewData& goal);
    void OnFlightStarted();
    void OnArrived();
    // What the board says. Whatever was not seen to fly is taken off now.
    void SetLeft(int left);
    // With none left it shows `moreToCome`, and no check mark: another goal will bring more of these.
    void SetAwaitsMore(bool awaitsMore);
    void PlayHit();
    void Highlight(bool on);

    Zelk::GoalType GoalType() const { return _goalType; }
    int Count() const { return _left + _flying; }  // as it is written
    bool IsCompleted() const { return Count() < 1 && !_awaitsMore; }
    bool IsHighlighted() const { return _glow->Active(); }
    int Left() const { return _left; }
    engine::SceneObject& Icon() const { return _icon->Owner(); }
    const engine::Asset<engine::Sprite>& Sprite() const { return _icon->sprite; }

private:
    void Show();

    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _amount;
    base::Ref<engine::SceneObject> _check, _glow;
    base::Ref<engine::Particles> _hit;
    Zelk::GoalType _goalType = Zelk::GoalType::None;
    int _left = 0, _flying = 0;
    bool _awaitsMore = false;
};

}  // namespace Zelk
