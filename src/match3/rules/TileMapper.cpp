#include "match3/rules/TileMapper.h"

#include <array>

namespace Zelk {

namespace TileMapper {

TileSpeciality GetAssetDefaultSpeciality(TileAsset asset) {
    // The two enumerations share names, not numbers. An asset without a speciality of its name is a plain tile.
    static const std::array<TileSpeciality, 256> byAsset = [] {
        std::array<TileSpeciality, 256> table{};
        for (const TileAsset value : base::ValuesOf<TileAsset>())
            table[static_cast<size_t>(value)] =
                base::Parse<TileSpeciality>(base::NameOf(value)).value_or(TileSpeciality::None);
        return table;
    }();
    return byAsset[static_cast<size_t>(asset)];
}

TileState ParamToModState(TileParamEnum param) {
    switch (param) {
    case TileParamEnum::TickingCount:
        return TileState::Ticking;
    case TileParamEnum::ChainLayerCount:
        return TileState::Chained;
    case TileParamEnum::IceLayerCount:
        return TileState::IceCube;
    case TileParamEnum::VaseLayerCount:
        return TileState::Vase;
    case TileParamEnum::EggLayerCount:
        return TileState::Egg;
    case TileParamEnum::FlowerPotLayerCount:
        return TileState::FlowerPot;
    default:
        return TileState::None;
    }
}

struct FullModState {
    TileState mod, full;
};

// Eggs, birds, hens, chickens, hives, bees and flower pots bring nothing along.
static constexpr std::array FullModStates = [] {
    using enum TileState;
    return std::array{
        FullModState{ChainMod, Chained},
        FullModState{IceCubeMod, IceCube},
        FullModState{TickingMod, Ticking},
        FullModState{AnimalMod, AnimalMod},
        FullModState{SandMod, Sand},
        FullModState{ColorCrateMod, ColorCrate},
        FullModState{WatermelonMod, Watermelon},
        FullModState{VaseMod, Vase},
        FullModState{MoneyBagMod, MoneyBag},
        FullModState{PenguinMod, Penguin},
        FullModState{SheepMod, Sheep},
        FullModState{BananaMod, Banana},
        FullModState{MonkeyMod, Monkey},
        FullModState{SkunkMod, Skunk},
        FullModState{MoleMod, Mole},
        FullModState{SquidMod, Squid},
        FullModState{ToadMod, Toad},
        FullModState{BowlingMod, Bowling},
        FullModState{BushMod, Bush},
        FullModState{SodaMod, Soda},
        FullModState{MagicHatMod, MagicHat},
        FullModState{SafeMod, Safe},
        FullModState{IceBarMod, IceBar},
        FullModState{MetalBarMod, MetalBar},
        FullModState{DynamiteBoxMod, DynamiteBox},
        FullModState{GiantPinataMod, GiantPinata},
        FullModState{ShelfMod, Shelf},
        FullModState{JellyFishMod, JellyFish},
        FullModState{GoldenScarabMod, GoldenScarab},
        FullModState{GondolaMod, Gondola},
        FullModState{TukTukMod, TukTuk},
        FullModState{FireWorksMod, FireWorks},
        FullModState{SlotMachineMod, SlotMachine},
    };
}();

TileState UnwrapMods(TileState state, bool forSerialization) {
    TileState unwrapped = TileState::None;
    for (const auto& [mod, full] : FullModStates)
        if (HasAny(state, mod) && !(forSerialization && mod == TileState::MoneyBagMod)) unwrapped |= full;
    return unwrapped;
}

DamageSource GetTileStateAllowedDamageSource(TileState state) {
    using enum TileState;
    using Source = DamageSource;
    constexpr Source adjacentOrPowerUp = Source::PowerUp | Source::AdjacentGeneral;
    constexpr Source colorBound = adjacentOrPowerUp | Source::SameTileKind;
    constexpr Source boosters = Source::UsableBoost | Source::SuperBoost;
    constexpr Source flyers = Source::Skunk | Source::FireWorks | Source::Whirlpool;
    if (HasAny(state, SandMod)) return adjacentOrPowerUp | boosters;

    Source allowed = Source::None;
    if (HasAny(state, IceCubeMod | VaseMod)) allowed |= adjacentOrPowerUp | boosters | flyers;
    if (HasAny(state, ChainMod)) allowed |= Source::AllBase;
    if (HasAny(state, ColorCrateMod | SquidMod | SodaMod | DynamiteBoxMod | JellyFishMod)) allowed |= colorBound;
    if (HasAny(state, MoneyBagMod | PenguinMod | EggMod | BirdMod | SheepMod | BananaMod | MonkeyMod | SkunkMod |
                          HenMod | ChickenMod | HiveMod | BeeMod | FlowerPotMod | ToadMod | BowlingMod | MagicHatMod |
                          BushMod | IceBarMod | ShelfMod | GoldenScarabMod | GondolaMod | FireWorksMod |
                          SlotMachineMod))
        allowed |= adjacentOrPowerUp;
    if (HasAny(state, GiantPinataMod)) allowed |= Source::PowerUp | boosters | flyers;
    if (HasAny(state, GondolaMod)) allowed |= Source::Gondola;
    return allowed;
}

DamageSource GetTileStateExcludedDamageSOurce(TileState state) {
    return HasAny(state, TileState::ChainMod) ? DamageSource::AdjacentGeneral : DamageSource::None;
}

}  // namespace TileMapper

namespace TileStateExtensions {

TileState FullState(TileState singleMod) {
    for (const auto& [mod, full] : TileMapper::FullModStates)
        if (mod == singleMod) return full;
    return singleMod;
}

bool IsBlockerState(TileState state) {
    using enum TileState;
    constexpr TileState blocker = ChainMod | IceCubeMod | AnimalMod | SandMod | ColorCrateMod | WatermelonMod |
                                  VaseMod | MoneyBagMod | PenguinMod | EggMod | BirdMod | SheepMod | BananaMod |
                                  MonkeyMod | SkunkMod | MoleMod | SquidMod | ToadMod | HenMod | ChickenMod | HiveMod |
                                  BeeMod | BowlingMod | BushMod | SodaMod | MagicHatMod | SafeMod | FlowerPotMod |
                                  IceBarMod | DynamiteBoxMod | GiantPinataMod | ShelfMod | JellyFishMod |
                                  GoldenScarabMod | GondolaMod | TukTukMod | FireWorksMod | SlotMachineMod;
    static_assert(static_cast<uint64_t>(blocker) == 0x7F7FCF07C03FFB);
    return HasAny(state, blocker);
}

}  // namespace TileStateExtensions

namespace TileSpecialityHelper {

using enum TileSpeciality;

// Specialities as one bit each.
template <class... Specialities>
static constexpr uint64_t SetOf(Specialities... specialities) {
    return ((uint64_t{1} << static_cast<int>(specialities)) | ...);
}
static bool IsIn(uint64_t set, TileSpeciality speciality) { return set >> static_cast<int>(speciality) & 1; }

bool IsBoost(TileSpeciality speciality) {
    return IsIn(SetOf(RowBreaker, ColumnBreaker, Bomb, ColorBomb, Propeller), speciality);
}
bool IsNeighbourBreaker(TileSpeciality speciality) {
    return IsIn(SetOf(RowBreaker, ColumnBreaker, Bomb, Propeller), speciality);
}
bool CanDieRepeatedlyMod(TileSpeciality speciality) {
    return IsIn(SetOf(Monkey, Skunk, Hive, Squid, Toad, MagicHat, Gondola, TukTuk), speciality);
}
bool GrassSpawnDisallowedAMod(TileSpeciality speciality) {
    return IsIn(SetOf(Sand, Skunk, Hive, MagicHat, Gondola), speciality);
}
bool ShouldSpawnTileAtRandomPositionMod(TileSpeciality speciality) {
    return IsIn(SetOf(Egg, Monkey, Hen, Hive, GiantPinata, FireWorks, SlotMachine), speciality);
}
bool NoDieReactionMod(TileSpeciality speciality) {
    return IsIn(SetOf(Sheep, Skunk, Bowling, Soda, Safe, IceBar, DynamiteBox, MetalBar, Shelf, JellyFish, Gondola),
                speciality);
}
bool AdjacentHitReactionMod(TileSpeciality speciality) {
    return IsIn(SetOf(Sheep, Skunk, Bowling, Bush, Soda, Safe, IceBar, DynamiteBox, GiantPinata, MetalBar, Shelf,
                      JellyFish, Gondola, FireWorks, SlotMachine),
                speciality);
}
bool ShouldSpawnSquareTiles(TileSpeciality speciality) { return speciality == Bush || speciality == FlowerPot; }

int GetSpawnPriority(TileSpeciality speciality) {
    switch (speciality) {
    case ColorBomb:
        return 10;
    case Propeller:
        return 9;
    case Bomb:
        return 8;
    case RowBreaker:
        return 7;
    case ColumnBreaker:
        return 6;
    default:
        return 0;
    }
}

bool TileSpecialityComparison(TileSpeciality first, TileSpeciality second) {
    const auto isLineBreaker = [](TileSpeciality s) { return s == RowBreaker || s == ColumnBreaker; };
    if (isLineBreaker(first) && isLineBreaker(second)) return true;
    if (first == ColorBomb) return true;
    return second != ColorBomb && first >= second;
}

}  // namespace TileSpecialityHelper

}  // namespace Zelk
