#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class IVibrationsWrapper;

// Darkens the round's window, and lifts one part of it after the other out of the dark, each with a speech bubble.
class RoyaleEventTutorialView : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Launch();
    void Finish();  // at any step

protected:
    void OnCreate() override;
    void InitWithContextInternal(IContext& context) override;

private:
    void NextStepButtonHandler();
    void ActivateTutorialStep(size_t index);
    void LeaveStep();

    base::Ref<engine::Button> _nextStepButton;
    std::vector<base::Ref<engine::SceneObject>> _tutorialSteps, _tutorialStepObjects;  // a bubble, and what it is about
    float _nonInteractableCanvasPauseDuration = 0.7f;

    base::Ref<IVibrationsWrapper> _vibrations;
    size_t _currentStepIndex = 0;
    base::Ref<engine::SceneObject> _parentOfLifted;  // null while nothing is lifted
    int _siblingIndexOfLifted = 0;
    engine::Tween _pause;  // so that a double tap skips no step
};

}  // namespace Zelk
