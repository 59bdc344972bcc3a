#pragma once

#include "base/Enum.h"
#include "base/Event.h"
#include "engine/Math.h"

#include <string>

namespace engine {

ENUM(Key, Other, Backspace, Delete, Left, Right, Home, End, Enter, Tab, Escape, SelectAll)

// Who takes what is typed: one at a time.
class KeyboardFocus {
public:
    virtual ~KeyboardFocus() = default;
    virtual void OnText(const std::string& text) = 0;
    // What an input method has in hand: it stands at the caret until it is committed with OnText, or goes.
    virtual void OnCompose(const std::string& text) = 0;
    virtual void OnKey(Key key, bool shift) = 0;
    virtual void OnFocus(bool gained) = 0;
    // Where it is, for the input method's own window and to keep clear of an on-screen keyboard.
    virtual Rect ScreenArea() const = 0;
    virtual std::string Selection() const = 0;  // what may be copied
};

// The keyboard, on the desk or on the screen. The window feeds it.
class Keyboard {
public:
    static void Focus(KeyboardFocus* focus);  // null: nobody
    static KeyboardFocus* Focused() { return _focus; }
    // Told when the platform should begin or end to take text.
    static inline base::Event<> FocusChanged;
    // A key from a to z, pressed while nobody takes what is typed.
    static inline base::Event<char> Shortcut;

    // An on-screen keyboard covers the lower part of the screen, so many points high.
    static bool IsOnScreen() { return _height > 0; }
    static float Height() { return _height; }
    static void SetHeight(float height) { _height = height; }

    static void Type(const std::string& text);
    static void Compose(const std::string& text);
    static void Press(Key key, bool shift = false);
    // What an input method has in hand is taken as it stands: the player has gone on to something else.
    static void Commit();
    // True once after that: the input method must let go of it, or it would write it again.
    static bool TakeCommitted() { return std::exchange(_hasCommitted, false); }

private:
    static inline std::string _composing;
    static inline bool _hasCommitted = false;
    static inline KeyboardFocus* _focus = nullptr;
    static inline float _height = 0;
};

}  // namespace engine
