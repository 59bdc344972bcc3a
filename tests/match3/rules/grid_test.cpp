/*
 * Checks the grid as a value, the order its cells are walked in, tiles and overlays that span
 * several cells, links between neighbours, and the outline around a board. FullGrid makes cells
 * row by row, Put places a tile in a cell that must exist, and CoordsIn turns a walk into a list
 * so that its order can be compared. Put does not mark the cells under a larger tile:
 * RefreshMultiSizeMarks has to run after a tile is placed or resized and before its footprint is
 * asked for.
 */
#include "base/Error.h"
#include "match3/rules/Grid.h"
#include "match3/rules/GridPerimeterData.h"
#include "match3/rules/HitWaitParams.h"
#include "match3/rules/TileFactory.h"

#include <gmock/gmock.h>

using namespace Zelk;
using testing::ElementsAre;

namespace {

Grid FullGrid(int width, int height) {
    Grid grid(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) grid.CreateCell({x, y});
    return grid;
}

void Put(Grid& grid, Coords coords, TileAsset asset, TileKinds kind = TileKinds::None,
         const Tile::Params& params = {}) {
    // The running spawn count serves as the id, so tiles put on the same grid get different ones.
    grid.GetCell(coords)->Tile = TileFactory::CreateTileByAsset(grid.TilesSpawnedCount++, asset, {}, kind, params);
}

template <class Cells>
std::vector<Coords> CoordsIn(const Cells& cells) {
    std::vector<Coords> coords;
    for (const auto& cell : cells) {
        // Some walks give cells and others pointers to cells, and both are accepted here.
        if constexpr (std::is_pointer_v<std::remove_cvref_t<decltype(cell)>>)
            coords.push_back(cell->Coords());
        else
            coords.push_back(cell.Coords());
    }
    return coords;
}

}  // namespace

TEST(Grid, IsAPlainValue) {
    // Copies are plain byte copies, and a member that owned memory, such as a vector, would stop
    // this from compiling.
    static_assert(std::is_trivially_copyable_v<Grid>);
    Grid grid = FullGrid(9, 9);
    Put(grid, {4, 4}, TileAsset::Simple, TileKinds::Blue);
    const Grid copy = grid;
    EXPECT_EQ(copy.FirstDifference(grid), "");
    grid.GetCell({4, 4})->Tile.SetParam(TileParamEnum::Skin, 1);
    EXPECT_NE(copy.FirstDifference(grid), "");
    // A width that is too large is cut down to 11 rather than refused.
    EXPECT_EQ(Grid(15, 4).Width, 11);
}

TEST(Grid, RefusesPositionsThatCannotBe) {
    Grid grid(3, 3);
    grid.CreateCell({2, 2});
    EXPECT_THROW(grid.CreateCell({2, 2}), base::BadData);
    EXPECT_THROW(grid.CreateCell({11, 0}), base::BadData);
    EXPECT_THROW(grid.CreateCell({0, -1}), base::BadData);
    // The refused positions left nothing behind.
    EXPECT_EQ(grid.CellCount(), 1);
}

TEST(Grid, OrderOfCellsIsTheOrderOfEveryWalk) {
    Grid grid(3, 2);
    for (const Coords c : {Coords(1, 0), Coords(0, 1), Coords(0, 0), Coords(2, 0), Coords(1, 1)}) grid.CreateCell(c);
    EXPECT_THAT(CoordsIn(grid.Cells()),
                ElementsAre(Coords(1, 0), Coords(0, 1), Coords(0, 0), Coords(2, 0), Coords(1, 1)));
    Put(grid, {2, 0}, TileAsset::Bomb);
    Put(grid, {1, 1}, TileAsset::RowBreaker);
    grid.SortCellsForSettling();
    // Rows come from the bottom up, and within a row a cell with a power-up goes first: the bomb
    // puts 2,0 ahead of 0,0 and 1,0.
    EXPECT_THAT(CoordsIn(grid.Cells()),
                ElementsAre(Coords(2, 0), Coords(0, 0), Coords(1, 0), Coords(1, 1), Coords(0, 1)));
    EXPECT_THAT(CoordsIn(Grid(grid).Cells()), testing::ElementsAreArray(CoordsIn(grid.Cells())));
    grid.SortCells();
    EXPECT_THAT(CoordsIn(grid.CellsReversed()),
                ElementsAre(Coords(1, 1), Coords(0, 1), Coords(2, 0), Coords(1, 0), Coords(0, 0)));
    grid.RemoveCell({1, 0});
    // Removing a cell closes the gap without disturbing the order of the rest.
    EXPECT_THAT(CoordsIn(grid.Cells()), ElementsAre(Coords(0, 0), Coords(2, 0), Coords(0, 1), Coords(1, 1)));
}

TEST(Grid, NeighboursComeInTheirOrder) {
    Grid grid = FullGrid(3, 3);
    EXPECT_THAT(CoordsIn(grid.GetAdjacentCells({0, 0})), ElementsAre(Coords(1, 0), Coords(0, 1)));
    // The order is east, south, west, north, and a neighbour beyond the border is skipped.
    EXPECT_THAT(CoordsIn(grid.GetAdjacentCells({1, 1})),
                ElementsAre(Coords(2, 1), Coords(1, 0), Coords(0, 1), Coords(1, 2)));
    // Here 2 is the side of the square and the given cell its corner, and the walk goes column by
    // column.
    EXPECT_THAT(CoordsIn(grid.GetCellsInSquare({0, 0}, 2)),
                ElementsAre(Coords(0, 0), Coords(0, 1), Coords(1, 0), Coords(1, 1)));
}

TEST(Grid, TopColoursAndTies) {
    Grid grid = FullGrid(3, 3);
    for (const Coords c : {Coords(0, 0), Coords(1, 0)}) Put(grid, c, TileAsset::Simple, TileKinds::Red);
    for (const Coords c : {Coords(0, 1), Coords(1, 1)}) Put(grid, c, TileAsset::Simple, TileKinds::Blue);
    Put(grid, {2, 2}, TileAsset::ColorCrate, TileKinds::Red);
    // There are two of each, since the crate does not count; if it did, Red would win alone with
    // three. Blue comes first although red was placed first.
    EXPECT_THAT(grid.GetTopTileKinds(false), ElementsAre(TileKinds::Blue, TileKinds::Red));
    EXPECT_TRUE(FullGrid(2, 2).GetTopTileKinds(true).IsEmpty());
}

TEST(Grid, MultiSizeTilesCoverTheirFootprint) {
    struct {
        const char* what;
        TileAsset asset;
        TileParamEnum orientationParam;
        int orientation;
        std::vector<Coords> covered;
    } cases[] = {
        {"a bar to the east", TileAsset::IceBar, TileParamEnum::IceBarOrientation, 0, {{4, 4}, {5, 4}, {6, 4}}},
        {"a bar to the west", TileAsset::IceBar, TileParamEnum::IceBarOrientation, 90, {{4, 4}, {3, 4}, {2, 4}}},
        {"a gondola at -90 is not one at 270",
         TileAsset::Gondola,
         TileParamEnum::GondolaOrientation,
         -90,
         {{4, 4}, {3, 4}, {2, 4}}},
        {"any other tile", TileAsset::Squid, TileParamEnum::Skin, 0, {{4, 4}, {5, 4}, {6, 4}}},
    };
    for (const auto& [what, asset, orientationParam, orientation, covered] : cases) {
        Grid grid = FullGrid(9, 9);
        Put(grid, {4, 4}, asset, TileKinds::None,
            {{TileParamEnum::SizeX, 3}, {TileParamEnum::SizeY, 1}, {orientationParam, orientation}});
        grid.RefreshMultiSizeMarks();
        EXPECT_EQ(CoordsIn(grid.ReferencedCells(*grid.GetCell({4, 4}))), covered) << what;
        for (const Cell& cell : grid.Cells()) {
            // The main cell belongs to its own footprint, so 4,4 is expected to have a reference
            // too.
            const bool isCovered = std::find(covered.begin(), covered.end(), cell.Coords()) != covered.end();
            EXPECT_EQ(cell.HasMultiSizeCellReference(), isCovered) << what << cell.Coords().ToString();
            // A cell outside the footprint is its own main cell.
            EXPECT_EQ(grid.GetMainCellReference(cell, false).Coords(), isCovered ? Coords(4, 4) : cell.Coords())
                << what;
        }
    }
}

TEST(Grid, AShrunkBarFreesItsCellsButRemembersThem) {
    Grid grid = FullGrid(5, 1);
    Put(grid, {0, 0}, TileAsset::IceBar, TileKinds::None, {{TileParamEnum::SizeX, 3}, {TileParamEnum::SizeY, 1}});
    grid.RefreshMultiSizeMarks();
    grid.GetCell({0, 0})->Tile.SetParam(TileParamEnum::SizeX, 2);
    grid.RefreshMultiSizeMarks();
    EXPECT_TRUE(grid.GetCell({2, 0})->CanAcceptTile());
    EXPECT_FALSE(grid.GetCell({1, 0})->CanAcceptTile());
    // The old footprint of three is still known though 2,0 is free again. A clone starts without
    // that memory and finds only two.
    EXPECT_EQ(grid.ReferencedCells(*grid.GetCell({0, 0})).Count(), 3);
    Grid next = grid.Clone();
    next.RefreshMultiSizeMarks();
    EXPECT_EQ(next.ReferencedCells(*next.GetCell({0, 0})).Count(), 2);
}

TEST(Grid, ATntOverlayAndATileUnderItHaveTheirOwnMainCells) {
    Grid grid = FullGrid(3, 3);
    Put(grid, {0, 0}, TileAsset::GiantPinata, TileKinds::None, {{TileParamEnum::SizeX, 2}, {TileParamEnum::SizeY, 2}});
    Cell& tnt = *grid.GetCell({1, 0});
    tnt.Add(CellState::Tnt);
    tnt.TntCount = 2;
    tnt.SizeX = tnt.SizeY = 2;
    grid.RefreshMultiSizeMarks();
    // The pinata covers x from 0 to 1 and the TNT x from 1 to 2, both over two rows, so 1,1 lies
    // under both. The flag picks the overlay or the tile.
    const Cell& both = *grid.GetCell({1, 1});
    EXPECT_EQ(grid.GetMainCellReference(both, true).Coords(), Coords(1, 0));
    EXPECT_EQ(grid.GetMainCellReference(both, false).Coords(), Coords(0, 0));
    EXPECT_TRUE(grid.HasMultiSizeCellReferenceWithMultiSizeTile(both));
    // The TNT alone covers 2,1, and being an overlay it does not count as a tile.
    EXPECT_FALSE(grid.HasMultiSizeCellReferenceWithMultiSizeTile(*grid.GetCell({2, 1})));
}

TEST(Grid, WallsAndTeleportsStandOnBothSides) {
    Grid grid = FullGrid(3, 3);
    EXPECT_TRUE(grid.AddWallBetween({1, 1}, CardinalDirections::N));
    EXPECT_TRUE(grid.GetCell({1, 2})->HasWallTo({1, 1}));
    // There is no cell to the west that could hold the other side.
    EXPECT_FALSE(grid.AddWallBetween({0, 0}, CardinalDirections::W));
    // Taken down from the far side, the wall has to go from both cells, and the state flag with
    // it.
    grid.RemoveWallBetween({1, 2}, CardinalDirections::S);
    EXPECT_FALSE(grid.HasWallBetween({1, 1}, {1, 2}));
    EXPECT_FALSE(grid.GetCell({1, 1})->Is(CellState::Wall));

    EXPECT_FALSE(grid.CreateTeleportFromTo({0, 0}, {5, 5}));
    EXPECT_TRUE(grid.CreateTeleportFromTo({0, 0}, {2, 2}));
    // Removing the teleport at its exit has to clear the entrance as well, both its state and its
    // link.
    grid.RemoveTeleport(*grid.GetCell({2, 2}));
    EXPECT_EQ(grid.GetCell({0, 0})->State, CellState::None);
    EXPECT_EQ(grid.GetCell({0, 0})->Teleport, CellTeleport{});
}

TEST(Cell, RemembersTheHitThatSparedItsLayers) {
    Grid grid = FullGrid(1, 1);
    Cell& cell = *grid.GetCell({0, 0});
    HitWaitParams hit;
    hit.HitSourceUid = 7;
    hit.DamageSource = DamageSource::Bomb;
    Put(grid, {0, 0}, TileAsset::Simple, TileKinds::Red);
    cell.IsBusy = 5;
    cell.HardRemoveTile(3, hit);
    EXPECT_EQ(cell.HitSourceUid, 7);
    // The 3 passed in does not lower a higher value that is already there.
    EXPECT_EQ(cell.IsBusy, 5);
    hit.DamageSource = DamageSource::MultiBomb;
    Put(grid, {0, 0}, TileAsset::Simple, TileKinds::Red);
    // The 7 from the first removal must be cleared here, not merely left unwritten.
    cell.HardRemoveTile(0, hit);
    EXPECT_EQ(cell.HitSourceUid, Cell::NoHitSource) << "the hit went on to the layers";
    cell.HitSourceUid = 7;
    // Set to SW so that the clone's return to SE can be seen.
    cell.CellDir = CellDir::SW;
    const Grid next = grid.Clone();
    EXPECT_EQ(next.GetCell({0, 0})->HitSourceUid, Cell::NoHitSource);
    EXPECT_EQ(next.GetCell({0, 0})->CellDir, CellDir::SE);
}

TEST(Cell, WhichHitsAreForItsLayers) {
    Grid grid = FullGrid(1, 1);
    Cell& cell = *grid.GetCell({0, 0});
    const auto takes = [&](DamageSource source) {
        return cell.CanCellReceiveDirectDamage(source, grid, BoosterItem::None);
    };
    EXPECT_FALSE(takes(DamageSource::Adjacent));
    // Without a tile nothing keeps the bomb from the cell, while an adjacent hit is refused until
    // there is ivy.
    EXPECT_TRUE(takes(DamageSource::Bomb));
    cell.Add(CellState::BackOne);
    cell.BackgroundCount = 1;
    Put(grid, {0, 0}, TileAsset::Simple, TileKinds::Red);
    EXPECT_FALSE(takes(DamageSource::Bomb)) << "the tile takes it";
    Put(grid, {0, 0}, TileAsset::ColorBomb);
    EXPECT_TRUE(takes(DamageSource::Bomb));
    EXPECT_FALSE(takes(DamageSource::Adjacent));
    cell.Add(CellState::Ivy);
    EXPECT_TRUE(takes(DamageSource::Adjacent));
    // Fixes the whole set of sources for a cell with background and ivy, so a DamageSource whose
    // bit moves shows up here.
    EXPECT_EQ(base::Bits(cell.ApplicableDamageSource()), 0x7E342BC1u);
}

TEST(GridPerimeter, OutlineOfOneCellAndOfAHole) {
    using enum EdgeQuarterType;
    const std::vector<Edge> edges = GridPerimeterData(FullGrid(1, 1));
    ASSERT_EQ(edges.size(), 8u);
    EXPECT_EQ(edges[1].Coords, Coords(-1, 0));
    // This is the neighbour on the left: two of its quarters carry a face, and the other two stay
    // empty.
    EXPECT_FALSE(edges[1].States[0] || edges[1].States[1]);
    EXPECT_EQ(edges[1].States[2], (EdgeQuarterState{Face, 90}));
    EXPECT_EQ(edges[1].States[3], (EdgeQuarterState{Face, 90}));
    // The angle is given as 360 here and not as 0.
    EXPECT_EQ(edges[4].States[0], (EdgeQuarterState{Face, 360}));
    Grid ring = FullGrid(3, 3);
    ring.RemoveCell({1, 1});
    for (const Edge& edge : GridPerimeterData(ring)) {
        if (edge.Coords == Coords(1, 1)) {
            // In the hole this quarter is a Recess, where the outline of the lone cell had a Face.
            EXPECT_EQ(edge.States[3], (EdgeQuarterState{Recess, 0}));
        }
    }
    EXPECT_TRUE(GridPerimeterData(Grid(3, 3)).empty());
}
