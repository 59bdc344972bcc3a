/*
 * Turns tiles, cells, whole boards and player inputs into plain records and back. A board is
 * written cell by cell, and a cell writes its own tile; loading goes down the same way, with the
 * Checked functions between many of the record's numbers and the narrower types of the game. The
 * grid is finished as a whole after its last cell is in, so a cell loaded by itself has not had
 * that step. The two comparisons work on records, not on live boards.
 */
#include "match3/rules/snapshots/BoardDto.h"

#include "match3/rules/Checked.h"

#include <algorithm>
#include <tuple>

namespace Zelk {

DESCRIBE(TileParamDto, FIELD(1, Param), FIELD(2, Value));
DESCRIBE(TileDto, FIELD(1, Id), FIELD(2, Asset), FIELD(3, Kind), FIELD(4, State), FIELD(5, TileParams),
         FIELD(6, Speciality), FIELD(7, hp));
DESCRIBE(CellWallsDto, FIELD(1, directions));
DESCRIBE(CellTeleportDto, FIELD(1, StartX), FIELD(2, StartY), FIELD(3, EndX), FIELD(4, EndY), FIELD(5, ColorId));
DESCRIBE(CellDto, FIELD(1, X), FIELD(2, Y), FIELD(3, TileDto), FIELD(4, BackgroundCount), FIELD(5, IvyCount),
         FIELD(6, IceBarStatus), FIELD(7, MetalBarStatus), FIELD(8, State), FIELD(9, Walls), FIELD(10, InvisibleWalls),
         FIELD(11, DestructibleWalls), FIELD(12, Teleport), FIELD(13, SizeX), FIELD(14, SizeY), FIELD(15, TntCount),
         FIELD(16, TntKind), FIELD(17, TntTarget), FIELD(18, ShelfMugCount), FIELD(19, SpawnerUid));
DESCRIBE(GridDto, FIELD(1, CellDtos), FIELD(2, tilesSpawnedCount));
DESCRIBE(PlayerInputDto, FIELD(1, x0), FIELD(2, y0), FIELD(3, x1), FIELD(4, y1), FIELD(5, inputType),
         FIELD(6, itemType), FIELD(7, percent), FIELD(8, orientation));

// Tiles

bool TileDto::IntegrationEqualityCompare(const TileDto& other) const {
    // The number of params is part of the tuple, and this makes the one-way search below enough:
    // if each of our params is found in the other tile and both have equally many, the other has
    // none to spare. It needs each param to be listed once.
    const auto plain = [](const TileDto& tile) {
        return std::tuple(tile.Id, tile.Asset, tile.Kind, tile.Speciality, tile.hp, tile.TileParams.size());
    };
    // A param that the other tile lacks is a difference, even when ours has the value 0.
    const auto agrees = [&](const TileParamDto& mine) {
        const auto its = std::ranges::find(other.TileParams, mine.Param, &TileParamDto::Param);
        return its != other.TileParams.end() && its->Value == mine.Value;
    };
    return plain(*this) == plain(other) && std::ranges::all_of(TileParams, agrees);
}

TileDto ToDto(const Tile& tile) {
    TileDto dto{.Id = tile.Id,
                .Asset = tile.Asset,
                .Kind = static_cast<int>(tile.Kind),
                .State = static_cast<uint64_t>(tile.State),
                .Speciality = tile.Speciality,
                .hp = tile.Hp};
    for (const auto& [param, value] : tile.GetParams()) dto.TileParams.push_back({param, value});
    return dto;
}

Tile FromDto(const TileDto& dto) {
    Tile tile(dto.Id, CheckedName<TileAsset>(dto.Asset), {}, CheckedKind(dto.Kind));
    // A state can be several flags at once, so there is no single name to check it by, and it is
    // taken over as a number.
    tile.State = static_cast<TileState>(dto.State);
    tile.Speciality = CheckedName<TileSpeciality>(dto.Speciality);
    // Hp below 0 is raised first, so -2 reaches the check as 0. Tiles that come through a cell
    // have hp above 0 already; this matters for a tile loaded by itself.
    tile.Hp = CheckedCount<int8_t>(std::max(dto.hp, 0));
    for (const auto& [param, value] : dto.TileParams) tile.SetParam(param, value);
    return tile;
}

// Cells

bool CellDto::IntegrationEqualityCompare(const CellDto& other) const {
    // A tile record with hp 0 counts as an empty cell, just as the FromDto of a cell makes no tile
    // of it.
    const auto hasTile = [](const CellDto& cell) { return cell.TileDto && cell.TileDto->hp >= 1; };
    const auto plain = [&](const CellDto& cell) {
        return std::tuple(cell.X, cell.Y, cell.State, cell.BackgroundCount, cell.IvyCount, cell.IceBarStatus,
                          cell.MetalBarStatus, cell.ShelfMugCount, cell.SizeX, cell.SizeY, cell.TntCount, cell.TntKind,
                          hasTile(cell));
    };
    // hasTile is in the tuple, so past the first && either both cells have a tile or neither has.
    // That is why other.TileDto can be read here without a test of its own.
    return plain(*this) == plain(other) && (!hasTile(*this) || TileDto->IntegrationEqualityCompare(*other.TileDto));
}

static std::optional<CellWallsDto> WallsToDto(CardinalDirections walls) {
    // No walls give no record at all, and FromDto then leaves the walls as the new cell has them.
    if (walls == CardinalDirections::None) return {};
    return CellWallsDto{static_cast<int>(walls)};
}

CellDto ToDto(const Cell& cell) {
    CellDto dto{.X = cell.Coords().X,
                .Y = cell.Coords().Y,
                .BackgroundCount = cell.BackgroundCount,
                .IvyCount = cell.IvyCount,
                .IceBarStatus = cell.IceBarStatus,
                .MetalBarStatus = cell.MetalBarStatus,
                .State = static_cast<int>(cell.State),
                .Walls = WallsToDto(cell.Walls),
                .InvisibleWalls = WallsToDto(cell.InvisibleWalls),
                .SizeX = cell.SizeX,
                .SizeY = cell.SizeY,
                .TntCount = cell.TntCount,
                .TntKind = cell.TntKind,
                .TntTarget = cell.TntTarget,
                .ShelfMugCount = cell.ShelfMugCount,
                .SpawnerUid = cell.SpawnerUid};
    if (cell.HasTile()) dto.TileDto = ToDto(cell.Tile);
    // The second condition does not depend on the side, so the list is either empty or has every
    // side, zeros included. Only the place in the list tells the side: a count of 2 on the first
    // side and none elsewhere is stored as 2, 0, 0, 0.
    for (int side = 0; side < DestructibleWalls::NumberOfWalls && cell.HasDestructibleWall(); ++side)
        dto.DestructibleWalls.push_back(cell.DestructibleWalls.GetCount(DestructibleWalls::IndexToCardinal(side)));
    // The test is the part after the semicolon; the names before it just open up the teleport. A
    // default teleport is not written.
    if (const auto& [start, end, color] = cell.Teleport; cell.Teleport != CellTeleport())
        dto.Teleport = {start.x, start.y, end.x, end.y, color};
    return dto;
}

Cell FromDto(const CellDto& dto) {
    Cell cell(CheckedCoords({dto.X, dto.Y}));
    if (dto.TileDto && dto.TileDto->hp > 0) cell.Tile = FromDto(*dto.TileDto);
    cell.BackgroundCount = CheckedCount<int8_t>(dto.BackgroundCount);
    cell.IvyCount = CheckedCount<int8_t>(dto.IvyCount);
    cell.ShelfMugCount = CheckedCount<int8_t>(dto.ShelfMugCount);
    cell.IceBarStatus = dto.IceBarStatus;
    cell.MetalBarStatus = dto.MetalBarStatus;
    cell.State = static_cast<CellState>(dto.State);
    cell.SpawnerUid = dto.SpawnerUid;
    if (dto.Walls) cell.Walls = static_cast<CardinalDirections>(dto.Walls->directions);
    if (dto.InvisibleWalls) cell.InvisibleWalls = static_cast<CardinalDirections>(dto.InvisibleWalls->directions);
    // A short list leaves the remaining sides untouched, and entries past the last side are
    // ignored. An empty list, as ToDto writes for a cell without such walls, skips the loop.
    for (int side = 0; side < std::min<int>(std::ssize(dto.DestructibleWalls), DestructibleWalls::NumberOfWalls);
         ++side)
        cell.DestructibleWalls.SetCount(DestructibleWalls::IndexToCardinal(side),
                                        CheckedCount<int8_t>(dto.DestructibleWalls[side]));
    if (const auto& teleport = dto.Teleport)
        cell.Teleport =
            CheckedTeleport({teleport->StartX, teleport->StartY}, {teleport->EndX, teleport->EndY}, teleport->ColorId);
    cell.TntTarget = CheckedName<TntTargetType>(dto.TntTarget);
    cell.TntKind = CheckedKind(static_cast<int>(dto.TntKind));
    cell.TntCount = CheckedCount<int16_t>(dto.TntCount);
    // The sizes have a tighter limit than their int8_t, namely the largest board in that
    // direction.
    cell.SizeX = CheckedCount<int8_t>(dto.SizeX, MaxDimensionX);
    cell.SizeY = CheckedCount<int8_t>(dto.SizeY, MaxDimensionY);
    return cell;
}

GridDto ToDto(const Grid& grid) {
    GridDto dto{.tilesSpawnedCount = grid.TilesSpawnedCount};
    for (const Cell& cell : grid.Cells()) dto.CellDtos.push_back(ToDto(cell));
    return dto;
}

Grid FromDto(const GridDto& dto) {
    // Width and height are not in the record, so the grid starts at 0 by 0 and grows with its
    // cells: a cell at X 8 makes it at least 9 wide. A record without cells comes to the steps
    // below still 0 by 0.
    Grid grid(0, 0, dto.tilesSpawnedCount);
    for (const CellDto& cell : dto.CellDtos) {
        const Coords coords = grid.AddCell(FromDto(cell)).Coords();
        grid.Width = std::max(grid.Width, coords.X + 1);
        grid.Height = std::max(grid.Height, coords.Y + 1);
    }
    // Both calls take the whole board, so they wait until all the cells are in and the size is
    // known.
    CompleteLoadedBoard(grid);
    grid.RefreshMultiSizeMarks();
    return grid;
}

// Inputs

// Stored records have these names, as they are spelt.
static constexpr std::pair<BoosterItem, std::string_view> ItemNames[] = {
    {BoosterItem::Shovel, "showel"},
    {BoosterItem::Balloon, "ballon"},
    {BoosterItem::CreateBomb, "createBomb"},
    {BoosterItem::CreateColorBomb, "createColorBomb"},
    {BoosterItem::CreateLineBreaker, "createLineBreaker"},
    {BoosterItem::Rain, "rain"},
    {BoosterItem::Reshuffle, "reshuffle"},
    {BoosterItem::Vertical, "verticalBooster"},
    {BoosterItem::Horizontal, "horizontalBooster"}};

std::optional<PlayerInputDto> ToDto(const PlayerInput& input) {
    if (input.Type == PlayerInputType::None) return {};
    // Cells, percent and direction are copied whatever the type; FromDto reads only those that the
    // type uses.
    PlayerInputDto dto{.x0 = input.First.X,
                       .y0 = input.First.Y,
                       .x1 = input.Second.X,
                       .y1 = input.Second.Y,
                       .inputType = input.Type,
                       .percent = input.Percent,
                       .orientation = input.Direction == SimplifiedDirections::Vertical};
    if (input.Type != PlayerInputType::Item) return dto;
    for (const auto& [item, name] : ItemNames)
        if (item == input.Item) dto.itemType = name;
    // An item that is not in ItemNames still has an empty itemType here. It gives no record,
    // rather than one that could not be read back.
    return dto.itemType.empty() ? std::nullopt : std::optional(dto);
}

static PlayerInput ItemFromDto(BoosterItem item, const PlayerInputDto& dto) {
    if (item == BoosterItem::Rain) return PlayerInputItemRain(dto.percent);
    if (item == BoosterItem::Reshuffle) return PlayerInputItemReshuffle();
    // Past this line only the line breaker is left, which needs a direction besides its cell. A
    // new item that needs more than a cell must be handled before this test, or its other values
    // are dropped.
    if (item != BoosterItem::CreateLineBreaker) return PlayerInputItemSingleCell(item, {dto.x0, dto.y0});
    return PlayerInputItemCreateLineBreaker({dto.x0, dto.y0}, dto.orientation ? SimplifiedDirections::Vertical
                                                                              : SimplifiedDirections::Horizontal);
}

std::optional<PlayerInput> FromDto(const PlayerInputDto& dto) {
    const Coords first(dto.x0, dto.y0);
    if (dto.inputType == PlayerInputType::Swap) return PlayerInputSwap(first, {dto.x1, dto.y1});
    if (dto.inputType == PlayerInputType::Tap) return PlayerInputSingleTap(first);
    if (dto.inputType == PlayerInputType::DTap) return PlayerInputDoubleTap(first);
    // The type is tested inside the loop, so a type that is none of those above and not Item ends
    // in the empty result, as does a name missing from the table. Names must match exactly, upper
    // and lower case included.
    for (const auto& [item, name] : ItemNames)
        if (dto.inputType == PlayerInputType::Item && name == dto.itemType) return ItemFromDto(item, dto);
    return {};
}

}  // namespace Zelk
