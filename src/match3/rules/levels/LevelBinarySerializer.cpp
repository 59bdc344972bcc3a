/*
 * Level files are turned into boards and back by way of plain records that mirror the stored
 * fields. Reading goes from bytes to records, then to a grid of the right size, cell by cell, and
 * ends with steps that need the whole board. Counts, names and coordinates pass through the
 * Checked helpers on the way, and missing parts raise BadData. Writing takes the same path
 * backwards and must produce what the reader accepts, so ToPBCell and ReadCell have to change
 * together.
 */
#include "base/Record.h"
#include "match3/rules/Checked.h"
#include "match3/rules/TileFactory.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/levels/LevelFile.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk {

// The records of a level file, field by field.
namespace PBLevel {

struct PBCoords {
    DESCRIBED;
    int X = 0, Y = 0;
};
DESCRIBE(PBCoords, FIELD(1, X), FIELD(2, Y));

// The ends are optional so that a missing one can be told from 0,0; ReadCell refuses a teleport
// without both.
struct PBTeleport {
    DESCRIBED;
    std::optional<PBCoords> StartCoords, EndCoords;
    int ColorId = 0;
};
DESCRIBE(PBTeleport, FIELD(1, StartCoords), FIELD(2, EndCoords), FIELD(3, ColorId));

struct PBTileParam {
    DESCRIBED;
    int Param = 0, Value = 0;
};
DESCRIBE(PBTileParam, FIELD(1, Param), FIELD(2, Value));

struct PBTile {
    DESCRIBED;
    int Asset = 0, Kind = 0;
    uint64_t Mod = 0;
    std::vector<PBTileParam> TileParams;
};
DESCRIBE(PBTile, FIELD(1, Asset), FIELD(2, Kind), FIELD(3, Mod), FIELD(4, TileParams));

// CardinalDirection is an index into Sides, from 0 to 3, and not a value of CardinalDirections.
struct PBDestructibleWalls {
    DESCRIBED;
    int CardinalDirection = 0, Count = 0;
};
DESCRIBE(PBDestructibleWalls, FIELD(1, CardinalDirection), FIELD(2, Count));

// A cell without a tile leaves Tile unset. The layers appear twice, as bits of State and as counts
// or flags of their own, and CompleteLayers brings them together.
struct PBCell {
    DESCRIBED;
    int X = 0, Y = 0;
    std::optional<PBTile> Tile;
    int BackgroundCount = 0, State = 0, CellWalls = 0;
    std::optional<PBTeleport> Teleport;
    int SpawnerConfigIndex = 0, SizeX = 0, SizeY = 0, TntCount = 0, TntTileKind = 0, TntTarget = 0;
    int CellInvisibleWalls = 0, IvyCount = 0;
    bool IceBarStatus = false, MetalBarStatus = false;
    int ShelfMugCount = 0;
    std::vector<PBDestructibleWalls> CellDestructibleWalls;
};
DESCRIBE(PBCell, FIELD(1, X), FIELD(2, Y), FIELD(3, Tile), FIELD(4, BackgroundCount), FIELD(5, State),
         FIELD(6, CellWalls), FIELD(7, Teleport), FIELD(8, SpawnerConfigIndex), FIELD(9, SizeX), FIELD(10, SizeY),
         FIELD(11, TntCount), FIELD(12, TntTileKind), FIELD(13, TntTarget), FIELD(14, CellInvisibleWalls),
         FIELD(15, IvyCount), FIELD(16, IceBarStatus), FIELD(17, MetalBarStatus), FIELD(18, ShelfMugCount),
         FIELD(19, CellDestructibleWalls));

struct PBGrid {
    DESCRIBED;
    std::vector<PBCell> Cells;
};
DESCRIBE(PBGrid, FIELD(1, Cells));

// UsedKindsTypes is a set of bits, where bit 0 stands for the kind with the number 1.
struct PBLevel {
    DESCRIBED;
    std::optional<PBGrid> Grid;
    int LitterSkin = 0;
    std::vector<int> TileSkinMap;
    int UsedKindsTypes = 0, StickerSkin = 0, AnimalSkin = 0;
};
DESCRIBE(PBLevel, FIELD(1, Grid), FIELD(2, LitterSkin), FIELD(3, TileSkinMap), FIELD(4, UsedKindsTypes),
         FIELD(5, StickerSkin), FIELD(6, AnimalSkin));

}  // namespace PBLevel

namespace {

using namespace PBLevel;

// The file numbers sides on its own.
constexpr CardinalDirections Sides[] = {CardinalDirections::N, CardinalDirections::E, CardinalDirections::W,
                                        CardinalDirections::S};

// Colours are numbered from 1 to COUNT - 1, so this is also the number of bits in UsedKindsTypes
// that are read.
constexpr int ColorCount = static_cast<int>(TileKinds::COUNT) - 1;

Tile ToTile(const PBTile& pb, Grid& grid) {
    Tile::Params params;
    for (const auto& [param, value] : pb.TileParams) {
        // The list has a fixed capacity. The test comes before Add, so an overlong file ends as
        // bad data.
        if (params.IsFull()) throw base::BadData("a tile has too many numbers");
        // Only the low eight bits name the parameter: 0x105 is read as 5.
        params.Add({static_cast<TileParamEnum>(param & 0xff), value});
    }
    return TileFactory::CreateLoadedTile(grid, CheckedName<TileAsset>(pb.Asset), CheckedKind(pb.Kind),
                                         static_cast<TileState>(pb.Mod), params);
}

// The state is filtered by StoredMods, so not every flag of a tile in play need reach the file.
PBTile ToPBTile(const Tile& tile) {
    PBTile pb{.Asset = static_cast<int>(tile.Asset),
              .Kind = static_cast<int>(tile.Kind),
              .Mod = static_cast<uint64_t>(TileMapper::StoredMods(tile.State))};
    for (const auto& [param, value] : tile.GetParams()) pb.TileParams.push_back({static_cast<int>(param), value});
    return pb;
}

// Flags and counts of the cell's layers follow from each other; a file may have either.
void CompleteLayers(Cell& cell) {
    if (cell.IvyCount > 0) cell.Add(CellState::Ivy);
    // A flag without a count means one layer, while a count of 3 keeps its 3 and only gains the
    // flag.
    if (cell.IvyCount == 0 && cell.Is(CellState::Ivy)) cell.IvyCount = 1;
    // The flags flow into the statuses here and back again below, so afterwards both agree
    // whichever of them the file had.
    cell.IceBarStatus |= cell.Is(CellState::IceBar);
    cell.MetalBarStatus |= cell.Is(CellState::MetalBar);
    // The count sets a background flag only if the cell has no such state yet and is no petal.
    if (!cell.IsBackState() && !cell.IsPetal()) {
        if (cell.BackgroundCount == 2) cell.Add(CellState::BackDouble);
        if (cell.BackgroundCount == 1) cell.Add(CellState::BackOne);
    }
    if (cell.IceBarStatus) cell.Add(CellState::IceBar);
    if (cell.MetalBarStatus) cell.Add(CellState::MetalBar);
    if (cell.HasDestructibleWall()) cell.Add(CellState::DestructibleWall);
}

// The grid must already be large enough and the coordinates checked, which Deserialize does in its
// first pass.
void ReadCell(const PBCell& pb, Grid& grid) {
    Cell& cell = grid.CreateCell({pb.X, pb.Y});
    cell.BackgroundCount = CheckedCount<int8_t>(pb.BackgroundCount);
    cell.IvyCount = CheckedCount<int8_t>(pb.IvyCount);
    cell.IceBarStatus = pb.IceBarStatus;
    cell.MetalBarStatus = pb.MetalBarStatus;
    cell.Add(static_cast<CellState>(pb.State));
    cell.SpawnerUid = pb.SpawnerConfigIndex;
    cell.SizeX = CheckedCount<int8_t>(pb.SizeX, MaxDimensionX);
    cell.SizeY = CheckedCount<int8_t>(pb.SizeY, MaxDimensionY);
    cell.TntCount = CheckedCount<int16_t>(pb.TntCount);
    cell.TntKind = CheckedKind(pb.TntTileKind);
    cell.TntTarget = CheckedName<TntTargetType>(pb.TntTarget);
    cell.ShelfMugCount = CheckedCount<int8_t>(pb.ShelfMugCount);
    cell.Walls = static_cast<CardinalDirections>(pb.CellWalls);
    cell.InvisibleWalls = static_cast<CardinalDirections>(pb.CellInvisibleWalls);

    const auto& walls = pb.CellDestructibleWalls;
    // No walls at all is fine, but a list that has some must have an entry for each side. Entries
    // beyond the four are ignored.
    if (!walls.empty() && walls.size() < DestructibleWalls::NumberOfWalls) {
        throw base::BadData("a cell has walls without all four sides");
    }
    for (size_t i = 0; i < walls.size() && i < DestructibleWalls::NumberOfWalls; ++i) {
        const int side = walls[i].CardinalDirection;
        // A side outside 0 to 3 is taken as 0, which is north.
        cell.DestructibleWalls.SetCount(Sides[side < 0 || side > 3 ? 0 : side], CheckedCount<int8_t>(walls[i].Count));
    }
    // This has to wait until the walls are set, since it derives their flag from the counts.
    CompleteLayers(cell);

    if (pb.Teleport) {
        const auto &start = pb.Teleport->StartCoords, &end = pb.Teleport->EndCoords;
        if (!start || !end) throw base::BadData("a teleport lacks one of its ends");
        cell.Teleport = CheckedTeleport({start->X, start->Y}, {end->X, end->Y}, pb.Teleport->ColorId);
    }
    if (pb.Tile) cell.AddTile(ToTile(*pb.Tile, grid));
}

PBCell ToPBCell(const Cell& cell) {
    PBCell pb{.X = cell.Coords().X, .Y = cell.Coords().Y};
    if (cell.HasTile()) pb.Tile = ToPBTile(cell.Tile);
    pb.BackgroundCount = cell.BackgroundCount;
    pb.State = static_cast<int>(cell.State);
    pb.CellWalls = static_cast<int>(cell.Walls);
    pb.CellInvisibleWalls = static_cast<int>(cell.InvisibleWalls);
    // A teleport equal to the default one means that the cell has none, and nothing is written.
    if (cell.Teleport != CellTeleport()) {
        const Coords start = cell.Teleport.StartCoords, end = cell.Teleport.EndCoords;
        pb.Teleport = {PBCoords{start.X, start.Y}, PBCoords{end.X, end.Y}, cell.Teleport.ColorId};
    }
    pb.SpawnerConfigIndex = cell.SpawnerUid;
    pb.SizeX = cell.SizeX;
    pb.SizeY = cell.SizeY;
    pb.TntCount = cell.TntCount;
    pb.TntTileKind = static_cast<int>(cell.TntKind);
    pb.TntTarget = static_cast<int>(cell.TntTarget);
    pb.IvyCount = cell.IvyCount;
    pb.IceBarStatus = cell.IceBarStatus;
    pb.MetalBarStatus = cell.MetalBarStatus;
    pb.ShelfMugCount = cell.ShelfMugCount;
    if (cell.HasDestructibleWall()) {
        // All four sides are written, even those with a count of 0, because ReadCell refuses a
        // shorter list.
        for (int i = 0; i < DestructibleWalls::NumberOfWalls; ++i) {
            pb.CellDestructibleWalls.push_back({i, cell.DestructibleWalls.GetCount(Sides[i])});
        }
    }
    return pb;
}

// FNV-1a with 128 bits.
std::string HashOf(std::string_view bytes) {
    using Bits = unsigned __int128;
    // The prime is 2 to the 88th plus 0x13b. It is put together by a shift, as C++ has no literals
    // of 128 bits; the start value below is joined from two halves for the same reason.
    constexpr Bits prime = Bits{1} << 88 | 0x13b;
    Bits hash = Bits{0x6c62272e07bb0142} << 64 | 0x62b821756295c58d;
    // The bytes are unsigned, as a negative char would be widened and flip the upper bits too. The
    // product wraps at 128 bits, which the hash relies on.
    for (const unsigned char byte : bytes) hash = (hash ^ byte) * prime;
    // Each half is padded to 16 digits, so the text always has 32.
    return fmt::format("{:016x}{:016x}", static_cast<uint64_t>(hash >> 64), static_cast<uint64_t>(hash));
}

}  // namespace

LevelFile LevelBinarySerializer::Deserialize(std::string_view bytes) {
    if (bytes.empty()) throw base::BadData("Null or empty data argument");
    const auto pb = base::Decode<PBLevel::PBLevel>(bytes);
    if (!pb.Grid) throw base::BadData("a level without a board");

    // The hash covers the raw bytes, so the same board encoded differently gets another one.
    LevelFile level{.AssetHash = HashOf(bytes)};
    // The file does not store the size of the board. A first pass finds it from the largest
    // coordinates: a cell at 8,9 makes the board at least 9 wide and 10 high.
    int width = 0, height = 0;
    for (const auto& cell : pb.Grid->Cells) {
        const Coords coords = CheckedCoords({cell.X, cell.Y});
        width = std::max(width, coords.X + 1);
        height = std::max(height, coords.Y + 1);
    }
    level.Grid = Grid(width, height);
    for (const auto& cell : pb.Grid->Cells) ReadCell(cell, level.Grid);
    // These steps look at the board as a whole and so come after the last cell.
    CompleteLoadedBoard(level.Grid);
    level.Grid.SortCells();
    level.Grid.RefreshMultiSizeMarks();

    for (int i = 0; i < ColorCount; ++i) {
        // A value of 5 has bits 0 and 2 set and gives the kinds 1 and 3. Higher bits are ignored.
        if (pb.UsedKindsTypes >> i & 1) level.UsedKinds.Add(static_cast<TileKinds>(i + 1));
    }
    level.LitterSkin = static_cast<LitterSkin>(pb.LitterSkin);
    level.StickerSkin = static_cast<StickerSkin>(pb.StickerSkin);
    level.AnimalSkin = static_cast<AnimalSkin>(pb.AnimalSkin);
    // A file without skins keeps the map that a new LevelFile starts with.
    if (!pb.TileSkinMap.empty()) level.TileSkinsMap.clear();
    for (int skin : pb.TileSkinMap) level.TileSkinsMap.push_back(static_cast<TileSkins>(skin));
    return level;
}

// The hash is not written, as Deserialize works it out from the bytes. An empty board is the
// caller's mistake and therefore a BadCall, not BadData.
std::string LevelBinarySerializer::Serialize(const LevelFile& level) {
    if (level.Grid.CellCount() == 0) throw base::BadCall("Cells not found in the Level");
    PBLevel::PBLevel pb;
    pb.Grid.emplace();
    for (const Cell& cell : level.Grid.Cells()) pb.Grid->Cells.push_back(ToPBCell(cell));
    pb.LitterSkin = static_cast<int>(level.LitterSkin);
    pb.StickerSkin = static_cast<int>(level.StickerSkin);
    pb.AnimalSkin = static_cast<int>(level.AnimalSkin);
    for (const TileSkins skin : level.TileSkinsMap) pb.TileSkinMap.push_back(static_cast<int>(skin));
    // The reverse of the loop in Deserialize: kind 3 sets bit 2. Kinds start at 1, as 0 would give
    // a negative shift.
    for (const TileKinds kind : level.UsedKinds) pb.UsedKindsTypes |= 1 << (static_cast<int>(kind) - 1);
    return base::Encode(pb);
}

}  // namespace Zelk
