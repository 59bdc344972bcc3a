#pragma once

#include "base/Async.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace Zelk {

// Slides the panels around the board in from the edges of the screen, and out again.
class LevelRevealer : public engine::Component {
public:
    DESCRIBED;

    void HideInstant();
    base::Async<> Reveal();
    base::Async<> Hide();
    // For something that needs the room below the board.
    void HideBottomPanel() { Slide(*_bottomPanel, -_distance); }
    void RevealBottomPanel() { Slide(*_bottomPanel, 0); }

    base::Event<> OnLevelRevealStart;  // before anything moves

private:
    engine::Tween Slide(engine::SceneObject& panel, float height) const;

    // Both are at home with their anchors.
    base::Ref<engine::SceneObject> _topPanel, _bottomPanel;
    float _distance = 620, _duration = 0.5f;
};

}  // namespace Zelk
