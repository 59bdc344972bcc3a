#pragma once

#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// Beside a GenericSpeechBubble: makes a tooltip of it, which goes as soon as a finger is lifted anywhere.
class SpeechBubbleController : public engine::Component {
public:
    DESCRIBED;
    void Show(const engine::SceneObject& about, const std::string& text, bool localized);
    void Close() { GetComponent<GenericSpeechBubble>()->HideSpeechBubble(); }

private:
    base::Async<> CloseAtNextRelease();
    void OnRelease(const engine::Gesture&);
};

}  // namespace Zelk
