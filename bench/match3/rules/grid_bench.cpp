/*
 * Compares two ways of duplicating a 9 by 9 board, copy construction and Clone, and times the
 * refresh of its multi-size marks.
 */
#include "match3/rules/Grid.h"
#include "match3/rules/TileFactory.h"

#include <benchmark/benchmark.h>

using namespace Zelk;

// The kind follows (x + 2 * y) % 5, so neighbours in a row or a column always differ and the board
// starts without runs: cell (3, 4) gets 1 + 11 % 5 = 2.
static Grid Board() {
    Grid grid(9, 9);
    for (int y = 0; y < 9; ++y)
        for (int x = 0; x < 9; ++x)
            grid.CreateCell({x, y}).Tile = TileFactory::CreateTileByAsset(
                grid.TilesSpawnedCount++, TileAsset::Simple, {}, static_cast<TileKinds>(1 + (x + 2 * y) % 5));
    return grid;
}

static void CopyBoard(benchmark::State& state) {
    const Grid board = Board();
    for (auto _ : state) {
        Grid copy = board;
        benchmark::DoNotOptimize(&copy);
        benchmark::ClobberMemory();
    }
    state.SetLabel("goal: 200 ns");
}
BENCHMARK(CopyBoard);

static void CloneBoard(benchmark::State& state) {
    const Grid board = Board();
    for (auto _ : state) {
        Grid copy = board.Clone();
        benchmark::DoNotOptimize(&copy);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CloneBoard);

static void RefreshMultiSize(benchmark::State& state) {
    Grid board = Board();
    for (auto _ : state) board.RefreshMultiSizeMarks();
}
BENCHMARK(RefreshMultiSize);
