#pragma once

#include "match3/rules/levels/LevelFile.h"

#include <filesystem>

namespace Zelk {

ENUM_OF(uint8_t, StopReason, None = 0, TileIsNull = 1, TileIsZeroGravity = 2, CellIsLocked = 4, DropItemDespawn = 8,
        PathBlocked = 16, BlockedByTeleport = 32, CouldNotMoveSouth = 64, NoSouthDirFoundInRoutes = 128)
FLAGS(StopReason)

// Why tiles have stopped falling, for whoever hunts a stuck column. Turns keep no such list by themselves.
class FallStopReasons {
public:
    // Throws if the cell has one already.
    void AddFallStopReason(Coords cell, StopReason reason);
    std::string NameAt(Coords cell) const;
    void Clear() { _reasons = {}; }

private:
    std::array<std::optional<StopReason>, MaxCells> _reasons{};
};

// What must never be left when a turn is over. Each answer is a sentence about the first fault, or empty.
namespace M3DebugInfoSystem {

// A tile that could still fall.
std::string FindStuckColumns(const Grid& grid, const FallStopReasons& reasons = {});
// A tile that has got no colour.
std::string FindUndefinedTiles(const Grid& grid);

// A level file that begins with this board, to play the fault again.
void Save(LevelFile level, const Grid& grid, const std::filesystem::path& file);

}  // namespace M3DebugInfoSystem

}  // namespace Zelk
