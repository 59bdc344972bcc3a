#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"

namespace Zelk {

// The moves that are left. It beats when they run out.
class TurnsPanelController : public engine::Component {
public:
    DESCRIBED;

    void Setup(int turnsNumber);
    // Counts up; returns the seconds that this takes.
    float AnimateNewMoves(int toAdd, int currentMoves);
    void ReduceTextNumber();  // one has left the panel for the board
    void StopAnimation();
    engine::Vec2 TextPosition() const { return _numberText->Owner().Rect()->WorldCentre().Xy(); }

private:
    void Show(int moves);

    base::Ref<engine::Label> _numberText;
    base::Ref<engine::SceneObject> _warning;
    int _animTurnsThreshold = 5;
    float _setAnimateDuration = 1;
    int _shown = 0;
    engine::Tween _counting, _beat;
};

}  // namespace Zelk
