#include "engine/ui/Keyboard.h"

namespace engine {

void Keyboard::Focus(KeyboardFocus* focus) {
    if (focus == _focus) return;
    KeyboardFocus* before = std::exchange(_focus, focus);
    if (before) base::Guard([&] { before->OnFocus(false); });
    // The one that lost it may have given it to another.
    if (_focus == focus && focus) base::Guard([&] { focus->OnFocus(true); });
    FocusChanged.Guarded();
}

void Keyboard::Type(const std::string& text) {
    if (_focus) _focus->OnText(text);
}

void Keyboard::Compose(const std::string& text) {
    if (_focus) _focus->OnCompose(text);
}

void Keyboard::Press(Key key, bool shift) {
    if (_focus) _focus->OnKey(key, shift);
}

}  // namespace engine
