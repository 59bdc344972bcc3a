#pragma once
#include <vector>

#include "engine/ui/Label.h"

namespace Zelk {

// A place in a ranking, "hud/RankBadge": medals for the first ones, a rosette for other places that win a prize, a
// plain disc for the rest.
class RankBadgePosition : public engine::Component {
public:
    DESCRIBED;
    static constexpr int Unranked = -1;

    void Init(int prizePlaceCount) { _prizePlaceCount = prizePlaceCount; }
    // With `capPos`, a place without a prize reads "99+" for a limit of 99.
    void SetPosition(int number, bool capPos = false, int limit = 99);
    void HideAll();
    void SetPlaceTextColor(engine::Color color);  // on the plain disc
    int CurrentPosition() const { return _currentPosition; }

private:
    engine::SceneObject& LookOf(int number) const;

    // Each look has its number in a label below it. All but the first medal may be missing.
    std::vector<base::Ref<engine::SceneObject>> _topPositions;
    base::Ref<engine::SceneObject> _otherPrizePosition, _otherPosition, _unrankedLabel;
    base::Ref<engine::Label> _ordinalEndingText;
    int _prizePlaceCount = 3;
    int _currentPosition = 0;
};

}  // namespace Zelk
