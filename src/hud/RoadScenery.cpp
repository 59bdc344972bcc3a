/*
 * Swaps the scenery below its owner when a level lies in another place.
 */
#include "hud/RoadScenery.h"

namespace Zelk {

DESCRIBE(RoadScenery, BASE(engine::Component), FIELD(_places), FIELD(_levelsInPlace));

void RoadScenery::ShowPlaceOf(int levelNumber) {
    // With 3 places of 10 levels, level 31 gives 30 / 10 = 3 and 3 % 3 = 0, the first again. Both
    // numbers must be above zero.
    const std::string& place = _places[size_t(std::max(levelNumber - 1, 0) / _levelsInPlace) % _places.size()];
    if (place == _shown.Name()) return;
    Owner().DestroyChildren();
    _shown = engine::Asset<engine::Template>(place);
    if (_shown.IsFound()) _shown->Instantiate(&Owner());
}

}  // namespace Zelk
