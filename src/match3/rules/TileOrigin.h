#pragma once

#include "match3/rules/Coords.h"
#include "match3/rules/TileVocabulary.h"

namespace Zelk {

// Who made a tile, and where.
struct TileOrigin {
    Creator CreatorType = Creator::None;
    SmallCoords Cell = Coords::OutOfGrid;

    std::string ToString() const;
    friend bool operator==(const TileOrigin&, const TileOrigin&) = default;
};

}  // namespace Zelk
