#pragma once

#include "base/Enum.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"

namespace Zelk {

ENUM(NarrativeCharacterAnimationType, Tween, Animator);
ENUM(SpeechBubbleType, LeftHandGeneric, RightHandGeneric);
ENUM(SpeechBubbleColorPalette, Blue, Red);

// Brings a speaker in and out, and knows where and how he speaks. Each of a dialog's four places is one; a character
// who has one of his own needs no place.
class NarrativeCharacterWidget : public engine::Component {
public:
    DESCRIBED;

    // Each ends when the way in or out has, or is cut short.
    base::Async<> Show();
    base::Async<> Hide();
    void FinishMotion();
    void Reset();

    // In its parent's space, once it has come in.
    engine::Vec2 MessagePosition() const;
    SpeechBubbleType BubbleType() const { return _speechBubbleType; }
    SpeechBubbleColorPalette Palette() const { return _speechBubbleColorPalette; }

private:
    base::Async<> Move(const char* state, engine::Vec2 to, float seconds, const engine::Curve& curve);

    base::Ref<engine::SceneObject> _messagePositionTarget;
    NarrativeCharacterAnimationType _animationType = NarrativeCharacterAnimationType::Tween;
    engine::Vec2 _hiddenPosition, _shownPosition;
    float _showDuration = 1, _hideDuration = 1;
    engine::Curve _showAnimCurve, _hideAnimCurve;
    base::Ref<engine::Animator> _animator;  // with the states "Show" and "Hide", a second each, and "Idle"
    SpeechBubbleType _speechBubbleType = SpeechBubbleType::LeftHandGeneric;
    SpeechBubbleColorPalette _speechBubbleColorPalette = SpeechBubbleColorPalette::Blue;

    engine::Tween _motion;
};

// On a character who speaks from elsewhere than his place expects, because he is small, or leans.
class DialogCharacterAnchorOverride : public engine::Component {
public:
    DESCRIBED;
    float Height = 200, HorizontalOffest = 0;
};

}  // namespace Zelk
