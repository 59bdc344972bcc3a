#include "match3/rules/GoalState.h"

#include "base/Log.h"

#include <algorithm>

// Which parts of a board belong to which goal.
namespace Zelk {

using enum GoalType;

void GoalState::SetupRemoteData(const Grid& grid, std::span<const TileKinds> usedKinds,
                                const LevelRemoteGoalData& remoteGoalData) {
    for (const auto& [goal, target] : remoteGoalData.TileKindGoals) {
        if (IsTileKind(goal) && std::find(usedKinds.begin(), usedKinds.end(), ToTileKind(goal)) == usedKinds.end())
            base::LogError("Goal for level {} of type '{}' found in goals, but not found in used kinds.",
                           remoteGoalData.Uid, base::ToText(goal));
        else
            _counts.Set(goal, target < 1 ? CountGoalItems(grid, goal) : target);
    }
    RemoveNonPositiveValues();
}

void GoalState::InitializeTargetGoalCountsIfNotManuallySpecified(const Grid& grid, std::string_view levelUid,
                                                                 GoalType automaticGoals) {
    for (const GoalType goal : GoalTypeExtensions::GridBasedTypes())
        if (IsAnyOf(goal, automaticGoals)) AddNewGoal(goal, 0);
    const GoalCounts before = _counts;
    for (const auto& [goal, target] : before) {
        if (target > 0) continue;
        const int count = CountGoalItems(grid, goal);
        if (count < 1 && goal != DropItems)
            base::LogError("Failed to initialize starting goals count on level '{}' for automatic goal: {}", levelUid,
                           base::ToText(goal));
        _counts.Set(goal, count);
    }
}

bool GoalState::IsShortOfSpawners(const Grid& grid, const AssistPair& goal) const {
    if (!IsSpawnable(goal.Key) || IsTileKind(goal.Key)) return false;
    int present = 0;
    for (const Cell& cell : grid.Cells()) present += IsCellContainsGridBasedGoalRelatedItem(&cell, goal.Key);
    return present < goal.Value;
}

void GoalState::ResetTarget(const Grid& grid, std::string_view levelUid, GoalType goal) {
    const int target = CountGoalItems(grid, goal);
    base::LogError(
        "Level '{}' doesn't contain required spawners for goal {}.\nReset goal target count from '{}' to '{}' "
        "to make it not require spawner",
        levelUid, base::ToText(goal), GetGoalValue(goal), target);
    _counts.Set(goal, target);
}

// The state flags by which a tile counts for a goal.
static TileState ModStateOf(GoalType goal) {
    switch (goal) {
    case IceCubes:
        return TileState::IceCubeMod;
    case Animal:
        return TileState::AnimalMod;
    case Sand:
        return TileState::SandMod;
    case ColorCrate:
        return TileState::ColorCrateMod;
    case Watermelon:
        return TileState::WatermelonMod;
    case Vase:
        return TileState::VaseMod;
    case MoneyBag:
        return TileState::MoneyBagMod;
    case Penguin:
        return TileState::PenguinMod;
    case Egg:
        return TileState::EggMod;
    case Bird:
        return TileState::BirdMod;
    case Banana:
        return TileState::BananaMod;
    case Sheep:
        return TileState::SheepMod;
    case Skunk:
        return TileState::SkunkMod;
    case GameEventScore:
        return TileState::GameEventLabel;
    case Chicken:
        return TileState::HenMod | TileState::ChickenMod;
    case Bee:
        return TileState::HiveMod | TileState::BeeMod;
    case Mole:
        return TileState::MoleMod;
    case Squid:
        return TileState::SquidMod;
    case Toad:
        return TileState::ToadMod;
    case StealingHatScore:
        return TileState::StealingHatLabel;
    case BowlingPin:
        return TileState::BowlingMod;
    case Bush:
        return TileState::BushMod;
    case SodaBottle:
        return TileState::SodaMod;
    case MagicHat:
        return TileState::MagicHatMod;
    case Safe:
        return TileState::SafeMod;
    case FlowerPot:
        return TileState::FlowerPotMod;
    case Chains:
        return TileState::ChainMod;
    case IceBar:
        return TileState::IceBarMod;
    case DynamiteStick:
        return TileState::DynamiteBoxMod;
    case GiantPinata:
        return TileState::GiantPinataMod;
    case MetalBar:
        return TileState::MetalBarMod;
    case ShelfMug:
        return TileState::ShelfMod;
    case JellyFish:
        return TileState::JellyFishMod;
    case GoalType::Gondola:
        return TileState::GondolaMod;
    case TukTuk:
        return TileState::TukTukMod;
    case FireWorks:
        return TileState::FireWorksMod;
    case SlotMachine:
        return TileState::SlotMachineMod;
    default:
        return TileState::None;
    }
}

bool GoalState::IsModStateRelatedToGoal(TileState state, GoalType goal) { return HasAny(state, ModStateOf(goal)); }

// The speciality that a goal asks for; the others go by colour or by state.
static TileSpeciality SpecialityOf(GoalType goal) {
    switch (goal) {
    case DropItems:
        return TileSpeciality::DropItem;
    case Stickers:
        return TileSpeciality::Sticker;
    case Litters:
        return TileSpeciality::Litter;
    case Pinata:
        return TileSpeciality::Pinata;
    case ColorCrate:
        return TileSpeciality::ColorCrate;
    case Watermelon:
        return TileSpeciality::Watermelon;
    case Toad:
        return TileSpeciality::Toad;
    case Bush:
        return TileSpeciality::Bush;
    case MagicHat:
        return TileSpeciality::MagicHat;
    case Safe:
        return TileSpeciality::Safe;
    case FlowerPot:
        return TileSpeciality::FlowerPot;
    case IceBar:
        return TileSpeciality::IceBar;
    case GiantPinata:
        return TileSpeciality::GiantPinata;
    case MetalBar:
        return TileSpeciality::MetalBar;
    case GoalType::Gondola:
        return TileSpeciality::Gondola;
    case TukTuk:
        return TileSpeciality::TukTuk;
    default:
        return TileSpeciality::None;
    }
}

bool GoalState::IsTileGridBasedGoalRelatedItem(TileSpeciality speciality, TileState state, TileKinds kind,
                                               GoalType goal) {
    if (goal == Egg || goal == Bird) return speciality == TileSpeciality::Egg || speciality == TileSpeciality::Bird;
    if (const TileSpeciality wanted = SpecialityOf(goal); wanted != TileSpeciality::None) return speciality == wanted;
    if (IsTileKind(goal)) return ToGoalType(kind) == goal && speciality != TileSpeciality::ColorCrate;
    return IsModStateRelatedToGoal(state, goal);
}

bool GoalState::IsTileGridBasedGoalRelatedItem(const Tile& tile, GoalType goal) {
    return tile.Exists() && IsTileGridBasedGoalRelatedItem(tile.Speciality, tile.State, tile.Kind, goal);
}

bool GoalState::IsCellContainsGridBasedGoalRelatedItem(const Cell* cell, GoalType goal) {
    if (!cell) return false;
    switch (goal) {
    case Backgrounds:
        return cell->BackgroundCount > 0 && cell->IsBackState();
    case Ivy:
        return cell->IvyCount > 0 && cell->Is(CellState::Ivy);
    case Petal:
        return cell->BackgroundCount > 0 && cell->IsPetal();
    case Tnt:
        return cell->TntCount > 0 && cell->Is(CellState::Tnt);
    case DestructibleWall:
        return cell->HasDestructibleWall() && cell->Is(CellState::DestructibleWall);
    default:
        return IsTileGridBasedGoalRelatedItem(cell->Tile, goal);
    }
}

bool GoalState::HasCellRelatedToGoal(const Grid& grid, GoalType goal) {
    for (const Cell& cell : grid.Cells())
        if (IsCellContainsGridBasedGoalRelatedItem(&cell, goal)) return true;
    return false;
}

// How many items of the goal this cell gives before it is empty.
static int ItemsIn(const Cell& cell, GoalType goal) {
    const Tile& tile = cell.Tile;
    const auto isOf = [&](TileState mod) { return tile.IsAnyOf(mod); };
    const int layers = tile.GetParam(TileParamEnum::AdjacentHp);
    switch (goal) {
    case Chicken:
        return isOf(TileState::ChickenMod) ? 1 : isOf(TileState::HenMod) ? 3 : 0;
    case Bee:
        return isOf(TileState::BeeMod);
    case Squid:
        if (!tile.HasParam(TileParamEnum::SquidsState)) return 0;
        return layers > 0 ? 1 : tile.GetParam(TileParamEnum::SizeX) * tile.GetParam(TileParamEnum::SizeY);
    case Banana:
        if (isOf(TileState::BananaMod)) return 1;
        return isOf(TileState::MonkeyMod) ? tile.GetParam(TileParamEnum::RestoresCount) : 0;
    case Toad:
    case MagicHat:
        return 0;
    case Sheep:
    case BowlingPin:
    case SodaBottle:
    case DynamiteStick:
        return isOf(ModStateOf(goal)) ? layers : 0;
    // A hit takes two layers of these and gives one item; only the jellyfish gives one for its last single layer.
    case ShelfMug:
        return isOf(TileState::ShelfMod) ? layers / 2 : 0;
    case JellyFish:
        return isOf(TileState::JellyFishMod) ? (layers + 1) / 2 : 0;
    case GoldenScarab:
        return isOf(TileState::GoldenScarabMod) ? tile.GetParam(TileParamEnum::GoldenScarabCount) : 0;
    case Bush:
    case Safe:
    case FlowerPot:
    case IceBar:
    case GiantPinata:
    case MetalBar:
    case GoalType::Gondola:
    case FireWorks:
    case SlotMachine:
        return isOf(ModStateOf(goal));
    default:
        return GoalState::IsCellContainsGridBasedGoalRelatedItem(&cell, goal);
    }
}

int GoalState::CountGoalItems(const Grid& grid, GoalType goal, int targetValue) {
    const TileState producer = goal == Bee        ? TileState::HiveMod
                               : goal == MagicHat ? TileState::MagicHatMod
                               : goal == Toad     ? TileState::ToadMod
                                                  : TileState::None;
    int count = 0;
    bool hasProducer = false;
    for (const Cell& cell : grid.Cells()) {
        count += ItemsIn(cell, goal);
        hasProducer |= cell.Tile.IsAnyOf(producer);
    }
    return hasProducer ? std::max(count, targetValue) : count;
}

void GoalState::GetAffectedGoalCoordsForCell(Grid& grid, const Cell* cell, GoalType goal, CellSet& affectedCoords) {
    if (!cell || goal == AssistRedefinedTypes || goal == AdjacentGoalTypes) return;
    if (IsAnyOf(goal, AdjacentGoalTypes)) {
        const Grid::CellPointers covered = grid.ReferencedCells(*cell);
        for (const CardinalDirections direction : CardinalDirectionsHelper::AllStraight)
            for (const Cell* part : covered) {
                const Coords beside = CardinalDirectionsHelper::GoSingleCardinalDirection(part->Coords(), direction);
                if (!grid.IsOutsideGridBounds(beside.X, beside.Y)) affectedCoords.Add(beside);
            }
        for (const Cell* part : covered) affectedCoords.Remove(part->Coords());
    } else if (IsAnyOf(goal, OnCellGoalType)) {
        affectedCoords.Add(cell->Coords());
    }
}

}  // namespace Zelk
