/*
 * Shows one of several looks for a place in a ranking. SetPosition hides them all, lets LookOf
 * choose one by the number, the prize count and the looks that exist, and then writes the number
 * into that look's label. Init has to come before SetPosition if the prize count is not the
 * default, because nothing is redrawn when it changes.
 */
#include "hud/widgets/RankBadgePosition.h"

#include <algorithm>

#include "core/text/TextUtility.h"

namespace Zelk {

DESCRIBE(RankBadgePosition, BASE(engine::Component), FIELD(_topPositions), FIELD(_otherPrizePosition),
         FIELD(_otherPosition), FIELD(_unrankedLabel), FIELD(_ordinalEndingText), FIELD(_prizePlaceCount));

// There must be at least one medal, since it is the last resort for any number. With three medals
// and ten prize places, 2 gets the second medal, 5 the rosette and 11 the disc. Without rosette
// and disc, 5 and 11 both get the third medal.
engine::SceneObject& RankBadgePosition::LookOf(int number) const {
    const int medals = int(_topPositions.size());
    if (number == Unranked) return _otherPosition ? *_otherPosition : *_topPositions.back();
    if (number > _prizePlaceCount && _otherPosition) return *_otherPosition;
    if (number <= _prizePlaceCount && number > medals && _otherPrizePosition) return *_otherPrizePosition;
    return *_topPositions[std::clamp(number - 1, 0, medals - 1)];
}

void RankBadgePosition::SetPosition(int number, bool capPos, int limit) {
    // This also resets _currentPosition to 0, so the new number has to be stored after it.
    HideAll();
    _currentPosition = number;
    engine::SceneObject& look = LookOf(number);
    look.SetActive(true);
    if (auto* label = look.GetComponentInChildren<engine::Label>(true)) {
        const bool isCapped = capPos && number != Unranked && &look == _otherPosition.Get();
        label->text = isCapped ? fmt::format("{}+", limit) : std::to_string(number);
    }
    if (_unrankedLabel) _unrankedLabel->SetActive(number == Unranked);
    if (_ordinalEndingText) _ordinalEndingText->text = ToOrdinalEnding(number);
}

void RankBadgePosition::HideAll() {
    _currentPosition = 0;
    for (const auto& medal : _topPositions) medal->SetActive(false);
    for (const auto& part : {_otherPrizePosition, _otherPosition, _unrankedLabel}) {
        if (part) part->SetActive(false);
    }
}

void RankBadgePosition::SetPlaceTextColor(engine::Color color) {
    if (_otherPosition) _otherPosition->GetComponentInChildren<engine::Label>(true)->color = color;
}

}  // namespace Zelk
