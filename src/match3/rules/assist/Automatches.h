#pragma once

#include "match3/rules/Match.h"
#include "match3/rules/assist/TileKindsBag.h"

#include <vector>

namespace Zelk {

struct Turn;

// Matches that happen by themselves because new tiles get the right colours.
class Automatches {
public:
    // At most so many, none beside another one that makes a special as well. The answer is the tiles that got a colour.
    CellSet Stage(Turn& turn, int limit);

private:
    static constexpr size_t MaxPuts = 89;

    // One way to colour some open tiles, and what would match then.
    struct Put {
        FixedList<SmallCoords, 4> tiles;
        TileKinds kind = TileKinds::None;
        FixedList<Match, 8> matches;
        CellSet cells;
        int assistMarkers = 0;
        int totalLength = 0;

        bool CanStandBeside(const Put& other) const;
    };

    void DetectPuts(Turn& turn, Coords coords);
    void DetectLine(Turn& turn, Coords first, Coords second, Coords coords);
    void DetectSquare(Turn& turn, Coords coords);
    void AddPut(Turn& turn, const FixedList<SmallCoords, 4>& tiles, TileKinds kind);
    static void Apply(Turn& turn, const Put& put);

    std::vector<Put> _puts;
};

}  // namespace Zelk
