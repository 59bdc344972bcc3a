/*
 * Tells which goals the tiles of a spawner serve and whether a tile on the board fits a spawn
 * setting. Two constant tables link assets and layers to goals. The lookups that return one goal
 * take the first fitting row, while the yes-or-no questions accept any row, so the order of rows
 * matters only to the former.
 */
#include "match3/rules/turn/SpawnerSettings.h"

#include "match3/rules/TileMapper.h"

#include <algorithm>

namespace Zelk {

namespace {

// Only for these assets does the kind of a setting count, both when comparing tiles and for colour
// goals.
bool HasColor(TileAsset asset) {
    return asset == TileAsset::Simple || asset == TileAsset::RowBreaker || asset == TileAsset::ColumnBreaker ||
           asset == TileAsset::Bomb || asset == TileAsset::ColorCrate;
}

struct AssetGoal {
    TileAsset Asset;
    GoalType Goal;
    bool IsOwnGoal = true;  // what spawns it counts for this goal before any other
};
// The rows marked false are skipped when a setting is asked for its own goal, but
// IsSpawnedTileRelatedToGoal still finds them.
constexpr AssetGoal AssetGoals[] = {
    {TileAsset::DropItem, GoalType::DropItems},      {TileAsset::Litter, GoalType::Litters},
    {TileAsset::Pinata, GoalType::Pinata},           {TileAsset::Watermelon, GoalType::Watermelon},
    {TileAsset::MoneyBag, GoalType::MoneyBag},       {TileAsset::Penguin, GoalType::Penguin},
    {TileAsset::Sticker, GoalType::Stickers, false}, {TileAsset::ColorCrate, GoalType::ColorCrate, false},
};

struct LayerGoal {
    TileState Layer;
    GoalType Goal;
};
// The first row whose layer is set wins: mods with both sand and chains give the goal Sand.
constexpr LayerGoal LayerGoals[] = {
    {TileState::IceCubeMod, GoalType::IceCubes},
    {TileState::AnimalMod, GoalType::Animal},
    {TileState::SandMod, GoalType::Sand},
    {TileState::VaseMod, GoalType::Vase},
    {TileState::EggMod, GoalType::Egg},
    {TileState::BirdMod, GoalType::Bird},
    {TileState::BananaMod, GoalType::Banana},
    {TileState::ChickenMod, GoalType::Chicken},
    {TileState::BeeMod, GoalType::Bee},
    {TileState::MoleMod, GoalType::Mole},
    {TileState::FlowerPotMod, GoalType::FlowerPot},
    {TileState::ChainMod, GoalType::Chains},
};

}  // namespace

// One shared flag is enough when the setting has mods, and without mods the state of the tile is
// not looked at. An Undefined kind fits every colour.
bool TileSpawnSettings::IsTileCorrespondingSpawnSetting(const Tile& tile) const {
    if (!tile.Exists() || tile.Asset != Asset) return false;
    if (Mods != TileState::None && !tile.IsAnyOf(Mods)) return false;
    return Kind == TileKinds::Undefined || !HasColor(Asset) || tile.Kind == Kind;
}

GoalType TileSpawnSettings::GetCorrespondingTileAssetGoalType() const {
    if (Asset == TileAsset::Simple) return IsColored(Kind) ? ToGoalType(Kind) : GoalType::None;
    for (const auto& row : AssetGoals)
        if (row.Asset == Asset && row.IsOwnGoal) return row.Goal;
    return GoalType::None;
}

GoalType TileSpawnSettings::GetCorrespondingModGoalType() const {
    // Vase goes before the table: with ice cube and vase together the goal is Vase, although the
    // ice row comes first there.
    if (HasAny(Mods, TileState::VaseMod)) return GoalType::Vase;
    for (const auto& row : LayerGoals)
        if (HasAny(Mods, row.Layer)) return row.Goal;
    return GoalType::None;
}

bool TileSpawnSettings::IsSpawnedTileRelatedToGoal(GoalType goal) const {
    // A colour goal is decided by the kind alone and never reaches the tables. A colour crate can
    // thus serve the goal of its colour and, through its row, the one for crates.
    if (IsTileKind(goal)) return HasColor(Asset) && IsColored(Kind) && ToGoalType(Kind) == goal;
    const auto isAsset = [&](const AssetGoal& row) { return row.Goal == goal && row.Asset == Asset; };
    const auto isLayer = [&](const LayerGoal& row) { return row.Goal == goal && HasAny(Mods, row.Layer); };
    return std::any_of(std::begin(AssetGoals), std::end(AssetGoals), isAsset) ||
           std::any_of(std::begin(LayerGoals), std::end(LayerGoals), isLayer);
}

// Null comes back only for an empty list. The result points into the caller's records and is valid
// only as long as they are.
const SpawnerSettings* SpawnerSettings::FindSpawnerByUid(std::span<const SpawnerSettings> settings, int uid) {
    const auto found = std::find_if(settings.begin(), settings.end(), [&](auto& one) { return one.Uid == uid; });
    if (found != settings.end()) return &*found;
    return settings.empty() ? nullptr : &settings.front();
}

// Pre-spawned tiles matter for drop items alone, so a spawner without a matching setting can still
// serve that goal.
bool SpawnerSettings::IsSpawningAnyTileRelatedToGoal(GoalType goal) const {
    const auto isRelated = [&](const TileSpawnSettings& tile) { return tile.IsSpawnedTileRelatedToGoal(goal); };
    const auto isDropItem = [](const PreSpawnedTile& tile) { return tile.Speciality == TileSpeciality::DropItem; };
    return std::any_of(TilesSettings.begin(), TilesSettings.end(), isRelated) ||
           (goal == GoalType::DropItems &&
            std::any_of(FixedTilesToPreSpawn.begin(), FixedTilesToPreSpawn.end(), isDropItem));
}

}  // namespace Zelk
