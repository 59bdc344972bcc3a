#pragma once

#include "match3/rules/Match.h"

#include <span>
#include <vector>

namespace Zelk {

struct Turn;

// The special tiles that a batch of matches forms. Whoever needs them often keeps one: its memory stays.
class SpecialTileCalculationResult {
public:
    struct Formation {
        Zelk::Tile Tile;     // not yet on the board
        SmallCoords Coords;  // where it will appear
        CellSet Sources;     // the matched tiles that fly there
    };

    bool IsEmpty() const { return _formations.empty(); }
    auto begin() const { return _formations.begin(); }
    auto end() const { return _formations.end(); }

    // The tiles made from a match, which it must not hit: the number of a list of the turn, or -1.
    int GetImmuneTilesForMatch(const Match& match) const;
    // Whether the match met another one and the two made a bomb.
    bool ContainsCornerMatch(const Match& match) const;
    bool HashFormationCoord(Coords coords) const { return _formationCells.Contains(coords); }
    // Where the special appears into which this cell's tile goes, or the cell itself.
    Coords GetSourceCoordIfAny(Coords coords) const;

private:
    friend class CalculateSpecialTilesSystem;

    struct Candidate {
        Zelk::Match Match;
        float Priority;
        int ImmuneTiles = -1;
        bool IsAbsorbed = false;  // by the special of another match: it forms none itself
        bool IsInBomb = false;
        bool IsCorner = false;
    };

    const Candidate* Find(const Match& match) const;

    std::vector<Candidate> _candidates;  // all matches, the first to form a special at the end
    std::vector<Formation> _formations;
    CellSet _formationCells;
};

// Which specials matches form. Nothing changes on the board, but planned tiles take their ids.
//
//     five or more in a line     colour bomb
//     lines that cross           bomb, at the crossing
//     two by two                 propeller
//     four in a line             breaker across the line
class CalculateSpecialTilesSystem {
public:
    static void CalculateSpecialTiles(SpecialTileCalculationResult& result, Turn& turn, std::span<const Match> matches,
                                      const CoordsList& preferredCoords);

private:
    using Result = SpecialTileCalculationResult;
    using Candidate = Result::Candidate;

    CalculateSpecialTilesSystem(Result& result, Turn& turn) : _result(result), _turn(turn) {}

    void Rank(std::span<const Match> matches);
    // Makes what a match forms with those that rank below it.
    void Form(Candidate& candidate, std::span<Candidate> below, const CoordsList& preferredCoords);
    bool TouchesBomb(const Match& match) const;
    void FormPropeller(Candidate& square, std::span<Candidate> below, Coords coords);
    bool FormBombs(Candidate& line, std::span<Candidate> below);
    Result::Formation MakeFormation(Coords coords, TileSpeciality speciality, std::span<Candidate* const> matches);
    void Plan(const Result::Formation& formation);

    Result& _result;
    Turn& _turn;
};

}  // namespace Zelk
