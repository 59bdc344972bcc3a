#pragma once

#include "config/tables/Dialogs.h"
#include "engine/ui/Image.h"
#include "hud/dialogs/NarrativeCharacterWidget.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

struct SpeechBubbleColorSettings {
    DESCRIBED;
    SpeechBubbleColorPalette ColorPalette = SpeechBubbleColorPalette::Blue;
    engine::Color MessageTextColor, TagBackgroundColor, TagOutlineColor;
};

// The bubble of one phrase. It grows from its tip, which is over the speaker, and writes its words letter by letter.
class GenericNarrativeMessage : public engine::Component {
public:
    DESCRIBED;

    void Setup(const NarrativeCharacterWidget& speaker, const PBConfig::Phrase& phrase);
    base::Async<> Show();  // ends with the last letter
    void FastForward() { _motion.Kill(true); }
    base::Async<> Hide();  // and then it is destroyed

private:
    const SpeechBubbleColorSettings& GetSettings(SpeechBubbleColorPalette palette) const;

    base::Ref<engine::SceneObject> _tip, _body, _tag;
    base::Ref<engine::SceneObject> _goOn;  // beckons once all is written
    base::Ref<LocalizedText> _tagText, _messageText;
    std::vector<SpeechBubbleColorSettings> _colorSettingsList;
    float _lettersPerSecond = 70;

    engine::Tween _motion;
};

}  // namespace Zelk
