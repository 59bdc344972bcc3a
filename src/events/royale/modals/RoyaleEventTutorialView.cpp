/*
 * Leads through the tutorial by moving one object at a time under this view and back again.
 * ActivateTutorialStep lifts the object and notes where it came from; LeaveStep returns it, both
 * between steps and in Finish.
 */
#include "events/royale/modals/RoyaleEventTutorialView.h"

#include "core/device/IVibrationsWrapper.h"
#include "engine/scene/SceneObject.h"

namespace Zelk {

DESCRIBE(RoyaleEventTutorialView, BASE(ContextedUiBehaviour), FIELD(_nextStepButton), FIELD(_tutorialSteps),
         FIELD(_tutorialStepObjects), FIELD(_nonInteractableCanvasPauseDuration));

void RoyaleEventTutorialView::OnCreate() {
    ContextedUiBehaviour::OnCreate();
    _nextStepButton->Clicked.Add(this, &RoyaleEventTutorialView::NextStepButtonHandler);
}

void RoyaleEventTutorialView::InitWithContextInternal(IContext& context) {
    _vibrations = context.Find<IVibrationsWrapper>();
}

void RoyaleEventTutorialView::Launch() {
    Owner().SetActive(true);
    LazyInit();
    ActivateTutorialStep(0);
}

void RoyaleEventTutorialView::Finish() {
    LeaveStep();
    Owner().SetActive(false);
}

void RoyaleEventTutorialView::NextStepButtonHandler() {
    if (!_pause.IsActive()) ActivateTutorialStep(_currentStepIndex + 1);
}

void RoyaleEventTutorialView::ActivateTutorialStep(size_t index) {
    // A step needs both a bubble and an object, so the shorter list sets the end.
    if (index >= std::min(_tutorialSteps.size(), _tutorialStepObjects.size())) return Finish();
    // Has to run before the index changes, since LeaveStep finds the lifted object through the old
    // one.
    LeaveStep();
    _currentStepIndex = index;
    if (_vibrations) _vibrations->PlayHaptic(ImpactPreset::MediumImpact);
    _tutorialSteps[index]->SetActive(true);

    engine::SceneObject& lifted = *_tutorialStepObjects[index];
    // Parent and sibling index are read before SetParent, which replaces both.
    _parentOfLifted = lifted.Parent();
    _siblingIndexOfLifted = lifted.SiblingIndex();
    lifted.SetParent(&Owner());
    lifted.MoveToBack();
    _pause = engine::Tween::Wait(_nonInteractableCanvasPauseDuration).SetOwner(this);
}

void RoyaleEventTutorialView::LeaveStep() {
    // Makes Finish harmless when nothing is lifted, as when the window is refreshed without a
    // tutorial.
    if (!_parentOfLifted) return;
    engine::SceneObject& lifted = *_tutorialStepObjects[_currentStepIndex];
    lifted.SetParent(std::exchange(_parentOfLifted, nullptr).Get());
    lifted.SetSiblingIndex(_siblingIndexOfLifted);
    _tutorialSteps[_currentStepIndex]->SetActive(false);
}

}  // namespace Zelk
