#pragma once

#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// Lets the button beside it say a text in a bubble that many may share. A second tap closes that.
class SpeechBubbleTriggerButton : public engine::Component {
public:
    DESCRIBED;
    base::Ref<GenericSpeechBubble> Target;  // none: a tap does nothing
    void SetText(std::string textId, std::string argument);

protected:
    void OnCreate() override;

private:
    void OnClickHandler();

    std::string _localizedTextUid, _argument;
    base::Ref<engine::SceneObject> _positionProvider;  // none: the button itself
    bool _keepPosition = false;                        // the bubble stays where it is
};

}  // namespace Zelk
