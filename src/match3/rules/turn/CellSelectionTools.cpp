/*
 * Sorts cells into those with something in the way and the rest, and picks a random target by
 * falling priority. GetClassicTargetCell runs one filtered random pick after another on the grid
 * and stops at the first that finds a cell, so a lower wish is considered only when the higher
 * ones have no cell at all.
 */
#include "match3/rules/turn/CellSelectionTools.h"

namespace Zelk::CellSelectionTools {

// Everything else that a tile may carry is in the way.
static constexpr TileState NotInTheWay =
    TileState::Sticker | TileState::StopsLineBreaker | TileState::Invincible | TileState::TriggerByDTap |
    TileState::InTransition | TileState::IgnoreColorBombTargeting | TileState::GameEventLabel |
    TileState::StealingHatLabel | TileState::SupermatchProduct | TileState::AutomatchProduct | TileState::AnimalMod |
    TileState::SkunkMod | TileState::HiveMod | TileState::FireWorksMod | TileState::SlotMachineMod;

bool IsCellWithBlockerTile(const Grid& grid, const Cell& cell) {
    if (cell.HasMultiSizeCellReferenceWithCellOverlay()) return false;
    const Cell& main = grid.GetMainCellReference(cell, false);
    // A layer on the main cell decides before its tile is looked at, so a plain tile on a petal
    // still counts.
    if ((main.BackgroundCount > 0 && (main.IsBackState() || main.IsPetal())) ||
        (main.IvyCount > 0 && main.Is(CellState::Ivy)))
        return true;
    // An invincible tile counts only through a chain, ice or monkey; its speciality is not asked.
    if (main.Tile.IsAnyOf(TileState::Invincible))
        return main.Tile.IsAnyOf(TileState::ChainMod | TileState::IceCubeMod | TileState::MonkeyMod);
    switch (main.Tile.Speciality) {
    case TileSpeciality::Pinata:
    case TileSpeciality::Sticker:
    case TileSpeciality::Litter:
    case TileSpeciality::Frame:
        return true;
    default:
        // The mask is inverted, so a new TileState is in the way until it is listed in
        // NotInTheWay.
        return main.Tile.IsAnyOf(~NotInTheWay);
    }
}

Cell* GetClassicTargetCell(Grid& grid, RandomSystem& random, TileState additionalState) {
    const auto any = [&](auto condition) { return grid.GetRandomCellWithCustomCondition(random, condition); };
    const auto anyWith = [&](TileState state) {
        return any([=](const Cell& cell) { return cell.Tile.IsAnyOf(state); });
    };
    if (Cell* cell =
            any([&](const Cell& one) { return IsCellWithBlockerTile(grid, one) || one.Tile.IsAnyOf(additionalState); }))
        return cell;
    if (Cell* cell = anyWith(TileState::GameEventLabel)) return cell;
    if (Cell* cell = anyWith(TileState::StealingHatLabel)) return cell;
    return any([](const Cell& cell) {
        return cell.Tile.Asset == TileAsset::Simple && cell.HasTile() && cell.Tile.State == TileState::None;
    });
}

}  // namespace Zelk::CellSelectionTools
