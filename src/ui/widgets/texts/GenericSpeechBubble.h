#pragma once

#include "core/device/IVibrationsWrapper.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Says something about what was tapped, and goes with a tap, after a while, or when another one opens.
//
//     _bubble->Say(_localization->getLocalizedText("LIVES_HINT"), *_heart);
class GenericSpeechBubble : public ContextedUiBehaviour {
public:
    DESCRIBED;
    float autoHideDelay = 4;               // 0: it stays
    float maxWidth = 620;                  // of the text
    engine::Vec2 tip{76, 12};              // of the picture, from its lower left
    engine::Vec4 padding{44, 76, 44, 36};  // around the text

    // Its tip stands on the object, or below it where there is no room above. Said again, it closes.
    void Say(const std::string& text, const engine::SceneObject& about);
    void ShowSpeechBubble(const std::string& textId, const engine::SceneObject& about,
                          const std::vector<base::FormatArgument>& args = {});
    void ShowSpeechBubble();  // where it stands, with the text that it has
    void HideSpeechBubble();
    void ToggleSpeechBubble();
    void SetLocalizedText(const std::string& textId, const std::vector<base::FormatArgument>& args = {});
    void ResetAutoHide() { _autoHide.Kill(); }  // this time it stays
    bool IsShown() const { return _isShown; }
    base::Event<bool> Shown;

protected:
    void InitWithContextInternal(IContext& context) override { _vibrations = context.Find<IVibrationsWrapper>(); }
    void OnCreate() override;
    void OnDisable() override;

private:
    void PointAt(const engine::SceneObject& object);
    void Close();
    void SetShown(bool shown);

    static inline base::Ref<GenericSpeechBubble> _open;  // only one at a time

    base::Ref<engine::RectTransform> _bubble;
    base::Ref<engine::RectTransform> _plate;  // its picture, which is mirrored as needed
    base::Ref<engine::Label> _text;
    base::Ref<engine::Button> _button;
    std::vector<base::Ref<engine::SceneObject>> _dependentGameObjects;  // on only while it speaks
    base::Ref<IVibrationsWrapper> _vibrations;
    base::Ref<const engine::SceneObject> _about;
    bool _isShown = false;
    engine::Tween _motion, _autoHide;
};

}  // namespace Zelk
