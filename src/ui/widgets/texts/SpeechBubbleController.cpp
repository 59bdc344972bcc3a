#include "ui/widgets/texts/SpeechBubbleController.h"

namespace Zelk {

DESCRIBE(SpeechBubbleController, BASE(engine::Component), METHOD(Close));

// For a button to call: tries a tooltip out at this object's place.
class SpeechBubbleLauncher : public engine::Component {
public:
    DESCRIBED;
    void OnClick() { _speechBubbleController->Show(Owner(), "Pam!", true); }

private:
    base::Ref<SpeechBubbleController> _speechBubbleController;
};
DESCRIBE(SpeechBubbleLauncher, BASE(engine::Component), FIELD(_speechBubbleController), METHOD(OnClick));

void SpeechBubbleController::Show(const engine::SceneObject& about, const std::string& text, bool localized) {
    auto& bubble = *GetComponent<GenericSpeechBubble>();
    Close();
    localized ? bubble.ShowSpeechBubble(text, about) : bubble.Say(text, about);
    bubble.ResetAutoHide();
    Start(CloseAtNextRelease());
}

// Not at the release that has opened it.
base::Async<> SpeechBubbleController::CloseAtNextRelease() {
    engine::Touches::TouchUp.RemoveAll(this);
    co_await base::NextFrame();
    engine::Touches::TouchUp.Add(this, &SpeechBubbleController::OnRelease);
}

void SpeechBubbleController::OnRelease(const engine::Gesture&) {
    engine::Touches::TouchUp.RemoveAll(this);
    Close();
}

}  // namespace Zelk
