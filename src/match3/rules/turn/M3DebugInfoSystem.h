#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

// What must never be left when a turn is over. Each answer is a sentence about the first fault, or empty.
namespace M3DebugInfoSystem {

// A tile that could still fall.
std::string FindStuckColumns(const Grid& grid);
// A tile that has got no colour.
std::string FindUndefinedTiles(const Grid& grid);

}  // namespace M3DebugInfoSystem

}  // namespace Zelk
