#include "engine/ui/TextInput.h"

#include "base/Clock.h"
#include "base/Utf8.h"
#include "engine/ui/Canvas.h"

#include <algorithm>

namespace engine {

DESCRIBE(TextInput, BASE(Component), FIELD(label), FIELD(hint), FIELD(caret), FIELD(maxLength), FIELD(multiline),
         FIELD(password), FIELD(allowed), FIELD(previous), FIELD(next), PROPERTY(Text).Named("text"));

void TextInput::SetText(std::string text) {
    _letters = base::FromUtf8(text);
    _text = base::ToUtf8(_letters);
    _caret = _letters.size();
    if (IsActive()) Show();
}

void TextInput::Focus() {
    if (IsActive() && CanvasGroup::Allows(Owner())) Keyboard::Focus(this);
}

void TextInput::Unfocus() {
    if (IsFocused()) Keyboard::Focus(nullptr);
}

void TextInput::OnFocus(bool gained) {
    _composing.clear();
    _touched = base::Clock::RealTime();
    Show();
    if (!gained) Ended.Guarded(_text);
}

// As Arabic and Hebrew do.
static bool RunsLeft(const TextGlyph& glyph) { return glyph.end < (glyph.corners[0].x + glyph.corners[3].x) / 2; }
static float StartOf(const TextGlyph& glyph) { return glyph.corners[RunsLeft(glyph) ? 3 : 0].x; }

// The caret goes to the nearest gap between letters.
void TextInput::OnPointerClick(const Pointer& pointer) {
    Focus();
    if (!label || !IsFocused()) return;
    Rect area = label->Owner().Rect()->Rect();
    float x = Canvas::LocalPoint(label->Owner(), pointer.position).x - area.x;
    size_t caret = 0;
    for (const auto& glyph : label->Block().Glyphs()) {
        if (glyph.character < 0) continue;
        const bool isBehind = ((StartOf(glyph) + glyph.end) / 2 < x) != RunsLeft(glyph);
        if (isBehind) caret = std::max(caret, size_t(glyph.character) + 1);
    }
    _caret = std::min(caret, _letters.size());
    Show();
}

void TextInput::Edit(std::u32string letters, size_t caret) {
    bool changed = letters != _letters;
    _letters = std::move(letters);
    _caret = std::min(caret, _letters.size());
    _touched = base::Clock::RealTime();
    if (changed) _text = base::ToUtf8(_letters);
    Show();
    if (changed) Changed.Guarded(_text);
}

void TextInput::OnText(const std::string& typed) {
    _composing.clear();
    std::u32string letters = base::FromUtf8(typed), only = base::FromUtf8(allowed);
    std::erase_if(letters, [&](char32_t letter) {
        if (letter == '\n') return !multiline;
        return letter < 32 || (!only.empty() && only.find(letter) == only.npos);
    });
    if (maxLength > 0) letters.resize(std::min(letters.size(), size_t(std::max(0, maxLength - int(_letters.size())))));
    std::u32string all = _letters;
    all.insert(_caret, letters);
    Edit(std::move(all), _caret + letters.size());
}

void TextInput::OnCompose(const std::string& text) {
    _composing = text;
    Show();
}

void TextInput::OnKey(Key key, bool shift) {
    std::u32string all = _letters;
    switch (key) {
    case Key::Backspace:
        if (_caret == 0) return;
        all.erase(_caret - 1, 1);
        return Edit(std::move(all), _caret - 1);
    case Key::Delete:
        if (_caret < all.size()) all.erase(_caret, 1);
        return Edit(std::move(all), _caret);
    case Key::Left:
        return Edit(std::move(all), _caret > 0 ? _caret - 1 : 0);
    case Key::Right:
        return Edit(std::move(all), _caret + 1);
    case Key::Home:
        return Edit(std::move(all), 0);
    case Key::End:
        return Edit(std::move(all), all.size());
    case Key::Enter: {
        if (multiline) return OnText("\n");
        base::Ref<TextInput> self = this;
        Submitted.Guarded(_text);
        if (self) Unfocus();
        return;
    }
    case Key::Tab:
        if (auto& other = shift ? previous : next) other->Focus();
        return;
    case Key::Escape:
        return Unfocus();
    case Key::Other:
        return;
    }
}

Rect TextInput::ScreenArea() const { return Canvas::ScreenRect(*Owner().Rect()); }

void TextInput::Show() {
    if (hint) hint->Owner().SetActive(_letters.empty() && _composing.empty());
    if (label) {
        std::string shown = password ? base::ToUtf8(std::u32string(_letters.size(), U'•')) : _text;
        if (!_composing.empty()) {
            shown = base::ToUtf8(std::u32string_view(_letters).substr(0, _caret)) + _composing +
                    base::ToUtf8(std::u32string_view(_letters).substr(_caret));
        }
        label->tags = false;
        label->text = shown;
    }
    PlaceCaret();
}

void TextInput::PlaceCaret() {
    if (!caret) return;
    // It blinks, and is steady while one types.
    double since = base::Clock::RealTime() - _touched;
    caret->Owner().SetActive(IsFocused() && (since < 0.5 || std::fmod(since, 1.0) < 0.5));
    if (!label || !caret->Owner().Active()) return;
    Rect area = label->Owner().Rect()->Rect();
    Vec2 place{area.Centre().x, area.Centre().y};
    if (label->align == TextAlign::Left) place.x = area.x;
    size_t before = _caret + base::FromUtf8(_composing).size();
    for (const auto& glyph : label->Block().Glyphs()) {
        if (glyph.character < 0) continue;
        if (size_t(glyph.character) < before) place.x = area.x + glyph.end;
        if (size_t(glyph.character) == before) place.x = area.x + StartOf(glyph);
    }
    SceneObject& object = caret->Owner();
    Vec3 world = label->Owner().ToWorld().Point(place);
    object.SetPosition({world.x, object.Position().y, object.Position().z});
}

void TextInput::OnUpdate() {
    if (IsFocused()) PlaceCaret();
}

}  // namespace engine
