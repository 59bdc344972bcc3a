/*
 * Passes typed text, keys and unfinished input to the one object that has the focus.
 */
#include "engine/ui/Keyboard.h"

namespace engine {

void Keyboard::Focus(KeyboardFocus* focus) {
    if (focus == _focus) return;
    // Done while the old focus is still set, so that unfinished text goes to the field where it
    // was written.
    Commit();
    KeyboardFocus* before = std::exchange(_focus, focus);
    if (before) base::Guard([&] { before->OnFocus(false); });
    // The one that lost it may have given it to another.
    if (_focus == focus && focus) base::Guard([&] { focus->OnFocus(true); });
    FocusChanged.Guarded();
}

void Keyboard::Type(const std::string& text) {
    _composing.clear();
    if (_focus) _focus->OnText(text);
}

void Keyboard::Compose(const std::string& text) {
    _composing = text;
    if (_focus) _focus->OnCompose(text);
}

void Keyboard::Commit() {
    if (_composing.empty()) return;
    _hasCommitted = true;
    // Needs a copy: Type() empties _composing before it passes its text on.
    Type(std::string(_composing));
}

void Keyboard::Press(Key key, bool shift) {
    if (_focus) _focus->OnKey(key, shift);
}

}  // namespace engine
