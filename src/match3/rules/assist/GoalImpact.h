#pragma once

#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/rules/turn/MechanicTargeting.h"

namespace Zelk {

// Which cells that matter for the open goals a move would reach: an estimate that plays nothing. Boosters are taken to
// hit fixed areas. What flies asks the targeting, which draws.
class GoalImpact {
public:
    using Search = MechanicTargetingManager::Search;

    // The board is only lent: a move may empty colour slots on it, until the answer is there.
    GoalImpact(const Search& search, MechanicTargetingManager& targeting, const CellSet& goalCoords);

    CellSet GetAffectedGoalCoords(const PossibleMove& move);

private:
    void ApplyMatch(const Match& match);
    void ApplyBooster(const PossibleMove& move);
    void ApplyLineBreakerMove(Cell& second, TileSpeciality with);
    void ApplyBombMove(Cell& second, TileSpeciality with);
    void ApplyColorBombMove(Cell& first, Cell& second, TileSpeciality with);
    void ApplyPropellerMove(Cell& first, Cell& second, TileSpeciality with);

    void ApplyPropeller(Coords center);
    void ApplyCross(Coords center, int reach);
    void ApplySquare(Coords center);
    void ApplyLine(TileSpeciality speciality, Coords coords);
    void ApplyFullGrid();
    Coords GetComboTarget(TileSpeciality carried);

    bool TryDamage(Coords coords, DamageSource source, TileKinds kind = TileKinds::None);
    void EmptySlot(Cell& cell, TileKinds kind);

    Search _search;
    MechanicTargetingManager& _targeting;
    CellSet _goalCoords;
    CellSet _goalCells;  // with all that a large tile covers
    CellSet _affected;
    std::vector<std::pair<Coords, Tile>> _changed;  // as they were
};

// Whether the special that a match leaves could reach such a cell.
bool CanAffectGoalCoords(const Match& match, TileSpeciality special, const Grid& grid, const CellSet& goalCoords);

}  // namespace Zelk
