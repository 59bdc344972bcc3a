#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

// What the player looks at before he pays for more moves, on the screen.
struct BoardAndGoals {
    float boardBottom = 0, boardTop = 0;
    engine::Rect goals;
};

// Two scrims that slide up to the board from above and below, and leave only it and the goals in the light.
class OutOfMovesMatch3BoardViewer : public engine::Component {
public:
    DESCRIBED;

    void ShowScrims(const BoardAndGoals& onScreen);
    engine::Tween HideScrims();

protected:
    void OnDisable() override { _slide.Kill(); }

private:
    engine::Tween SlideTo(float distance, float seconds, engine::Ease ease);
    void LayOut(float distance);

    base::Ref<engine::RectTransform> _lower;
    // The upper scrim is cut into the four pieces around the goals.
    base::Ref<engine::RectTransform> _leftOfGoals, _rightOfGoals, _aboveGoals, _belowGoals;
    float _yOffset = 27, _originDistance = 1000, _showDuration = 0.25f, _hideDuration = 0.25f;

    BoardAndGoals _lit;   // in this object's space
    float _distance = 0;  // of the scrims from the board
    engine::Tween _slide;
};

}  // namespace Zelk
