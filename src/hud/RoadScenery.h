#pragma once

#include "engine/scene/Template.h"

namespace Zelk {

// The land behind the board. The road leads through one place after the other, and after the last it begins anew.
class RoadScenery : public engine::Component {
public:
    DESCRIBED;

    void ShowPlaceOf(int levelNumber);

private:
    std::vector<std::string> _places;  // views by name, so that only the one on display takes up memory
    int _levelsInPlace = 1;
    engine::Asset<engine::Template> _shown;
};

}  // namespace Zelk
