/*
 * Edits text letter by letter, in UTF-32, and keeps a UTF-8 copy for everyone else. Typed text and
 * the keys that edit or move the caret go through Edit, which keeps both copies in step, shows
 * them and tells Changed if the text differs. Show writes the label, with the unfinished
 * composition put in at the caret, and PlaceCaret then shifts the label so that the caret stays in
 * sight. SetText goes past Edit, so it does not tell Changed.
 */
#include "engine/ui/TextInput.h"

#include "base/Clock.h"
#include "base/Utf8.h"
#include "engine/ui/Canvas.h"

#include <algorithm>

namespace engine {

DESCRIBE(TextInput, BASE(Component), FIELD(label), FIELD(hint), FIELD(caret), FIELD(selection), FIELD(maxLength),
         FIELD(multiline), FIELD(password), FIELD(allowed), FIELD(previous), FIELD(next), PROPERTY(Text).Named("text"));

// The text is written back from the letters, so that both copies agree. Neither maxLength nor
// allowed is applied here.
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
    // Nobody can go on in the middle of dots.
    if (gained) _isAllSelected = password && !_letters.empty();
    Show();
    if (!gained) Ended.Guarded(_text);
}

void TextInput::OnPointerClick(const Pointer& pointer) {
    const size_t letter = LetterAt(pointer.position);  // as the text stands now: it may move when it gets the keyboard
    const bool isFirstTap = !IsFocused();
    Focus();
    // The keyboard may have been refused. The first tap on a password leaves it wholly selected,
    // and a later one sets the caret.
    if (!IsFocused() || (isFirstTap && _isAllSelected)) return;
    _caret = letter;
    _isAllSelected = false;
    Show();
}

// Also called with the same letters to move the caret alone; Changed is not told then. The caret
// may be given one too far, as the Right key does at the end, and is cut to the text.
void TextInput::Edit(std::u32string letters, size_t caret) {
    bool changed = letters != _letters;
    _letters = std::move(letters);
    _caret = std::min(caret, _letters.size());
    _isAllSelected = false;
    _touched = base::Clock::RealTime();
    if (changed) _text = base::ToUtf8(_letters);
    Show();
    if (changed) Changed.Guarded(_text);
}

void TextInput::OnText(const std::string& typed) {
    _composing.clear();
    std::u32string letters = base::FromUtf8(typed), only = base::FromUtf8(allowed);
    // What is pasted keeps its words apart.
    if (!multiline) std::ranges::replace(letters, U'\n', U' ');
    std::erase_if(letters, [&](char32_t letter) {
        return (letter < 32 && letter != '\n') || (!only.empty() && only.find(letter) == only.npos);
    });
    if (letters.empty()) return Show();
    std::u32string all = _isAllSelected ? U"" : _letters;
    const size_t place = std::min(_caret, all.size());
    // With maxLength 10 and 8 letters there, 2 of 5 typed ones stay. A selected text is already
    // out of the count, and one that SetText made too long takes none.
    if (maxLength > 0) letters.resize(std::min(letters.size(), size_t(std::max(0, maxLength - int(all.size())))));
    all.insert(place, letters);
    Edit(std::move(all), place + letters.size());
}

void TextInput::OnCompose(const std::string& text) {
    if (_isAllSelected && !text.empty()) Edit({}, 0);
    _composing = text;
    Show();
}

void TextInput::OnKey(Key key, bool shift) {
    std::u32string all = _letters;
    if (_isAllSelected && (key == Key::Backspace || key == Key::Delete)) return Edit({}, 0);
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
    case Key::SelectAll:
        _isAllSelected = !all.empty();
        return Show();
    case Key::Enter: {
        if (multiline) return OnText("\n");
        // A handler of Submitted may destroy this field; the reference is then empty.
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
        std::u32string shown = _letters;
        shown.insert(std::min(_caret, shown.size()), base::FromUtf8(_composing));
        label->tags = false;
        label->text = base::ToUtf8(password ? std::u32string(shown.size(), U'•') : shown);
    }
    PlaceCaret();
}

// --- The caret

// As Arabic and Hebrew do.
static bool RunsLeft(const TextGlyph& glyph) { return glyph.end < (glyph.corners[0].x + glyph.corners[3].x) / 2; }
static float StartOf(const TextGlyph& glyph) { return glyph.corners[RunsLeft(glyph) ? 3 : 0].x; }

// The letter that stands behind the gap nearest to a point.
size_t TextInput::LetterAt(Vec2 screen) const {
    if (!label) return _caret;
    const Vec2 point = Canvas::LocalPoint(label->Owner(), screen) - label->Owner().Rect()->Rect().Min();
    TextBlock& block = label->Block();
    int letter = 0;
    for (const TextLine& line : block.Lines()) {
        int first = int(_letters.size());
        for (int i = line.firstGlyph; i < line.firstGlyph + line.glyphCount; i++) {
            const TextGlyph& glyph = block.Glyphs()[size_t(i)];
            // A letter from 10 to 20 has its middle at 15: a tap at 16 is behind it, one at 14
            // before it. For letters that run left the comparison is turned round.
            const bool isBehind = ((StartOf(glyph) + glyph.end) / 2 < point.x) != RunsLeft(glyph);
            first = std::min(first, glyph.character);
            if (isBehind) letter = std::max(letter, glyph.character + 1);
        }
        // Without this a tap in front of a whole line would fall into the line above.
        letter = std::max(letter, first);
        // Lines come from the top, and the first whose lower edge lies below the point is the one
        // meant; under the last line, the last one counts.
        if (point.y > line.baseline - line.descent) break;
    }
    return std::min(size_t(letter), _letters.size());
}

// Where the caret stands before a letter, in the label's rectangle.
Rect TextInput::CaretBefore(size_t letter) const {
    TextBlock& block = label->Block();
    Rect place;
    int last = -1;  // of the letters before it; a line holds them as they are seen, not as they are read
    for (const TextLine& line : block.Lines()) {
        const Rect atLeft{line.left, line.baseline - line.descent, caret->Size().x, line.ascent + line.descent};
        if (&line == &block.Lines().front()) place = atLeft;
        for (int i = line.firstGlyph; i < line.firstGlyph + line.glyphCount; i++) {
            const TextGlyph& glyph = block.Glyphs()[size_t(i)];
            if (letter == 0 && glyph.character == 0) place.x = StartOf(glyph);
            // The caret stands at the end of the letter read just before it: for letter 3 that is
            // letter 2, wherever on the line it is seen.
            if (glyph.character <= last || size_t(glyph.character) >= letter) continue;
            last = glyph.character;
            place = atLeft;
            place.x = glyph.end;
        }
    }
    return place;
}

// How far a text from `low` to `high` is moved so that the caret lies between 0 and `room`: as little as it can be from
// where it stands, and without leaving room empty.
static float Slide(float moved, float low, float high, float caretLow, float caretHigh, float room) {
    low = std::min(low, caretLow);
    high = std::max(high, caretHigh);
    if (low >= 0 && high <= room) return 0;
    // With room 100, nothing moved yet and the caret at 150 to 152 this gives -52. With the caret
    // back at 120 to 122 it stays at -52, since the caret is still in sight.
    moved = std::max(std::min(moved, room - caretHigh), -caretLow);
    // Text shorter than the room would turn the two bounds round, which std::clamp does not allow.
    return high - low <= room ? moved : std::clamp(moved, room - high, -low);
}

void TextInput::PlaceCaret() {
    if (!label) return;
    // Stays zero without focus, so the label goes back to where it stood.
    Vec2 moved;
    if (selection) selection->Owner().SetActive(IsFocused() && _isAllSelected);
    if (caret) {
        // It blinks, and is steady while one types.
        const double since = base::Clock::RealTime() - _touched;
        caret->Owner().SetActive(IsFocused() && !_isAllSelected && (since < 0.5 || std::fmod(since, 1.0) < 0.5));
    }
    if (IsFocused() && caret) {
        const Rect text = label->Block().Bounds();
        const Rect place = CaretBefore(_caret + base::FromUtf8(_composing).size());
        const Vec2 room = label->Owner().Rect()->Size();
        moved = {Slide(_moved.x, text.x, text.Max().x, place.x, place.Max().x, room.x),
                 Slide(_moved.y, text.y, text.Max().y, place.y, place.Max().y, room.y)};
        caret->SetOffsets(place.Min(), place.Max());
        if (selection) selection->SetOffsets(text.Min(), text.Max());
    }
    RectTransform& rect = *label->Owner().Rect();
    // Adds the difference alone, so that a position given by others is kept: from -52 to -60 it
    // moves by -8.
    if (moved != _moved) rect.SetAnchoredPosition(rect.AnchoredPosition() + moved - std::exchange(_moved, moved));
}

void TextInput::OnUpdate() {
    if (IsFocused()) PlaceCaret();
}

}  // namespace engine
