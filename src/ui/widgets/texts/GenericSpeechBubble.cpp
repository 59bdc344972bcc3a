/*
 * Places a speech bubble at an object, sizes it to its words, and opens and closes it. Say sets
 * the text, lets PointAt measure and place it, and then shows it. Hiding and disabling both go
 * through Close, which stops the tweens, and SetShown passes each change on to the dependent
 * objects and to the listeners of Shown. The static _open lets a new bubble close the one before
 * it.
 */
#include "ui/widgets/texts/GenericSpeechBubble.h"

#include "engine/scene/Screen.h"
#include "engine/ui/Canvas.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/texts/SpeechBubbleController.h"

namespace Zelk {

using engine::Tween;
using engine::Vec2;

DESCRIBE(GenericSpeechBubble, BASE(ContextedUiBehaviour), FIELD(autoHideDelay), FIELD(maxWidth), FIELD(tip),
         FIELD(padding), FIELD(_bubble), FIELD(_plate), FIELD(_text), FIELD(_button), FIELD(_dependentGameObjects),
         METHOD(ShowSpeechBubble, void()), METHOD(ToggleSpeechBubble), METHOD(HideSpeechBubble));

// A tooltip would rather hang below what it explains, and has a sound of its own.
static bool IsTooltip(GenericSpeechBubble& bubble) { return bubble.GetComponent<SpeechBubbleController>() != nullptr; }

void GenericSpeechBubble::OnCreate() {
    LazyInit();
    if (_button) _button->Clicked.Add(this, &GenericSpeechBubble::HideSpeechBubble);
}

void GenericSpeechBubble::Say(const std::string& text, const engine::SceneObject& about) {
    // _about outlives the closing, so _isShown has to be asked as well. Another object moves the
    // open bubble instead of closing it.
    if (_isShown && _about == &about) return HideSpeechBubble();
    _about = &about;
    _text->text = text;
    // Needs the new text in the label, since it measures it.
    PointAt(about);
    ShowSpeechBubble();
}

void GenericSpeechBubble::SetLocalizedText(const std::string& textId, const std::vector<base::FormatArgument>& args) {
    _text->Owner().GetOrAddComponent<LocalizedText>().SetTextId(textId, args);
}

void GenericSpeechBubble::ShowSpeechBubble(const std::string& textId, const engine::SceneObject& about,
                                           const std::vector<base::FormatArgument>& args) {
    SetLocalizedText(textId, args);
    // LocalizedText has just written into this same label, so Say gets the finished words and
    // measures those.
    Say(_text->text, about);
}

// The body lies towards the middle of the screen, seen from the tip.
void GenericSpeechBubble::PointAt(const engine::SceneObject& object) {
    const engine::Rect target = engine::Canvas::ScreenRect(*object.Rect()), screen = engine::Screen::SafeArea();
    Vec2 words = _text->PreferredSize(0);
    // The body reaches tip.x past the target on the near side, so that much is added to the wider
    // side. On a screen 1000 wide with the target in the middle, room is 500 + 76 = 576, which
    // leaves 488 for the words with the default padding.
    const float room = std::max(target.Centre().x - screen.x, screen.Max().x - target.Centre().x) + tip.x;
    const float widest = std::min(maxWidth, room - padding.x - padding.z);
    if (words.x > widest) words = {widest, _text->PreferredSize(widest).y};
    // At least 2.2 times tip.x wide, so that the tip stays in its own half of the picture, also
    // when mirrored.
    const Vec2 size{std::max(2.2f * tip.x, words.x + padding.x + padding.z), words.y + padding.y + padding.w};

    const bool isRight = target.Centre().x > screen.Centre().x;
    const bool fitsAbove = target.Max().y + size.y <= screen.Max().y, fitsBelow = target.y - size.y >= screen.y;
    // If neither side has room, a tooltip goes above and any other bubble below.
    const bool isBelow = IsTooltip(*this) ? fitsBelow : !fitsAbove;
    // The pivot is the tip as a share of the size, so placing the bubble places its tip. For 400
    // by 240 it is 0.19 and 0.05; in the right half of the screen x becomes 0.81, and below the
    // target y becomes 0.95.
    const Vec2 pivot = tip / size;
    _bubble->SetPivot({isRight ? 1 - pivot.x : pivot.x, isBelow ? 1 - pivot.y : pivot.y});
    _bubble->SetSize(size);
    _plate->Owner().SetLocalScale({isRight ? -1.0f : 1.0f, isBelow ? -1.0f : 1.0f, 1});
    // padding.y is for the side with the tip, so it changes places with padding.w when the bubble
    // hangs below.
    const float above = isBelow ? padding.y : padding.w, below = isBelow ? padding.w : padding.y;
    _text->Owner().Rect()->SetInset({padding.x, below, padding.z, above});

    const Vec2 at{target.Centre().x, isBelow ? target.y : target.Max().y};
    _bubble->Owner().SetLocalPosition({engine::Canvas::LocalPoint(*_bubble->Owner().Parent(), at)});
}

void GenericSpeechBubble::ShowSpeechBubble() {
    if (_open && _open != this) _open->HideSpeechBubble();
    _open = this;
    // A vanish that is still running would switch the bubble off at its end.
    _motion.Kill();
    _autoHide.Kill();
    _bubble->Owner().SetActive(true);
    _motion = Tween::Play(_bubble->Owner(), "pop");
    if (autoHideDelay > 0) {
        _autoHide = Tween::Wait(autoHideDelay).SetOwner(this).OnComplete(this, &GenericSpeechBubble::HideSpeechBubble);
    }
    AudioProxy::PlaySound(IsTooltip(*this) ? "SpeechBubbleShow" : "GenericButtonTap");
    if (_vibrations) _vibrations->PlayHaptic(ImpactPreset::MediumImpact);
    // Comes last, so that listeners of Shown find the bubble switched on and its timer set.
    SetShown(true);
}

void GenericSpeechBubble::ToggleSpeechBubble() { _isShown ? HideSpeechBubble() : ShowSpeechBubble(); }

void GenericSpeechBubble::HideSpeechBubble() {
    if (!_isShown) return;
    // Close kills _motion, so it has to come before the vanish is started. From here on the bubble
    // counts as hidden, though its picture is still going.
    Close();
    _motion = Tween::Play(_bubble->Owner(), "vanish").OnComplete(this, [this] { _bubble->Owner().SetActive(false); });
}

void GenericSpeechBubble::OnDisable() {
    if (_isShown) Close();
    // Needed even though Close does the same: after HideSpeechBubble the vanish may still run
    // while _isShown is already false.
    _motion.Kill();
    if (_bubble) _bubble->Owner().SetActive(false);
}

void GenericSpeechBubble::Close() {
    _motion.Kill();
    _autoHide.Kill();
    SetShown(false);
}

void GenericSpeechBubble::SetShown(bool shown) {
    // Set before the event, so that a listener that asks IsShown gets the new value. Showing an
    // open bubble again raises Shown(true) once more, with no false in between.
    _isShown = shown;
    for (const auto& object : _dependentGameObjects) {
        if (object) object->SetActive(shown);
    }
    Shown(shown);
}

}  // namespace Zelk
