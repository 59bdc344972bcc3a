/*
 * Changes how buttons look and react while they are off or busy. The switcher remembers the last
 * state it has shown and fades the inactive graphics when that changes; the waiting button swaps
 * its content for an indicator.
 */
#include "ui/buttons/ButtonStates.h"

namespace Zelk {

DESCRIBE(ButtonActiveStateSwitcher, BASE(engine::Component), FIELD(_inactiveState), FIELD(_activeState),
         METHOD(SetButtonInteractableAnimated));
DESCRIBE(WaitingButton, BASE(engine::Component), FIELD(_content), FIELD(_indicator), METHOD(SetWaiting));

namespace {

constexpr float fadingDuration = 0.3f;

}  // namespace

void ButtonActiveStateSwitcher::SetInteractableAnimated(engine::Button& button, bool interactable) {
    button.interactable = interactable;
    if (auto* switcher = button.GetComponent<ButtonActiveStateSwitcher>()) {
        switcher->SetButtonInteractableAnimated(interactable);
    }
}

void ButtonActiveStateSwitcher::SetButtonInteractableAnimated(bool interactable) {
    Button().interactable = interactable;
    // While the object is inactive only the flag changes, and OnEnable brings the look up to date
    // later.
    if (!IsActive() || _lastInteractableState == interactable) return;
    // This asks whether a state is known, not whether it was true: after a last state of false it
    // still fades for 0.3 seconds.
    RefreshVisualState(_lastInteractableState ? fadingDuration : 0);
    auto* target = GetComponent<engine::Graphic>();
    if (!target || !_fade.IsActive()) return;
    target->raycastTarget = false;
    _fade.OnEnd(target, [target] { target->raycastTarget = true; });
}

void ButtonActiveStateSwitcher::RefreshVisualState(float duration, base::Delegate<> callback) {
    const bool reacts = Button().interactable;
    // With a duration, an unchanged state ends here and the callback is not called. With zero the
    // look is applied again regardless, which OnEnable relies on.
    if (std::exchange(_lastInteractableState, reacts) == reacts && duration > 0) return;
    _fade.Kill();
    if (_activeState) _activeState->SetActive(reacts);
    // The alpha is that of the inactive look, so it runs against the state: from 0 to 1 when the
    // button stops reacting, from 1 to 0 when it reacts again.
    _fade = engine::Tween::Value(this, float(reacts), float(!reacts), duration, [this](float alpha) { Fade(alpha); });
    _fade.SetEase(engine::Ease::Linear).OnComplete(std::move(callback));
    if (duration <= 0) _fade.Kill(true);
}

void ButtonActiveStateSwitcher::Fade(float alpha) {
    for (const auto& graphic : _inactiveState) {
        if (!graphic) continue;
        graphic->Owner().SetActive(true);
        graphic->color.a = alpha;
    }
}

void WaitingButton::SetWaiting(bool waiting) {
    _content->SetActive(!waiting);
    _indicator->SetActive(waiting);
    Owner().GetOrAddComponent<engine::CanvasGroup>().interactable = !waiting;
}

base::Async<> WaitingButton::WaitFor(base::Async<> work) {
    SetWaiting(true);
    while (!work.IsDone()) co_await base::NextFrame();
    SetWaiting(false);
}

}  // namespace Zelk
