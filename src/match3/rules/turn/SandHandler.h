#pragma once

namespace Zelk {

struct Turn;

// Sand spreads by one cell at the end of every turn in which none of it was destroyed.
namespace SandHandler {

// True when it has grown.
bool GrowSand(Turn& turn);

}  // namespace SandHandler

}  // namespace Zelk
