#pragma once

#include "match3/rules/Grid.h"
#include "match3/rules/turn/GeneralizedLayer.h"

namespace Zelk {

namespace CellLayerAnalyzer {

using Layers = FixedList<GeneralizedLayer, 32>;

// A cell under a large tile has the layers of that tile and its own ground.
Layers GetGeneralizedLayers(const Grid& grid, const Cell& cell);

}  // namespace CellLayerAnalyzer

}  // namespace Zelk
