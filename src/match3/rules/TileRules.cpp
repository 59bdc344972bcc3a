#include "match3/rules/TileRules.h"

#include "base/Log.h"
#include "match3/rules/kinds/TileKindRules.h"

#include <array>

namespace Zelk {

namespace {

constexpr DamageSource AllBase = DamageSource::AllBase;
constexpr DamageSource Blocker = AllBase | DamageSource::AdjacentGeneral;
constexpr DamageSource Booster = AllBase | DamageSource::TapOrSwap;
constexpr DamageSource SpecialOnly = DamageSource::PowerUp | DamageSource::Skunk | DamageSource::FireWorks |
                                     DamageSource::Whirlpool | DamageSource::UsableBoost | DamageSource::SuperBoost;
constexpr DamageSource ColourBound = SpecialOnly | DamageSource::AdjacentGeneral | DamageSource::SameTileKind;
constexpr DamageSource Blinking =
    DamageSource::LineBreakerArrow | DamageSource::AnyBomb | DamageSource::Skunk | DamageSource::FireWorks;
constexpr DamageSource ColorBomb = DamageSource::TapOrSwap | DamageSource::Propeller;

constexpr BoosterItem All = BoosterItem::All;
constexpr BoosterItem NoBomb = All & ~BoosterItem::CreateBomb;
constexpr BoosterItem ForBlockers = BoosterItem::Shovel | BoosterItem::Balloon | BoosterItem::Wind | BoosterItem::Rain |
                                    BoosterItem::Vertical | BoosterItem::Horizontal;

void SetSpawn(Tile& tile, TileAsset asset, int count) {
    tile.SetParam(TileParamEnum::TileToSpawnFromReaction, static_cast<int>(asset));
    tile.SetParam(TileParamEnum::TileCreateCountForReaction, count);
}

// A level that forgot a layer count is reported and gets the usual one.
void RequireLayers(Tile& tile, TileParamEnum param, int layers, std::string_view message) {
    if (tile.GetParam(param) >= 1) return;
    base::LogError("{}", message);
    tile.SetParam(param, layers);
}

void EggParams(Tile& tile) {
    RequireLayers(tile, TileParamEnum::EggLayerCount, 1, "Spawned egg tile doesn't have egg layer parameter!");
    SetSpawn(tile, TileAsset::Bird, 1);
}
void FlowerPotParams(Tile& tile) {
    RequireLayers(tile, TileParamEnum::FlowerPotLayerCount, 2,
                  "Spawned flower pot tile doesn't have flower pot layer parameter!");
}
void WatermelonParams(Tile& tile) {
    if (tile.GetParam(TileParamEnum::AdjacentHp) < 1) tile.SetParam(TileParamEnum::AdjacentHp, 1);
}
void HenParams(Tile& tile) { SetSpawn(tile, TileAsset::Chicken, 3); }
void HiveParams(Tile& tile) { SetSpawn(tile, TileAsset::Bee, 1); }
void MonkeyParams(Tile& tile) { SetSpawn(tile, TileAsset::Banana, 1); }
void GiantPinataParams(Tile& tile) { SetSpawn(tile, TileAsset::Pinata, 4); }
void FireWorksParams(Tile& tile) { SetSpawn(tile, TileAsset::FireWorks, 1); }

using S = TileSpeciality;
using T = TileState;
using G = GoalType;
using P = TileParamEnum;
constexpr P Hp = P::AdjacentHp;

constexpr TileRules Rows[] = {
    {S::None},
    {S::BlinkingTile, T::Blinking, Blinking},
    {S::RowBreaker, T::LineBreaker, Booster, NoBomb, {}, true},
    {S::ColumnBreaker, T::LineBreaker, Booster, NoBomb, {}, true},
    {S::Bomb, T::Bomb, Booster, NoBomb, {}, true},
    {S::ColorBomb, T::ColorBomb, ColorBomb, BoosterItem::Wind, {}, true},
    {S::Propeller, T::Propeller, Booster, NoBomb, {}, true},
    {S::Tornado, T::Tornado, DamageSource::None, BoosterItem::None},
    {S::DropItem, T::DropItem, DamageSource::None, BoosterItem::None},
    {S::Sand, T::Sand},
    {S::Litter, T::Litter, Blocker, ForBlockers, {G::Litters, Hp}},
    {S::Pinata, T::Pinata, SpecialOnly, ForBlockers, {G::Pinata, P::None, 1}},
    {S::Sticker, T::Sticker, Blocker, ForBlockers, {G::Stickers, Hp}},
    {S::Frame, T::Frame, Blocker, ForBlockers, {G::Animal, Hp}},
    {S::ColorCrate, T::ColorCrate, ColourBound, ForBlockers, {G::ColorCrate, Hp}},
    {S::Watermelon, T::Watermelon, Blocker, ForBlockers, {G::Watermelon, Hp}, false, false, WatermelonParams},
    {S::MoneyBag, T::MoneyBag, AllBase, All, {G::MoneyBag, P::None, 1}},
    {S::Penguin, T::Penguin},
    {S::Egg, T::Egg, AllBase, All, {G::Bird, P::EggLayerCount, 1}, false, false, EggParams},
    {S::Bird, T::Bird, AllBase, All, {G::Bird, P::None, 1}},
    {S::Sheep, T::Sheep, AllBase, All, {G::Sheep, Hp}},
    {S::Banana, T::Banana, AllBase, All, {G::Banana, P::None, 1}},
    {S::Monkey, T::Monkey, AllBase, All, {G::Banana, P::RestoresCount}, false, false, MonkeyParams},
    {S::Skunk, T::Skunk},
    {S::Hen, T::Hen, AllBase, All, {G::Chicken, Hp, 3}, false, false, HenParams},
    {S::Chicken, T::Chicken, AllBase, All, {G::Chicken, P::None, 1}},
    {S::Hive, T::Hive, AllBase, All, {}, false, false, HiveParams},
    {S::Bee, T::Bee},
    {S::Mole, T::Mole, Blocker},
    {S::Squid, T::Squid, ColourBound},
    {S::Toad, T::Toad, Blocker},
    {S::Bowling, T::Bowling, Blocker, All, {G::BowlingPin, Hp}},
    {S::Bush, T::Bush, Blocker, All, {G::Bush, Hp, 0, G::Backgrounds, 16}},
    {S::Soda, T::Soda, Blocker, All, {G::SodaBottle, Hp}},
    {S::MagicHat, T::MagicHat, Blocker},
    {S::Safe, T::Safe, SpecialOnly, All, {G::Safe, Hp}},
    {S::FlowerPot,
     T::FlowerPot,
     AllBase,
     All,
     {G::FlowerPot, P::FlowerPotLayerCount, 0, G::Backgrounds, 9},
     false,
     false,
     FlowerPotParams},
    {S::IceBar, T::IceBar, Blocker, All, {G::IceBar, Hp}},
    {S::DynamiteBox, T::DynamiteBox, Blocker, All, {G::DynamiteStick, Hp}},
    {S::GiantPinata,
     T::GiantPinata,
     SpecialOnly,
     All,
     {G::GiantPinata, Hp, 0, G::Pinata, 4},
     false,
     false,
     GiantPinataParams},
    {S::MetalBar, T::MetalBar, SpecialOnly, All, {G::MetalBar, Hp}},
    {S::Shelf, T::Shelf, Blocker, All, {G::ShelfMug, Hp}},
    {S::JellyFish, T::JellyFish, Blocker, All, {G::JellyFish, Hp}},
    {S::GoldenScarab, T::GoldenScarab, Blocker, All, {G::GoldenScarab, Hp}},
    {S::Gondola, T::Gondola, Blocker},
    {S::TukTuk, T::TukTuk},
    {S::FireWorks, T::FireWorks, Blocker, All, {G::FireWorks, Hp}, false, true, FireWorksParams},
    {S::SlotMachine, T::SlotMachine, Blocker, All, {G::SlotMachine, Hp}, false, true},
};

// How they take hits, then which boosters and damage they refuse.
constexpr struct {
    S Speciality;
    AdjacentDamageRule* TryApplyAdjacentDamage = nullptr;
    ApplicabilityRule* CheckApplicability = nullptr;
    DamageRule* CanBeDamagedBy = nullptr;
} HitRows[] = {
    {S::Frame, TryApplyFrameDamage},
    {S::ColorCrate, nullptr, nullptr, CanColorCrateBeDamagedBy},
    {S::Skunk, TryApplySkunkDamage},
    {S::Hive, nullptr, CanBoosterHitHive},
    {S::Squid, TryApplySquidDamage, nullptr, CanSquidBeDamagedBy},
    {S::Bowling, TryApplyBowlingDamage},
    {S::Bush, TryApplyLayeredDamage},
    {S::Soda, TryApplySodaDamage, nullptr, CanSodaBeDamagedBy},
    {S::MagicHat, nullptr, CanBoosterHitMagicHat},
    {S::Safe, TryApplyLayeredDamage},
    {S::IceBar, TryApplyIceBarDamage},
    {S::DynamiteBox, TryApplyDynamiteBoxDamage, nullptr, CanDynamiteBoxBeDamagedBy},
    {S::GiantPinata, TryApplyLayeredDamage},
    {S::MetalBar, TryApplyMetalBarDamage},
    {S::Shelf, TryApplyShelfDamage},
    {S::JellyFish, TryApplyJellyFishDamage, nullptr, CanJellyFishBeDamagedBy},
    {S::GoldenScarab, TryApplyGoldenScarabDamage},
    {S::Gondola, TryApplyGondolaDamage, CanBoosterHitGondola},
    {S::TukTuk, TryApplyTukTukDamage, CanBoosterHitTukTuk},
    {S::FireWorks, TryApplyFireWorksDamage},
    {S::SlotMachine, TryApplySlotMachineDamage, nullptr, CanSlotMachineBeDamagedBy},
};

constexpr size_t RowCount = static_cast<size_t>(S::SlotMachine) + 1;

constexpr std::array<TileRules, RowCount> Table = [] {
    std::array<TileRules, RowCount> table{};
    for (const TileRules& row : Rows) table[static_cast<size_t>(row.Speciality)] = row;
    for (const auto& row : HitRows) {
        TileRules& rules = table[static_cast<size_t>(row.Speciality)];
        rules.TryApplyAdjacentDamage = row.TryApplyAdjacentDamage;
        rules.CheckApplicability = row.CheckApplicability;
        rules.CanBeDamagedBy = row.CanBeDamagedBy;
    }
    return table;
}();

}  // namespace

const TileRules& RulesOf(TileSpeciality speciality) {
    const auto index = static_cast<size_t>(speciality);
    return Table[index < RowCount ? index : 0];
}

void AddAssistState(const Tile& tile, AssistPairs& pairs) {
    const auto& assist = RulesOf(tile.Speciality).Assist;
    if (assist.Goal != G::None) {
        if (tile.Speciality == S::Bowling && tile.GetParam(P::BowlingOpened) == 0) pairs.Add({G::BowlingPin, 1});
        pairs.Add({assist.Goal, tile.GetParam(assist.Param) + assist.Plus});
        if (assist.SecondGoal != G::None) pairs.Add({assist.SecondGoal, assist.SecondValue});
        return;
    }
    if (tile.IsAnyOf(T::SquidMod)) {
        const int layers = tile.GetParam(Hp);
        pairs.Add({G::Squid, layers > 1 ? layers : tile.GetParam(P::SquidsCount)});
    }
    if (tile.IsAnyOf(T::VaseMod)) pairs.Add({G::Vase, tile.GetParam(P::VaseLayerCount)});
    if (tile.IsAnyOf(T::IceCubeMod)) pairs.Add({G::IceCubes, tile.GetParam(P::IceLayerCount)});
    if (tile.IsAnyOf(T::ChainMod)) pairs.Add({G::Chains, tile.GetParam(P::ChainLayerCount)});
}

}  // namespace Zelk
