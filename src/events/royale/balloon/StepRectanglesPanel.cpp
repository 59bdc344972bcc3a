/*
 * Shows the progress of a round as a column of steps with a bar. SetStepSelected puts everything
 * in place at once and remembers the index; TweenStepSelected then moves on from that index, so it
 * has to come second. Glow, bar and ticks are driven separately, and the ticks come last.
 */
#include "events/royale/balloon/StepRectanglesPanel.h"

#include "engine/scene/SceneObject.h"

namespace Zelk {

DESCRIBE(StepRectangleView, BASE(engine::Component), FIELD(_selectedState), FIELD(_tick));
DESCRIBE(StepRectanglesPanel, BASE(engine::Component), FIELD(_verticalProgressBar), FIELD(_stepRectangleView),
         FIELD(_fadeAlphaTweenDuration), FIELD(_stepSelectionDuration), FIELD(_progressBarStepMotionDuration));

void StepRectangleView::SetSelectedInstantly(bool isSelected) {
    _tweener.Kill();
    _selectedState->alpha = isSelected ? 1 : 0;
}

void StepRectangleView::TweenSelected(bool isSelected, float seconds) {
    _tweener.Kill();
    _tweener =
        engine::Tween::Fade(_selectedState->Owner(), isSelected ? 1 : 0, seconds).SetEase(engine::Ease::InOutQuad);
    // Only the step that gains the glow bounces, for twice as long as the glow takes to come up.
    if (isSelected) engine::Tween::PunchScale(Owner(), {0.3f, 0.3f, 0}, 2 * seconds, 4);
}

void StepRectanglesPanel::SetStepSelected(int stepIndex) {
    // A fade still running would pull the alpha down again after it is set to 1 below, and a
    // pending activation would put ticks for the older step.
    _fading.Kill();
    _activation.Kill();
    _verticalProgressBar->Clean();
    GetComponent<engine::CanvasGroup>()->alpha = 1;
    _lastSetStep = stepIndex;
    for (int i = 0; i < int(_stepRectangleView.size()); i++)
        _stepRectangleView[i]->SetSelectedInstantly(i == stepIndex);
    _verticalProgressBar->SetProgress(StepToFillPercent(stepIndex));
    ActivateUpTo(stepIndex);
}

void StepRectanglesPanel::TweenStepSelected(int stepIndex) {
    for (int i = 0; i < int(_stepRectangleView.size()); i++) {
        if (i == stepIndex || i == _lastSetStep)
            _stepRectangleView[i]->TweenSelected(i == stepIndex, _stepSelectionDuration);
    }
    _verticalProgressBar->AnimateProgressTo(StepToFillPercent(stepIndex), _progressBarStepMotionDuration,
                                            engine::Ease::InOutQuad);
    // Waits for the bar and then for as long as a selection takes: 0.66 seconds with the default
    // durations.
    _activation = engine::Tween::Wait(_progressBarStepMotionDuration + _stepSelectionDuration)
                      .SetOwner(this)
                      .OnComplete(this, [this, stepIndex] { ActivateUpTo(stepIndex); });
}

void StepRectanglesPanel::MakeStepsFade() { _fading = engine::Tween::Fade(Owner(), 0, _fadeAlphaTweenDuration); }

// Index 2 ticks the first three steps; -1 clears them all.
void StepRectanglesPanel::ActivateUpTo(int stepIndex) {
    for (int i = 0; i < int(_stepRectangleView.size()); i++) _stepRectangleView[i]->SetActivated(i <= stepIndex);
}

}  // namespace Zelk
