/*
 * Picks the background template by level number, changing place every five levels.
 */
#include "level/RoadBackgroundImageGetter.h"

#include <algorithm>

namespace Zelk {

void RoadBackgroundImageGetter::GoToLevel(int number) {
    static constexpr const char* places[] = {"scenery/Meadow", "scenery/Coast", "scenery/Peaks", "scenery/Town"};
    constexpr int levelsInPlace = 5;
    // Level 6 gives 5 / 5 = 1, the coast; level 21 gives 4 % 4 = 0, the meadow again. Numbers
    // below 1 count as level 1.
    _place = places[size_t(std::max(number - 1, 0) / levelsInPlace) % std::size(places)];
}

engine::Asset<engine::Template> RoadBackgroundImageGetter::GetPrefab() {
    _shown = engine::Asset<engine::Template>(_place);
    return _shown.IsFound() ? _shown : nullptr;
}

}  // namespace Zelk
