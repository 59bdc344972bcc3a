#pragma once

#include "engine/ui/Keyboard.h"
#include "engine/ui/Label.h"
#include "engine/ui/Touches.h"

namespace engine {

// A field to write in. Its label shows the text, and moves where there is more of it than room; another may show a hint
// while there is none.
class TextInput : public Component, public ClickHandler, private KeyboardFocus {
public:
    DESCRIBED;

    base::Ref<Label> label;
    base::Ref<Label> hint;
    // Within the label's object, held at its lower left corner: where the next letter comes, and over a whole text
    // that is selected.
    base::Ref<RectTransform> caret, selection;
    int maxLength = 0;  // in letters; 0: no end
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
    std::string Selection() const override { return _isAllSelected && !password ? _text : ""; }

    void Edit(std::u32string text, size_t caret);
    void Show();
    size_t LetterAt(Vec2 screen) const;
    Rect CaretBefore(size_t letter) const;
    void PlaceCaret();

    std::string _text;
    std::u32string _letters;
    std::string _composing;
    size_t _caret = 0;  // in letters
    bool _isAllSelected = false;
    Vec2 _moved;  // the label, to show the caret
    double _touched = 0;
};

}  // namespace engine
