#pragma once

#include "base/Describe.h"
#include "match3/rules/Grid.h"
#include "match3/rules/PlayerInput.h"

#include <optional>
#include <string>
#include <vector>

// A board in the middle of a game, and an input, as plain records: to store, to compare, to play again. They are
// described, so base writes them as JSON or bytes.
namespace Zelk {

struct TileParamDto {
    DESCRIBED;
    TileParamEnum Param = TileParamEnum::None;
    int Value = 0;
};

struct TileDto {
    DESCRIBED;
    int Id = 0;
    TileAsset Asset = TileAsset::Undefined;
    int Kind = 0;
    uint64_t State = 0;
    std::vector<TileParamDto> TileParams;
    TileSpeciality Speciality = TileSpeciality::None;
    int hp = 0;

    // All but the state; numbers in any order.
    bool IntegrationEqualityCompare(const TileDto& other) const;
};

struct CellWallsDto {
    DESCRIBED;
    int directions = 0;
};

struct CellTeleportDto {
    DESCRIBED;
    int StartX = 0, StartY = 0, EndX = 0, EndY = 0, ColorId = 0;
};

struct CellDto {
    DESCRIBED;
    int X = 0, Y = 0;
    std::optional<Zelk::TileDto> TileDto;
    int BackgroundCount = 0, IvyCount = 0;
    bool IceBarStatus = false, MetalBarStatus = false;
    int State = 0;
    std::optional<CellWallsDto> Walls, InvisibleWalls;
    std::vector<int> DestructibleWalls;  // N, E, W, S; or none
    std::optional<CellTeleportDto> Teleport;
    int SizeX = 0, SizeY = 0;
    int TntCount = 0;
    TileKinds TntKind = TileKinds::None;
    TntTargetType TntTarget = TntTargetType::Simple;
    int ShelfMugCount = 0;
    int SpawnerUid = 0;

    // What play changes: not walls, teleports, spawners, or what a TNT counts. A dead tile is no tile.
    bool IntegrationEqualityCompare(const CellDto& other) const;
};

struct GridDto {
    DESCRIBED;
    std::vector<CellDto> CellDtos;
    int tilesSpawnedCount = 0;
};

struct PlayerInputDto {
    DESCRIBED;
    int x0 = 0, y0 = 0, x1 = 0, y1 = 0;
    PlayerInputType inputType = PlayerInputType::None;
    std::string itemType;
    float percent = 0;
    bool orientation = false;  // vertical
};

TileDto ToDto(const Tile& tile);
CellDto ToDto(const Cell& cell);
GridDto ToDto(const Grid& grid);
// Nothing for an input that has no record.
std::optional<PlayerInputDto> ToDto(const PlayerInput& input);

// These throw BadData for what no board can hold.
Tile FromDto(const TileDto& dto);
Cell FromDto(const CellDto& dto);
Grid FromDto(const GridDto& dto);
std::optional<PlayerInput> FromDto(const PlayerInputDto& dto);

}  // namespace Zelk
