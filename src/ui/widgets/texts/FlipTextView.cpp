#include "ui/widgets/texts/FlipTextView.h"

#include "base/Random.h"
#include "base/Utf8.h"
#include "ui/components/Instances.h"

namespace Zelk {

DESCRIBE(FlipTextView, BASE(engine::Component), FIELD(_mask), FIELD(_textHolder), FIELD(_cell), FIELD(_interval),
         FIELD(_maxFlipsPerChar), FIELD(_minCharacters));

namespace {

// One code nearer. Letters of other scripts lie thousands apart, so the way is never longer than this.
char32_t RollTowards(char32_t letter, char32_t goal) {
    constexpr int longestWay = 64;
    const int way = std::clamp(int(goal) - int(letter), -longestWay, longestWay);
    return char32_t(int(goal) - way + (way > 0) - (way < 0));
}

}  // namespace

void FlipTextView::Setup(const std::string& fromText, const std::string& toText) {
    std::u32string from = base::FromUtf8(fromText), to = base::FromUtf8(toText);
    const size_t length = std::max({from.size(), to.size(), size_t(_minCharacters)});
    from.resize(length, U' ');
    to.resize(length, U' ');

    SetListItemInstancesExactCount(_cells, int(length), *_cell, _textHolder->Owner());
    const float scale = _mask->Size().x / _cell->Size().x / float(length);
    _textHolder->Owner().SetLocalScale({scale, scale, scale});
    StopAll();
    Start(Flip(std::move(from), std::move(to)));
}

// Letters roll through the alphabet. Where one of the texts has none, the cell flickers with letters from its left, and
// is likelier to settle with every flip.
base::Async<> FlipTextView::Flip(std::u32string from, std::u32string to) {
    base::Random& random = base::Random::Shared();
    _letters = from;
    ShowLetters();
    for (int flips = 0; _letters != to; flips++) {
        co_await base::Seconds(_interval);
        for (size_t i = 0; i < to.size(); i++) {
            if (_letters[i] == to[i] && to[i] != U' ') continue;
            if (from[i] != U' ' && to[i] != U' ') {
                _letters[i] = RollTowards(_letters[i], to[i]);
            } else {
                const bool settles = random.Range(0, _maxFlipsPerChar - flips) == 0;
                _letters[i] = settles ? to[i] : _letters[size_t(random.Range(0, int(i)))];
            }
        }
        ShowLetters();
    }
    OnComplete();
}

void FlipTextView::ShowLetters() {
    for (size_t i = 0; i < _cells.size(); i++) {
        _cells[i]->GetComponentInChildren<engine::Label>()->SetLiteral(base::ToUtf8(_letters.substr(i, 1)));
    }
}

std::string FlipTextView::Shown() const { return base::ToUtf8(_letters); }

}  // namespace Zelk
