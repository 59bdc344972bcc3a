#pragma once

#include "match3/rules/Grid.h"

#include <string>
#include <string_view>

namespace Zelk {

// A board as one types it: in a test, in the shell, in a message. North is up, blanks part the cells.
//
//     r g b y p o w    plain tiles by colour; ? has none yet
//     = | * @ +        row breaker, column breaker, bomb, colour bomb, propeller
//     Egg ColorCrate:r any other tile by its asset, with its colour if it has one
//     r(IceLayerCount=2,TickingCount=5)   with its numbers; layers follow from them
//     Soda(SodaColors=rrgb)               colours may be letters
//     . -              nothing stands there; no cell
//
// What belongs to the cell comes after the tile: ^ a spawner, _ a way out for items, ' and " one and two layers of
// grass, /Ivy2 any other state with its count.
Grid ReadBoard(std::string_view text);  // throws BadData
std::string WriteBoard(const Grid& grid);

}  // namespace Zelk
