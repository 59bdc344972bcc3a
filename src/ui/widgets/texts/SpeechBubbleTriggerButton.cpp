/*
 * Makes its object a button that opens or closes a speech bubble with a localized text and one
 * argument.
 */
#include "ui/widgets/texts/SpeechBubbleTriggerButton.h"

namespace Zelk {

DESCRIBE(SpeechBubbleTriggerButton, BASE(engine::Component), FIELD(Target), FIELD(_localizedTextUid),
         FIELD(_positionProvider), FIELD(_keepPosition));

void SpeechBubbleTriggerButton::OnCreate() {
    Owner().GetOrAddComponent<engine::Button>().Clicked.Add(this, &SpeechBubbleTriggerButton::OnClickHandler);
}

// Only stores the words; a bubble that is already open gets them at the next click.
void SpeechBubbleTriggerButton::SetText(std::string textId, std::string argument) {
    _localizedTextUid = std::move(textId);
    _argument = std::move(argument);
}

void SpeechBubbleTriggerButton::OnClickHandler() {
    if (!Target) return;
    // Without _keepPosition the bubble is placed anew at each opening, and a second click for the
    // same object closes it. With it, the text is exchanged and the bubble toggled where it
    // stands.
    if (!_keepPosition)
        return Target->ShowSpeechBubble(_localizedTextUid, _positionProvider ? *_positionProvider : Owner(),
                                        {_argument});
    Target->SetLocalizedText(_localizedTextUid, {_argument});
    Target->ToggleSpeechBubble();
}

}  // namespace Zelk
