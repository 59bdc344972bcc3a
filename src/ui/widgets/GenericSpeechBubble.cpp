/*
 * Shows a text in a bubble whose tip points at an object. Say sets the text, lets PointAt choose
 * size, side and position, and then opens the bubble; a tap, the timer or another bubble closes
 * it. One bubble is open at a time, tracked by the shared _open.
 */
#include "ui/widgets/GenericSpeechBubble.h"

#include "engine/scene/Screen.h"
#include "engine/ui/Canvas.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Tween;
using engine::Vec2;

DESCRIBE(GenericSpeechBubble, BASE(engine::Component), FIELD(autoHideDelay), FIELD(maxWidth), FIELD(tip),
         FIELD(padding), FIELD(_bubble), FIELD(_plate), FIELD(_text), FIELD(_button), METHOD(ShowSpeechBubble),
         METHOD(HideSpeechBubble));

void GenericSpeechBubble::OnCreate() {
    if (_button) _button->Clicked.Add(this, &GenericSpeechBubble::HideSpeechBubble);
}

void GenericSpeechBubble::Say(const std::string& text, const engine::SceneObject& about) {
    // Asking again about the same object closes the bubble. For another object it moves there and
    // pops anew, with no Shown(false) in between.
    if (_isShown && _about == &about) return HideSpeechBubble();
    _about = &about;
    _text->text = text;
    PointAt(about);
    ShowSpeechBubble();
}

// The body lies towards the middle of the screen, seen from the tip.
void GenericSpeechBubble::PointAt(const engine::SceneObject& object) {
    const engine::Rect target = engine::Canvas::ScreenRect(*object.Rect()), screen = engine::Screen::SafeArea();
    Vec2 words = _text->PreferredSize(0);
    if (words.x > maxWidth) words = {maxWidth, _text->PreferredSize(maxWidth).y};
    // At least 2.2 times the tip's distance from the edge, so the tip stays in its own half: with
    // tip.x 40 the width is 88 or more, and the pivot at most 0.45.
    const Vec2 size{std::max(2.2f * tip.x, words.x + padding.x + padding.z), words.y + padding.y + padding.w};

    const bool isRight = target.Centre().x > screen.Centre().x;
    // With the safe area ending at 1900, a target whose top is at 1800 has no room for a bubble
    // 150 high, which then goes below.
    const bool isBelow = target.Max().y + size.y > screen.Max().y;
    const Vec2 pivot = tip / size;
    // The pivot lies on the tip, so placing the bubble places the tip.
    _bubble->SetPivot({isRight ? 1 - pivot.x : pivot.x, isBelow ? 1 - pivot.y : pivot.y});
    _bubble->SetSize(size);
    _plate->Owner().SetLocalScale({isRight ? -1.0f : 1.0f, isBelow ? -1.0f : 1.0f, 1});
    const float above = isBelow ? padding.y : padding.w, below = isBelow ? padding.w : padding.y;
    _text->Owner().Rect()->SetInset({padding.x, below, padding.z, above});

    const Vec2 at{target.Centre().x, isBelow ? target.y : target.Max().y};
    _bubble->Owner().SetLocalPosition({engine::Canvas::LocalPoint(*_bubble->Owner().Parent(), at)});
}

void GenericSpeechBubble::ShowSpeechBubble() {
    if (_open && _open != this) _open->HideSpeechBubble();
    _open = this;
    // A vanish still running would switch the bubble off once it completed.
    _motion.Kill();
    _autoHide.Kill();
    _bubble->Owner().SetActive(true);
    _motion = Tween::Play(_bubble->Owner(), "pop");
    if (autoHideDelay > 0) {
        _autoHide = Tween::Wait(autoHideDelay).SetOwner(this).OnComplete(this, &GenericSpeechBubble::HideSpeechBubble);
    }
    AudioProxy::PlaySound("GenericButtonTap");
    _isShown = true;
    Shown(true);
}

void GenericSpeechBubble::HideSpeechBubble() {
    if (!_isShown) return;
    Close();
    _motion = Tween::Play(_bubble->Owner(), "vanish").OnComplete(this, [this] { _bubble->Owner().SetActive(false); });
}

void GenericSpeechBubble::OnDisable() {
    // Close only if shown, so that listeners are not told twice.
    if (_isShown) Close();
    _motion.Kill();
    if (_bubble) _bubble->Owner().SetActive(false);
}

void GenericSpeechBubble::Close() {
    _motion.Kill();
    _autoHide.Kill();
    _isShown = false;
    Shown(false);
}

}  // namespace Zelk
