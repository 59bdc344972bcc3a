/*
 * Keeps the table of what the kinds of tile do and answers questions from it, by speciality, by
 * goal or by state flags. Rows is the source: Table sorts it by speciality for RulesOf, while
 * KindMarks and Marks turn it round so that ForEachMark can start from a state alone. These tables
 * are constants, so the lookups share nothing that changes and need no order of calls. A new row
 * reaches the derived tables by itself, but a new mark also changes the number asserted in
 * IsBlockerState.
 */
#include "match3/rules/TileRules.h"

#include "base/Log.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/kinds/TileKindRules.h"

#include <array>
#include <bit>

namespace Zelk {

namespace {

constexpr DamageSource AllBase = DamageSource::AllBase;
constexpr DamageSource Blocker = AllBase | DamageSource::AdjacentGeneral;
constexpr DamageSource Booster = AllBase | DamageSource::TapOrSwap;
constexpr DamageSource Flyers = DamageSource::Skunk | DamageSource::FireWorks | DamageSource::Whirlpool;
constexpr DamageSource Tools = DamageSource::UsableBoost | DamageSource::SuperBoost;
// Leaves out AdjacentGeneral. The rows that use it directly, such as Pinata and Safe, therefore do
// not list a neighbouring match among their sources; ColourBound adds that source back together
// with SameTileKind.
constexpr DamageSource SpecialOnly = DamageSource::PowerUp | Flyers | Tools;
constexpr DamageSource ColourBound = SpecialOnly | DamageSource::AdjacentGeneral | DamageSource::SameTileKind;
constexpr DamageSource Blinking =
    DamageSource::LineBreakerArrow | DamageSource::AnyBomb | DamageSource::Skunk | DamageSource::FireWorks;
// Unlike the other power-ups, this one does not include AllBase, so a source has to be named here
// to reach a color bomb through its row.
constexpr DamageSource ColorBomb = DamageSource::TapOrSwap | DamageSource::Propeller;
constexpr DamageSource Near = DamageSource::PowerUp | DamageSource::AdjacentGeneral;
// Each row that uses this also sets a CanBeDamagedBy of its own: the mask only admits SameTileKind
// as a source, and the colour has to be compared by a function that sees the tile.
constexpr DamageSource NearInColour = Near | DamageSource::SameTileKind;

constexpr BoosterItem NoBomb = BoosterItem::All & ~BoosterItem::CreateBomb;
constexpr BoosterItem ForBlockers = BoosterItem::Shovel | BoosterItem::Balloon | BoosterItem::Wind | BoosterItem::Rain |
                                    BoosterItem::Vertical | BoosterItem::Horizontal;

// Writes both params without looking at what the tile holds, so for these kinds the spawn is fixed
// by the code and not by the params of a level.
void SetSpawn(Tile& tile, TileAsset asset, int count) {
    tile.SetParam(TileParamEnum::TileToSpawnFromReaction, static_cast<int>(asset));
    tile.SetParam(TileParamEnum::TileCreateCountForReaction, count);
}

// A level that forgot a layer count is reported and gets the usual one.
void RequireLayers(Tile& tile, TileParamEnum param, int layers, std::string_view message) {
    // An absent param reads as 0, so a missing count and a count of 0 or less are treated alike. A
    // flower pot without layers gets 2, while one that came with 3 keeps its 3 and nothing is
    // logged.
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
// Fills in a missing count as RequireLayers does, but without an error in the log.
void WatermelonParams(Tile& tile) {
    if (tile.GetParam(TileParamEnum::AdjacentHp) < 1) tile.SetParam(TileParamEnum::AdjacentHp, 1);
}
// The 3 appears again in the Hen row, as ThreeItems and as the Plus of its Assist. Change them
// together, or the goal counts no longer agree with the chickens that are spawned.
void HenParams(Tile& tile) { SetSpawn(tile, TileAsset::Chicken, 3); }
void HiveParams(Tile& tile) { SetSpawn(tile, TileAsset::Bee, 1); }
void MonkeyParams(Tile& tile) { SetSpawn(tile, TileAsset::Banana, 1); }
// The Assist of the GiantPinata row reports the same 4 as its second value, so the two numbers
// belong together.
void GiantPinataParams(Tile& tile) { SetSpawn(tile, TileAsset::Pinata, 4); }
void FireWorksParams(Tile& tile) { SetSpawn(tile, TileAsset::FireWorks, 1); }

// How many items of its goal a tile gives.
int NoItems(const Tile&) { return 0; }
int ThreeItems(const Tile&) { return 3; }
// The rows that use this directly also have CountsEachHit: one point of AdjacentHp stands for one
// item, so a tile with 4 points left still has 4 items to give.
int ItemsByHp(const Tile& tile) { return tile.GetParam(TileParamEnum::AdjacentHp); }
// A hit takes two layers of these and gives one item; only the jellyfish gives one for its last single layer.
int ItemsInShelf(const Tile& tile) { return ItemsByHp(tile) / 2; }
// Rounds up where the shelf rounds down: with 5 layers left this is (5 + 1) / 2 = 3, against 2 for
// a shelf. With an even count both agree.
int ItemsInJellyFish(const Tile& tile) { return (ItemsByHp(tile) + 1) / 2; }
int ItemsInMonkey(const Tile& tile) { return tile.GetParam(TileParamEnum::RestoresCount); }
int ItemsInScarab(const Tile& tile) { return tile.GetParam(TileParamEnum::GoldenScarabCount); }
int ItemsInSquid(const Tile& tile) {
    // Without its SquidsState the tile reports nothing, whatever its size or AdjacentHp.
    if (!tile.HasParam(TileParamEnum::SquidsState)) return 0;
    // While AdjacentHp is above 0 the whole tile counts as one item. At 0 it counts one for each
    // cell of its size, so a tile of 2 by 3 gives 6.
    return ItemsByHp(tile) > 0 ? 1 : tile.GetParam(TileParamEnum::SizeX) * tile.GetParam(TileParamEnum::SizeY);
}

using S = TileSpeciality;
using T = TileState;
using G = GoalType;
using L = GeneralizedLayer;
using C = ConsequenceType;
using P = TileParamEnum;
using enum TileTrait;
using enum TileDeath;
// Short for the AdjacentHp param in the rows below. It is not the Hp field of Tile, which is a
// separate count.
constexpr P Hp = P::AdjacentHp;

// clang-format off
constexpr TileRules Rows[] = {
    {.Speciality = S::None},
    {.Speciality = S::BlinkingTile, .State = T::Blinking, .AllowedDamageSource = Blinking},

    // Power-ups
    {.Speciality = S::RowBreaker, .State = T::LineBreaker, .AllowedDamageSource = Booster,
     .BoostersApplicability = NoBomb, .SpawnPriority = 7, .Layers = {L::HorizontalLb}},
    {.Speciality = S::ColumnBreaker, .State = T::LineBreaker, .AllowedDamageSource = Booster,
     .BoostersApplicability = NoBomb, .SpawnPriority = 6, .Layers = {L::VerticalLb}},
    {.Speciality = S::Bomb, .State = T::Bomb, .AllowedDamageSource = Booster,
     .BoostersApplicability = NoBomb, .SpawnPriority = 8, .Layers = {L::Bomb}},
    {.Speciality = S::ColorBomb, .State = T::ColorBomb, .AllowedDamageSource = ColorBomb,
     .BoostersApplicability = BoosterItem::Wind, .SpawnPriority = 10, .Layers = {L::ColorBomb}},
    {.Speciality = S::Propeller, .State = T::Propeller, .AllowedDamageSource = Booster,
     .BoostersApplicability = NoBomb, .SpawnPriority = 9, .Layers = {L::Propeller}},

    // What nothing hits
    {.Speciality = S::Tornado, .State = T::Tornado, .AllowedDamageSource = DamageSource::None,
     .BoostersApplicability = BoosterItem::None},
    {.Speciality = S::DropItem, .State = T::DropItem, .AllowedDamageSource = DamageSource::None,
     .BoostersApplicability = BoosterItem::None, .Goal = G::DropItems, .Layers = {L::DropItem},
     .Consequences = {C::DropItemWentDown, C::DropItemMovedOverDespawner}},

    // Crates and the like
    {.Speciality = S::Sand, .State = T::Sand, .Traits = KeepsGrassAway | StandsFirm},
    {.Speciality = S::Litter, .State = T::Litter, .AllowedDamageSource = Blocker,
     .BoostersApplicability = ForBlockers, .Goal = G::Litters, .Assist = {G::Litters, Hp},
     .Layers = {L::Balloon}, .Consequences = {C::LitterDestroy}},
    {.Speciality = S::Pinata, .State = T::Pinata, .AllowedDamageSource = SpecialOnly,
     .BoostersApplicability = ForBlockers, .Goal = G::Pinata, .Assist = {G::Pinata, P::None, 1},
     .Layers = {L::Pinata}, .Consequences = {C::PinataEndangered}},
    {.Speciality = S::Sticker, .State = T::Sticker, .AllowedDamageSource = Blocker,
     .BoostersApplicability = ForBlockers, .Goal = G::Stickers, .Assist = {G::Stickers, Hp},
     .Layers = {L::CrateOne, L::CrateTwo, L::CrateThree}, .Consequences = {C::StickerLayerDestroy}},
    {.Speciality = S::Frame, .State = T::Frame, .AllowedDamageSource = Blocker,
     .BoostersApplicability = ForBlockers, .Assist = {G::Animal, Hp}, .Death = Nothing,
     .Layers = {L::FrameOne, L::FrameTwo, L::FrameThree}, .Consequences = {C::FrameDestroy},
     .TryTakeHit = TryApplyFrameDamage},
    {.Speciality = S::ColorCrate, .State = T::ColorCrate, .AllowedDamageSource = ColourBound,
     .DamageWithoutSand = NearInColour, .BoostersApplicability = ForBlockers, .Goal = G::ColorCrate,
     .Assist = {G::ColorCrate, Hp}, .Layers = {L::ColorCrateOne, L::ColorCrateTwo, L::ColorCrateThree},
     .Consequences = {C::ColorCrateLayerDestroy, C::ColorCrateEndangered},
     .CanBeDamagedBy = CanColorCrateBeDamagedBy},
    {.Speciality = S::Watermelon, .State = T::Watermelon, .AllowedDamageSource = Blocker,
     .BoostersApplicability = ForBlockers, .Goal = G::Watermelon, .Assist = {G::Watermelon, Hp},
     .Layers = {L::WatermelonOne, L::WatermelonTwo, L::WatermelonThree}, .Consequences = {C::WatermelonLayerDestroy},
     .AddMandatoryParams = WatermelonParams},
    {.Speciality = S::MoneyBag, .State = T::MoneyBag, .DamageWithoutSand = Near, .Goal = G::MoneyBag,
     .Assist = {G::MoneyBag, P::None, 1}},

    // Animals, and what they come from
    {.Speciality = S::Penguin, .State = T::Penguin, .DamageWithoutSand = Near, .Goal = G::Penguin},
    {.Speciality = S::Egg, .State = T::Egg, .DamageWithoutSand = Near, .Goal = G::Egg,
     .Assist = {G::Bird, P::EggLayerCount, 1}, .Death = SpawnsAnywhere, .Traits = BareMark,
     .Consequences = {C::EggLayerDestroy}, .AddMandatoryParams = EggParams},
    {.Speciality = S::Bird, .State = T::Bird, .DamageWithoutSand = Near, .Goal = G::Bird,
     .Assist = {G::Bird, P::None, 1}, .Traits = BareMark, .Layers = {L::Bird}},
    {.Speciality = S::Sheep, .State = T::Sheep, .DamageWithoutSand = Near, .Goal = G::Sheep, .ItemsIn = ItemsByHp,
     .Assist = {G::Sheep, Hp}, .Death = Nothing, .Traits = CountsEachHit | StandsFirm,
     .Layers = {L::SheepOne, L::SheepTwo, L::SheepThree}},
    {.Speciality = S::Banana, .State = T::Banana, .DamageWithoutSand = Near, .Goal = G::Banana,
     .Assist = {G::Banana, P::None, 1}, .Layers = {L::Banana}},
    {.Speciality = S::Monkey, .State = T::Monkey, .DamageWithoutSand = Near, .Holds = G::Banana,
     .ItemsIn = ItemsInMonkey, .Assist = {G::Banana, P::RestoresCount}, .Death = SpawnsAnywhere,
     .Traits = DiesRepeatedly | StandsFirm, .Layers = {L::Monkey}, .AddMandatoryParams = MonkeyParams},
    {.Speciality = S::Skunk, .State = T::Skunk, .DamageWithoutSand = Near, .Goal = G::Skunk, .Death = Nothing,
     .Traits = DiesRepeatedly | CountsEachHit | KeepsGrassAway | StandsFirm, .Layers = {L::Skunk},
     .TryTakeHit = TryApplySkunkDamage},
    {.Speciality = S::Hen, .State = T::Hen, .DamageWithoutSand = Near, .Goal = G::Chicken, .ItemsIn = ThreeItems,
     .Assist = {G::Chicken, Hp, 3}, .Death = SpawnsAnywhere, .Traits = BareMark, .Layers = {L::HenOne, L::HenTwo},
     .Consequences = {C::HenDestroy}, .AddMandatoryParams = HenParams},
    {.Speciality = S::Chicken, .State = T::Chicken, .DamageWithoutSand = Near, .Goal = G::Chicken,
     .Assist = {G::Chicken, P::None, 1}, .Traits = BareMark, .Layers = {L::Chicken},
     .Consequences = {C::ChickenGoal}},
    {.Speciality = S::Hive, .State = T::Hive, .DamageWithoutSand = Near, .Goal = G::Bee, .ItemsIn = NoItems,
     .Death = SpawnsAnywhere, .Traits = DiesRepeatedly | KeepsGrassAway | BareMark, .Consequences = {C::HiveDestroy},
     .AddMandatoryParams = HiveParams, .CheckApplicability = CanBoosterHitHive},
    {.Speciality = S::Bee, .State = T::Bee, .DamageWithoutSand = Near, .Goal = G::Bee, .Traits = BareMark,
     .Layers = {L::Bee}, .Consequences = {C::BeeGoal}},
    {.Speciality = S::Mole, .State = T::Mole, .AllowedDamageSource = Blocker, .Goal = G::Mole, .Traits = StandsFirm,
     .Layers = {L::MoleShown, L::MoleHidden}, .Consequences = {C::MoleGoal}},
    {.Speciality = S::Squid, .State = T::Squid, .AllowedDamageSource = ColourBound, .DamageWithoutSand = NearInColour,
     .Goal = G::Squid, .ItemsIn = ItemsInSquid, .Traits = DiesRepeatedly | TakesManyHitsATurn | StandsFirm,
     .Layers = {L::Squid}, .Consequences = {C::SquidGoal}, .TryTakeHit = TryApplySquidDamage,
     .CanBeDamagedBy = CanSquidBeDamagedBy},
    {.Speciality = S::Toad, .State = T::Toad, .AllowedDamageSource = Blocker, .DamageWithoutSand = Near,
     .Goal = G::Toad, .ItemsIn = NoItems, .Traits = DiesRepeatedly | StandsFirm, .Layers = {L::Toad},
     .Consequences = {C::ToadGoal}},

    // Large things
    {.Speciality = S::Bowling, .State = T::Bowling, .AllowedDamageSource = Blocker, .DamageWithoutSand = Near,
     .Goal = G::BowlingPin, .ItemsIn = ItemsByHp, .Assist = {G::BowlingPin, Hp}, .Death = Nothing,
     .Traits = TakesManyHitsATurn | CountsEachHit | StandsFirm, .Consequences = {C::BowlingPin},
     .TryTakeHit = TryApplyBowlingDamage},
    {.Speciality = S::Bush, .State = T::Bush, .AllowedDamageSource = Blocker, .DamageWithoutSand = Near,
     .Goal = G::Bush, .Assist = {G::Bush, Hp, 0, G::Backgrounds, 16}, .Death = SpawnsAround,
     .Traits = CountsEachHit | StandsFirm, .Layers = {L::Bush}, .Consequences = {C::BushGoal},
     .TryTakeHit = TryApplyLayeredDamage},
    {.Speciality = S::Soda, .State = T::Soda, .AllowedDamageSource = Blocker, .DamageWithoutSand = NearInColour,
     .Goal = G::SodaBottle, .ItemsIn = ItemsByHp, .Assist = {G::SodaBottle, Hp}, .Death = Nothing,
     .Traits = TakesManyHitsATurn | CountsEachHit | StandsFirm, .Layers = {L::Soda}, .Consequences = {C::SodaBottle},
     .TryTakeHit = TryApplySodaDamage, .CanBeDamagedBy = CanSodaBeDamagedBy},
    {.Speciality = S::MagicHat, .State = T::MagicHat, .AllowedDamageSource = Blocker, .DamageWithoutSand = Near,
     .Goal = G::MagicHat, .ItemsIn = NoItems, .Traits = DiesRepeatedly | KeepsGrassAway | StandsFirm,
     .Consequences = {C::MagicHatGoal}, .CheckApplicability = CanBoosterHitMagicHat},
    {.Speciality = S::Safe, .State = T::Safe, .AllowedDamageSource = SpecialOnly, .Goal = G::Safe,
     .Assist = {G::Safe, Hp}, .Death = Nothing, .Traits = CountsEachHit | StandsFirm, .Layers = {L::Safe},
     .Consequences = {C::SafeGoal}, .TryTakeHit = TryApplyLayeredDamage},
    {.Speciality = S::FlowerPot, .State = T::FlowerPot, .DamageWithoutSand = Near, .Goal = G::FlowerPot,
     .Assist = {G::FlowerPot, P::FlowerPotLayerCount, 0, G::Backgrounds, 9}, .Death = SpawnsAround,
     .Traits = BareMark, .Consequences = {C::FlowerPotLayerDestroy}, .AddMandatoryParams = FlowerPotParams},
    {.Speciality = S::IceBar, .State = T::IceBar, .AllowedDamageSource = Blocker, .DamageWithoutSand = Near,
     .Goal = G::IceBar, .Assist = {G::IceBar, Hp}, .Death = Nothing, .Traits = CountsEachHit | StandsFirm,
     .Layers = {L::IceBar}, .Consequences = {C::IceBarGoal}, .TryTakeHit = TryApplyIceBarDamage},
    {.Speciality = S::DynamiteBox, .State = T::DynamiteBox, .AllowedDamageSource = Blocker,
     .DamageWithoutSand = NearInColour, .Goal = G::DynamiteStick, .ItemsIn = ItemsByHp,
     .Assist = {G::DynamiteStick, Hp}, .Death = Nothing, .Traits = TakesManyHitsATurn | CountsEachHit | StandsFirm,
     .Layers = {L::DynamiteStick}, .Consequences = {C::DynamiteStick},
     .TryTakeHit = TryApplyDynamiteBoxDamage, .CanBeDamagedBy = CanDynamiteBoxBeDamagedBy},
    {.Speciality = S::GiantPinata, .State = T::GiantPinata, .AllowedDamageSource = SpecialOnly,
     .DamageWithoutSand = SpecialOnly, .Goal = G::GiantPinata, .Assist = {G::GiantPinata, Hp, 0, G::Pinata, 4},
     .Death = SpawnsAnywhere, .Traits = CountsEachHit | StandsFirm, .Layers = {L::GiantPinata},
     .Consequences = {C::GiantPinataGoal}, .AddMandatoryParams = GiantPinataParams,
     .TryTakeHit = TryApplyLayeredDamage},
    {.Speciality = S::MetalBar, .State = T::MetalBar, .AllowedDamageSource = SpecialOnly, .Goal = G::MetalBar,
     .Assist = {G::MetalBar, Hp}, .Death = Nothing, .Traits = CountsEachHit | StandsFirm, .Layers = {L::MetalBar},
     .Consequences = {C::MetalBarGoal}, .TryTakeHit = TryApplyMetalBarDamage},
    {.Speciality = S::Shelf, .State = T::Shelf, .AllowedDamageSource = Blocker, .DamageWithoutSand = Near,
     .Goal = G::ShelfMug, .ItemsIn = ItemsInShelf, .Assist = {G::ShelfMug, Hp}, .Death = Nothing,
     .Traits = CountsEachHit | StandsFirm, .Layers = {L::Shelf}, .Consequences = {C::ShelfMug},
     .TryTakeHit = TryApplyShelfDamage},
    {.Speciality = S::JellyFish, .State = T::JellyFish, .AllowedDamageSource = Blocker,
     .DamageWithoutSand = NearInColour, .Goal = G::JellyFish, .ItemsIn = ItemsInJellyFish,
     .Assist = {G::JellyFish, Hp}, .Death = Nothing, .Traits = TakesManyHitsATurn | CountsEachHit | StandsFirm,
     .Layers = {L::JellyFish}, .Consequences = {C::JellyFish}, .TryTakeHit = TryApplyJellyFishDamage,
     .CanBeDamagedBy = CanJellyFishBeDamagedBy},
    {.Speciality = S::GoldenScarab, .State = T::GoldenScarab, .AllowedDamageSource = Blocker,
     .DamageWithoutSand = Near, .Holds = G::GoldenScarab, .ItemsIn = ItemsInScarab, .Assist = {G::GoldenScarab, Hp},
     .Traits = StandsFirm, .Consequences = {C::GoldenScarab}, .TryTakeHit = TryApplyGoldenScarabDamage},
    {.Speciality = S::Gondola, .State = T::Gondola, .AllowedDamageSource = Blocker,
     .DamageWithoutSand = Near | DamageSource::Gondola, .Goal = G::Gondola, .Death = Nothing,
     .Traits = DiesRepeatedly | CountsEachHit | KeepsGrassAway | StandsFirm, .Consequences = {C::Gondola},
     .TryTakeHit = TryApplyGondolaDamage, .CheckApplicability = CanBoosterHitGondola},
    {.Speciality = S::TukTuk, .State = T::TukTuk, .Goal = G::TukTuk, .Traits = DiesRepeatedly | StandsFirm,
     .Layers = {L::TukTuk}, .Consequences = {C::TukTuk}, .TryTakeHit = TryApplyTukTukDamage,
     .CheckApplicability = CanBoosterHitTukTuk},
    {.Speciality = S::FireWorks, .State = T::FireWorks, .AllowedDamageSource = Blocker, .DamageWithoutSand = Near,
     .Goal = G::FireWorks, .Assist = {G::FireWorks, Hp}, .Death = SpawnsAnywhere,
     .Traits = CountsEachHit | DelaysTurn, .Layers = {L::FireWorks}, .Consequences = {C::FireWorks},
     .AddMandatoryParams = FireWorksParams, .TryTakeHit = TryApplyFireWorksDamage},
    {.Speciality = S::SlotMachine, .State = T::SlotMachine, .AllowedDamageSource = Blocker, .DamageWithoutSand = Near,
     .Goal = G::SlotMachine, .Assist = {G::SlotMachine, Hp}, .Death = SpawnsAnywhere,
     .Traits = CountsEachHit | DelaysTurn | StandsFirm, .Layers = {L::SlotMachine}, .Consequences = {C::SlotMachine},
     .TryTakeHit = TryApplySlotMachineDamage, .CanBeDamagedBy = CanSlotMachineBeDamagedBy},
};
// clang-format on

constexpr size_t RowCount = [] {
    // Takes the highest number rather than the length of Rows, because the rows are in no numeric
    // order and the enumeration may have values without a row. If the highest speciality were 40,
    // the table would need 41 places.
    size_t highest = 0;
    for (const TileRules& row : Rows) highest = std::max(highest, static_cast<size_t>(row.Speciality));
    return highest + 1;
}();

// Puts each row at the number of its speciality, so RulesOf needs no search. A number without a
// row keeps the defaults of TileRules. If a speciality were listed twice, the later row would
// silently replace the earlier one.
constexpr std::array<TileRules, RowCount> Table = [] {
    std::array<TileRules, RowCount> table{};
    for (const TileRules& row : Rows) table[static_cast<size_t>(row.Speciality)] = row;
    return table;
}();

// --- The marks among the flags of a state ---

// All that several kinds share, and the layers that lie over a tile of any kind.
constexpr T NoMarks = T::ZeroGravity | T::NotShufflable | T::NotSwappable | T::NotTornadoble | T::NotMatchable |
                      T::StopsLineBreaker | T::Invincible | T::IgnoreColorBombTargeting | T::TriggerByDTap;

// Takes away the flags that several kinds share, which leaves what tells this kind apart. The
// tables below find a mark by its lowest set bit, so a state should leave one bit here. A new flag
// that is shared between kinds has to be added to NoMarks, or it would be taken for a mark.
constexpr T MarkOf(const TileRules& row) { return row.State & ~NoMarks; }

// The union of the marks of all rows. ForEachMark uses it to filter a state, and IsBlockerState
// starts from it.
constexpr T KindMarks = [] {
    T marks = T::None;
    for (const TileRules& row : Rows) marks |= MarkOf(row);
    return marks;
}();

// What one mark means without knowing the speciality of the tile. Bits that are no mark keep both
// defaults and so add nothing to a union.
struct MarkRules {
    T FullState = T::None;  // with all that it brings along
    // The sources that this mark lets in while no sand covers the tile; SandMod is answered before
    // these are read.
    DamageSource Damage = DamageSource::None;
};

// By the number of the bit.
constexpr std::array<MarkRules, 64> Marks = [] {
    std::array<MarkRules, 64> marks{};
    // Turns a mark into its index: a mark with only bit 5 set goes to marks[5].
    const auto at = [&](T mark) -> MarkRules& { return marks[std::countr_zero(base::Bits(mark))]; };
    for (const TileRules& row : Rows) {
        // An empty mark has to be skipped, since countr_zero of 0 is 64, one past the end of the
        // array.
        if (MarkOf(row) == T::None) continue;
        // A BareMark row leaves FullState empty, which is how UnwrapMods and StoredMods know to
        // pass over it, but its damage sources still count. RowBreaker and ColumnBreaker share a
        // state and write the same entry; that works because their State and DamageWithoutSand are
        // equal.
        at(MarkOf(row)) = {row.Is(BareMark) ? T::None : row.State, row.DamageWithoutSand};
    }
    // The marks from here on lie over tiles of other kinds and have no row, so they are entered by
    // hand. One that is added here must also go into Layers, or ForEachMark never visits it.
    at(T::ChainMod) = {T::Chained, AllBase};
    at(T::IceCubeMod) = {T::IceCube, Near | Tools | Flyers};
    at(T::VaseMod) = {T::Vase, Near | Tools | Flyers};
    // Ticking and animal marks name no damage source, so by themselves they let nothing in.
    at(T::TickingMod) = {T::Ticking};
    at(T::AnimalMod) = {T::AnimalMod};
    return marks;
}();

constexpr T Layers = T::ChainMod | T::IceCubeMod | T::VaseMod | T::TickingMod | T::AnimalMod;

// Calls the function once for each mark in the state, from the lowest bit up, with the mark and
// its entry in Marks. Shared flags are filtered out first, so a state that holds nothing else
// makes no call at all.
template <class F>
void ForEachMark(T state, F function) {
    // Each round isolates the lowest set bit with bits & -bits and then clears it with bits &
    // (bits - 1). If binary 10100 is left after the filter, the calls are for 00100 and 10000, and
    // the loop ends at 0.
    for (uint64_t bits = base::Bits(state & (KindMarks | Layers)); bits != 0; bits &= bits - 1)
        function(static_cast<T>(bits & -bits), Marks[std::countr_zero(bits)]);
}

}  // namespace

// A number beyond the table falls back to the entry at 0 instead of reading past the end; a
// negative value becomes a huge size_t and ends there too. The reference points into a constant
// table, so callers may keep it.
const TileRules& RulesOf(TileSpeciality speciality) {
    const auto index = static_cast<size_t>(speciality);
    return Table[index < RowCount ? index : 0];
}

// Gives the rows in the order they are written, without the empty places that Table may have
// between them.
std::span<const TileRules> AllTileRules() { return Rows; }

// Several kinds can serve one goal: Chicken gives the marks of both Hen and Chicken. Only Goal is
// looked at and not Holds, so Banana does not bring the mark of Monkey, and GoldenScarab gives
// None.
TileState MarksOf(GoalType goal) {
    static constexpr std::array<T, 64> byGoal = [] {
        std::array<T, 64> marks{};
        for (const TileRules& row : Rows)
            if (row.Goal != G::None) marks[std::countr_zero(static_cast<uint64_t>(row.Goal))] |= MarkOf(row);
        return marks;
    }();
    const auto bits = static_cast<uint64_t>(goal);
    // Zero and combinations of goals have no single index and give None.
    return std::has_single_bit(bits) ? byGoal[std::countr_zero(bits)] : T::None;
}

// Reports how much work a tile still holds for the goals. A kind with an Assist in its row is
// answered from that alone and returns early, so chains, ice or a vase over it are not added. The
// other kinds are judged by their flags, and each of the checks may add a pair of its own.
void AddAssistState(const Tile& tile, AssistPairs& pairs) {
    const auto& assist = RulesOf(tile.Speciality).Assist;
    if (assist.Goal != G::None) {
        // A bowling tile that is not open yet adds 1 on top of its pins: with AdjacentHp 6 the
        // pairs are 1 and then 6.
        if (tile.Speciality == S::Bowling && tile.GetParam(P::BowlingOpened) == 0) pairs.Add({G::BowlingPin, 1});
        // The count is the param plus a fixed part: a hen with AdjacentHp 2 gives 2 + 3 = 5. For
        // rows with P::None the lookup finds the first free slot of the tile, or none when all are
        // taken, so Plus stands alone as long as free slots hold 0.
        pairs.Add({assist.Goal, tile.GetParam(assist.Param) + assist.Plus});
        if (assist.SecondGoal != G::None) pairs.Add({assist.SecondGoal, assist.SecondValue});
        return;
    }
    if (tile.IsAnyOf(T::SquidMod)) {
        const int layers = tile.GetParam(Hp);
        // With 3 layers left the answer is 3; from the last layer on, SquidsCount is reported
        // instead.
        pairs.Add({G::Squid, layers > 1 ? layers : tile.GetParam(P::SquidsCount)});
    }
    if (tile.IsAnyOf(T::VaseMod)) pairs.Add({G::Vase, tile.GetParam(P::VaseLayerCount)});
    if (tile.IsAnyOf(T::IceCubeMod)) pairs.Add({G::IceCubes, tile.GetParam(P::IceLayerCount)});
    if (tile.IsAnyOf(T::ChainMod)) pairs.Add({G::Chains, tile.GetParam(P::ChainLayerCount)});
}

namespace TileMapper {

// Joins the full states of the marks that are set. The result need not contain the input: bare
// marks and flags that are no mark vanish unless another mark brings them along. Callers that want
// to keep a lone flag use FullState.
TileState UnwrapMods(TileState state, bool forSerialization) {
    TileState unwrapped = TileState::None;
    // Has to come before the walk, so that neither the money bag mark nor the flags it brings get
    // into the result.
    if (forSerialization) state &= ~TileState::MoneyBagMod;
    ForEachMark(state, [&](TileState, const MarkRules& mark) { unwrapped |= mark.FullState; });
    return unwrapped;
}

// Keeps only the mark bits and not what they bring, since UnwrapMods can rebuild that. An empty
// FullState singles out the bare marks, such as Egg or Hen, whose flags come from the rules of the
// speciality when the tile is made.
TileState StoredMods(TileState state) {
    TileState stored = TileState::None;
    ForEachMark(state, [&](TileState mark, const MarkRules& rules) {
        if (rules.FullState != TileState::None) stored |= mark;
    });
    return stored;
}

DamageSource GetTileStateAllowedDamageSource(TileState state) {
    // Sand replaces the answer of the other marks instead of joining it. A sheep under sand, for
    // one, is also open to UsableBoost and SuperBoost, which its own mark does not list.
    if (HasAny(state, TileState::SandMod)) return Near | Tools;
    DamageSource allowed = DamageSource::None;
    // The sources are joined, so a further mark can only widen the answer. A state without marks
    // gives None.
    ForEachMark(state, [&](TileState, const MarkRules& mark) { allowed |= mark.Damage; });
    return allowed;
}

}  // namespace TileMapper

namespace TileStateExtensions {

TileState FullState(TileState singleMod) {
    // An empty state or one with several flags is handed back as it is; only a single flag is
    // looked up.
    if (!std::has_single_bit(base::Bits(singleMod))) return singleMod;
    const TileState full = TileMapper::UnwrapMods(singleMod, false);
    // An empty answer means a bare mark or a flag that is no mark, and then the flag stands for
    // itself.
    return full == TileState::None ? singleMod : full;
}

bool IsBlockerState(TileState state) {
    // Built from the marks of all rows, so a new kind counts as a blocker unless its mark is taken
    // out here, as with ticking and the metal bar.
    constexpr TileState blocker = (KindMarks | Layers) & ~(TileState::TickingMod | TileState::MetalBarMod);
    // Pins the mask: a new mark or a renumbered flag stops the build here until someone has
    // decided whether it should block and has updated the number.
    static_assert(static_cast<uint64_t>(blocker) == 0x7F7FCF07C03FFB);
    return HasAny(state, blocker);
}

}  // namespace TileStateExtensions

}  // namespace Zelk
