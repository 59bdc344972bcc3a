#pragma once

#include "engine/ui/Keyboard.h"
#include "engine/ui/Label.h"
#include "engine/ui/Touches.h"

namespace engine {

// A field to write in. Its label shows the text; another may show a hint while there is none.
class TextInput : public Component, public ClickHandler, private KeyboardFocus {
public:
    DESCRIBED;

    base::Ref<Label> label;
    base::Ref<Label> hint;
    base::Ref<RectTransform> caret;  // shown where the next letter comes
    int maxLength = 0;               // in letters; 0: no end
    bool multiline = false;
    bool password = false;
    std::string allowed;                  // only these characters; empty: all
    base::Ref<TextInput> previous, next;  // for the Tab key

    const std::string& Text() const { return _text; }
    void SetText(std::string text);

    bool IsFocused() const { return Keyboard::Focused() == this; }
    void Focus();
    void Unfocus();

    base::Event<const std::string&> Changed;
    base::Event<const std::string&> Submitted;  // with the Enter key
    base::Event<const std::string&> Ended;      // it is no longer focused

    void OnPointerClick(const Pointer& pointer) override;

protected:
    void OnEnable() override { Show(); }
    void OnUpdate() override;
    void OnDisable() override { Unfocus(); }
    bool NeedsRect() const override { return true; }

private:
    void OnText(const std::string& text) override;
    void OnCompose(const std::string& text) override;
    void OnKey(Key key, bool shift) override;
    void OnFocus(bool gained) override;
    Rect ScreenArea() const override;

    void Edit(std::u32string text, size_t caret);
    void Show();
    void PlaceCaret();

    std::string _text;
    std::u32string _letters;
    std::string _composing;
    size_t _caret = 0;  // in letters
    double _touched = 0;
};

}  // namespace engine
