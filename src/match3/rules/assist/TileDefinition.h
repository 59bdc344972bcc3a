#pragma once

#include "match3/rules/assist/TileKindsBag.h"
#include "match3/rules/search/Swaps.h"

namespace Zelk {

// Gives colours to the open tiles of a board, in as many tries as it takes. The board itself changes with Apply.
class TileDefinition {
public:
    struct OpenTile {
        SmallCoords coords;
        bool isMatchable;  // not under ivy and the like
        TileKinds kind;    // of this try
    };
    using OpenTiles = FixedList<OpenTile, MaxCells>;

    struct OpenTnt {
        SmallCoords coords;
        int tilesBefore;  // it takes its draw after so many open tiles
        TileKinds kind = TileKinds::None;
    };

    // Open are the tiles without a colour, and such TNT, which keeps the colour of the first try.
    TileDefinition(const Grid& grid, const UsedKinds& usedKinds);
    // Open are all that a shuffle may move.
    static TileDefinition ForShuffle(const Grid& grid) { return TileDefinition(grid); }

    // Nothing that lines up, if possible; with density, colours that are rare around each tile.
    void StandardDefine(RandomSystem& random, bool byDensity);
    // As few moves as possible as well.
    void MinimumDefine(RandomSystem& random);
    // Keeps the number of tiles of each colour.
    void ShuffleDefine(RandomSystem& random);

    const OpenTiles& Open() const { return _open; }
    const FixedList<OpenTnt, MaxCells>& Tnts() const { return _tnts; }
    void SetKind(OpenTile& tile, TileKinds kind);
    bool HasMatch() const { return _swaps.Kinds().HasAnyMatch(); }
    bool HasPossibleMove(bool leaveOutColorBomb);
    Zelk::Swaps& Swaps() { return _swaps; }
    void Apply(Grid& grid) const;

private:
    // A rim of one column and two rows, for looks around a tile.
    static constexpr int Stride = MaxDimensionX + 2;
    static constexpr int PlaceOf(Coords c) { return (c.Y + 2) * Stride + c.X + 1; }

    explicit TileDefinition(const Grid& grid);
    void AddOpen(const Cell& cell);
    void Reopen();
    template <class Choose>
    void DefineAll(RandomSystem& random, Choose choose);
    void RemoveTileKindsWithMatch(const OpenTile& tile);
    void RemoveTileKindsWithMove(OpenTile& tile);
    KindCounts CalculateDensity(Coords coords) const;

    const Grid& _grid;
    UsedKinds _usedKinds;
    KindCounts _shuffled{};  // how many tiles of each colour a shuffle has
    TileKindsBag _bag;
    OpenTiles _open;
    FixedList<OpenTnt, MaxCells> _tnts;
    int _definedTnts = 0;
    Zelk::Swaps _swaps;
    uint8_t _colors[Stride * (MaxDimensionY + 3)] = {};  // of all tiles, whether they match or not
};

}  // namespace Zelk
