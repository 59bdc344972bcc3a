#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"

namespace Zelk {

// Beside a button: fades a second look over it while it does not react. Taps wait for the end of that.
class ButtonActiveStateSwitcher : public engine::Component {
public:
    DESCRIBED;
    // For any button; one without a switcher changes at once.
    static void SetInteractableAnimated(engine::Button& button, bool interactable);

    void SetButtonInteractableAnimated(bool interactable);
    void RefreshVisualState(float duration, base::Delegate<> callback = nullptr);

protected:
    void OnEnable() override { RefreshVisualState(0); }

private:
    engine::Button& Button() const { return *GetComponent<engine::Button>(); }
    void Fade(float alpha);

    std::vector<base::Ref<engine::Graphic>> _inactiveState;  // its images and its text
    base::Ref<engine::SceneObject> _activeState;             // there only while it reacts
    std::optional<bool> _lastInteractableState;
    engine::Tween _fade;
};

// Beside a button whose answer takes a while: it cannot be tapped again, and shows that something is being done.
//
//     _buy->WaitFor(_store->Buy(offer));
class WaitingButton : public engine::Component {
public:
    DESCRIBED;
    void SetWaiting(bool waiting);
    bool IsWaiting() const { return _indicator->Active(); }
    // Until that has ended, in whatever way.
    base::Async<> WaitFor(base::Async<> work);

private:
    base::Ref<engine::SceneObject> _content, _indicator;
};

}  // namespace Zelk
