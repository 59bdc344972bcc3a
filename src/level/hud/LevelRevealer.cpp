/*
 * Moves two panels between their home at 0 and a place `_distance` away, up for the top one and
 * down for the bottom one. Both go through Slide, which first ends a panel's earlier motion, so
 * that a change of direction midway leaves no two tweens pulling at it.
 */
#include "level/hud/LevelRevealer.h"

#include "engine/ui/RectTransform.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(LevelRevealer, BASE(engine::Component), FIELD(_topPanel), FIELD(_bottomPanel), FIELD(_distance),
         FIELD(_duration));

Tween LevelRevealer::Slide(engine::SceneObject& panel, float height) const {
    Tween::KillAll(panel);
    const auto ease = height == 0 ? engine::Ease::OutCubic : engine::Ease::InCubic;
    return Tween::MoveAnchored(panel, {0, height}, _duration).SetEase(ease);
}

void LevelRevealer::HideInstant() {
    Slide(*_topPanel, _distance).Kill(true);
    Slide(*_bottomPanel, -_distance).Kill(true);
}

base::Async<> LevelRevealer::Reveal() {
    OnLevelRevealStart();
    RevealBottomPanel();
    // Only the top panel is waited for: both start together and take `_duration`.
    return Slide(*_topPanel, 0).Done();
}

base::Async<> LevelRevealer::Hide() {
    HideBottomPanel();
    return Slide(*_topPanel, _distance).Done();
}

}  // namespace Zelk
