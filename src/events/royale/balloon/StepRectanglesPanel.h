#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/CanvasPart.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// One step of a round: it glows while it is the last one won, and has a tick from then on.
class StepRectangleView : public engine::Component {
public:
    DESCRIBED;
    void SetSelectedInstantly(bool isSelected);
    void TweenSelected(bool isSelected, float seconds);
    void SetActivated(bool isActivated) { _tick->SetActive(isActivated); }

private:
    base::Ref<engine::CanvasGroup> _selectedState;
    base::Ref<engine::SceneObject> _tick;
    engine::Tween _tweener;
};

// The column of steps beside the balloon, along a bar. The index -1 stands for no step yet.
class StepRectanglesPanel : public engine::Component {
public:
    DESCRIBED;
    void SetStepSelected(int stepIndex);
    void TweenStepSelected(int stepIndex);  // from the one that was set
    void MakeStepsFade();

private:
    float StepToFillPercent(int stepIndex) const { return float(stepIndex) / float(_stepRectangleView.size() - 1); }
    void ActivateUpTo(int stepIndex);

    base::Ref<ProgressBar> _verticalProgressBar;
    std::vector<base::Ref<StepRectangleView>> _stepRectangleView;
    float _fadeAlphaTweenDuration = 0.33f, _stepSelectionDuration = 0.33f, _progressBarStepMotionDuration = 0.33f;

    int _lastSetStep = -1;
    engine::Tween _fading, _activation;
};

}  // namespace Zelk
