#pragma once

#include "engine/ui/Label.h"

namespace Zelk {

// "widgets/FlipText": one text turns into another letter by letter, as on a departures board.
class FlipTextView : public engine::Component {
public:
    DESCRIBED;
    base::Event<> OnComplete;  // not for a flip that the next one has cut short

    void Setup(const std::string& fromText, const std::string& toText);
    std::string Shown() const;  // with its empty cells

private:
    base::Async<> Flip(std::u32string from, std::u32string to);
    void ShowLetters();

    base::Ref<engine::RectTransform> _mask, _textHolder;  // the second is scaled so that its cells fill the first
    base::Ref<engine::RectTransform> _cell;               // switched off; it has a label for its letter
    float _interval = 0.06f;
    int _maxFlipsPerChar = 10, _minCharacters = 9;

    std::vector<base::Ref<engine::RectTransform>> _cells;
    std::u32string _letters;
};

}  // namespace Zelk
