/*
 * Estimates which goals a set of matches would serve and turns that into one score.
 * AnalyzeConsequences surveys the board once, then lets ServedBy gather goal flags for each match
 * from the cells under it and from tiles around it. Score needs those flags only when weights are
 * given; without them it stops at the summed length. Nothing on the board is changed.
 */
#include "match3/rules/assist/AutomatchConsequences.h"

#include "match3/rules/TileMapper.h"
#include "match3/rules/search/RoutingCellSystem.h"

#include <algorithm>

namespace Zelk::AutomatchConsequences {

namespace {

// What is the same for all matches on a board.
struct Survey {
    CellSet fallPaths;  // of all that cannot be matched away
    GoalType tntColors = GoalType::None;

    explicit Survey(const Grid& grid) {
        for (const Cell& cell : grid.Cells()) {
            // The paths are gathered over all drop items, so a match anywhere on one of them
            // counts as helping DropItems.
            if (cell.HasTile() && cell.Tile.IsAnyOf(TileState::DropItem))
                RoutingCellSystem::CollectCoordsInCellPath(grid, cell, fallPaths);
            if (cell.Is(CellState::Tnt) && cell.TntCount > 0 && IsColored(cell.TntKind))
                tntColors |= ToGoalType(cell.TntKind);
        }
    }
};

// Flags add up, except where one state rules out the next: a background is either Backgrounds or
// Petal, and a tile counts as ice, vase or sand in that order, once.
GoalType ServedOn(const Cell& cell, GoalType color, const Survey& survey) {
    GoalType goals = GoalType::None;
    if (cell.BackgroundCount > 0 && cell.IsBackState())
        goals |= GoalType::Backgrounds;
    else if (cell.BackgroundCount > 0 && cell.Is(CellState::Petal))
        goals |= GoalType::Petal;
    if (cell.IvyCount > 0 && cell.Is(CellState::Ivy)) goals |= GoalType::Ivy;
    if (cell.HasDestructibleWall() && cell.Is(CellState::DestructibleWall)) goals |= GoalType::DestructibleWall;
    if (survey.fallPaths.Contains(cell.Coords())) goals |= GoalType::DropItems;
    // The cell's own layers were judged above, so they count even where no tile lies.
    if (!cell.HasTile()) return goals;
    if (cell.Tile.IsAnyOf(TileState::IceCubeMod))
        goals |= GoalType::IceCubes;
    else if (cell.Tile.IsAnyOf(TileState::VaseMod))
        goals |= GoalType::Vase;
    else if (cell.Tile.IsAnyOf(TileState::SandMod))
        goals |= GoalType::Sand;
    // This goes by colour and not by place: a red match serves Tnt if any charged Tnt cell on the
    // board wants red.
    if (HasAny(survey.tntColors, color)) goals |= GoalType::Tnt;
    return goals;
}

GoalType ServedNear(const Tile& tile) {
    // A tile has one Speciality, so at most one row applies, while AnimalMod is a state and can
    // come on top.
    static constexpr std::pair<TileSpeciality, GoalType> obstacles[] = {
        {TileSpeciality::Sticker, GoalType::Stickers},
        {TileSpeciality::Litter, GoalType::Litters},
        {TileSpeciality::ColorCrate, GoalType::ColorCrate},
        {TileSpeciality::Watermelon, GoalType::Watermelon}};
    GoalType goals = tile.IsAnyOf(TileState::AnimalMod) ? GoalType::Animal : GoalType::None;
    for (const auto& [speciality, goal] : obstacles)
        if (tile.Speciality == speciality) goals |= goal;
    return goals;
}

GoalType ServedBy(const Match& match, const Grid& grid, const Survey& survey) {
    const GoalType color = ToGoalType(match.Kind);
    GoalType goals = GoalType::Score | color;
    // Its propeller gets anywhere.
    if (match.MatchType == MatchType::Square) return goals | GoalType::GridBasedTypes;
    if (match.Length > 3) goals |= GoalType::Pinata;
    for (const Coords coords : match.GetAllCoords())
        if (const Cell* cell = grid.GetCell(coords)) goals |= ServedOn(*cell, color, survey);
    CellSet adjacent;
    match.GetMatchAdjacentCoords(adjacent);
    for (const Coords coords : adjacent)
        for (const int step : {1, -1})
            if (const Cell* cell = grid.GetCell(coords + Coords(0, step)); cell && cell->HasTile())
                goals |= ServedNear(cell->Tile);
    return goals;
}

}  // namespace

GoalType AnalyzeConsequences(const Grid& grid, std::span<const Match> matches) {
    const Survey survey(grid);
    GoalType goals = GoalType::None;
    for (const Match& match : matches) goals |= ServedBy(match, grid, survey);
    return goals;
}

float Score(const Grid& grid, std::span<const Match> matches, const GoalValueWeights* weights) {
    float length = 0;
    for (const Match& match : matches) length += static_cast<float>(match.Length);
    if (!weights) return length;
    const bool hasBoosters = std::ranges::any_of(matches, [](const Match& match) { return match.Length > 3; });
    const GoalType served = AnalyzeConsequences(grid, matches);
    // The length is the floor only if some match is longer than three. Lengths 3 and 4 start at 7:
    // a served weight of 5 leaves 7, one of 9 makes 9. Two threes start at 0, so a weight of 2
    // gives 2.
    float score = hasBoosters ? length : 0;
    for (const auto& [goal, weight] : *weights)
        if ((served & goal) == goal) score = std::max(score, weight);
    return score;
}

}  // namespace Zelk::AutomatchConsequences
