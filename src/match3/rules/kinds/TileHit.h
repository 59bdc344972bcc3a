#pragma once

#include "match3/rules/turn/Turn.h"

namespace Zelk {

// A hit that has reached a tile and may stop at its layers. The rules of the kinds take it and may change what is
// marked so.
struct TileHit {
    Turn& turn;
    Cell& mainCell;  // holds the tile
    Cell& cell;      // was hit
    const Hit& hit;
    Queue& cellsToDamage;

    Coords coordsOffset;      // of the hit item, seen from the main cell; changes with the item that goes
    std::optional<int> skin;  // of that item
};

// Changes the numbers of a tile and records it.
void ChangeParams(Tile& tile, const TileHit& hit, const Tile::Params& params);

// The common step: one layer less, and whoever wants to know is told. True while layers remain.
bool TryTakeCommonHit(Tile& tile, TileHit& hit);

// Packed colours of boxes, crates and squids: three bits a slot, 0 is empty.
namespace ColorSlots {

inline constexpr int DynamiteSticks = 8;
inline constexpr int SodaBottles = 4;
inline constexpr int Squids = 10;

constexpr int Get(int state, int slot) { return state >> 3 * slot & 7; }
constexpr int Set(int state, int slot, int color) { return (state & ~(7 << 3 * slot)) | color << 3 * slot; }
constexpr int Encode(TileKinds kind) { return kind < TileKinds::None ? 0 : static_cast<int>(kind); }
constexpr int CountFilled(int state) {
    int count = 0;
    for (int slot = 0; slot < Squids; ++slot) count += Get(state, slot) != 0;
    return count;
}
constexpr bool Contains(int state, int slots, int color) {
    for (int slot = 0; slot < slots; ++slot)
        if (Get(state, slot) == color) return true;
    return false;
}

}  // namespace ColorSlots

}  // namespace Zelk
