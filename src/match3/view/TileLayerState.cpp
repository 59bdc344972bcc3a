/*
 * Works out which layers a tile shows, and what is seen and heard when a change takes layers from
 * it. ToLayerState() walks the Layers table and turns a tile's kind and marks into bits;
 * LostLayers() compares the bits and counts of two tiles and makes hits of the differences. A
 * LayerHit points back to its row, and Effect() and Sound() choose by that row and by the number
 * of layers left. ToFxTypes() reads the same Effects table as Effect(), so a row added there
 * reaches both. The tables are constant, and no function needs another to be called first.
 */
#include "match3/view/TileLayerState.h"

#include <algorithm>

namespace Zelk {

using L = TileLayerState;
using S = TileSpeciality;
using M = TileState;

// Rows stand in rising Order and nothing here sorts them, so a new row has to go in at its height:
// TileView builds and draws its figures in this sequence. A sticker (30) under ice (121) is thus
// drawn first. A row with both Speciality and Mod applies when either fits. The fields must be
// named in the order in which TileLayer declares them, or the initialiser does not compile.
static constexpr TileLayer Layers[] = {
    {.State = L::Normal, .Order = 10, .Sprite = "tile_{colour}"},
    {.State = L::Blinking, .Speciality = S::BlinkingTile, .Order = 10, .Sprite = "tile_{colour}"},
    {.State = L::Blinking, .Speciality = S::BlinkingTile, .Order = 11, .Sprite = "blinking"},
    {.State = L::HorizontalLb, .Speciality = S::RowBreaker, .Order = 20, .Sprite = "booster_line_horizontal"},
    {.State = L::VerticalLb, .Speciality = S::ColumnBreaker, .Order = 20, .Sprite = "booster_line_vertical"},
    {.State = L::MoneyBag, .Speciality = S::MoneyBag, .Mod = M::MoneyBagMod, .Order = 20, .Sprite = "money_bag"},
    {.State = L::Penguin,
     .Speciality = S::Penguin,
     .Mod = M::PenguinMod,
     .Order = 20,
     .Sprite = "penguin",
     .Sound = "IceCubeDestroy"},
    {.State = L::Egg,
     .Speciality = S::Egg,
     .Mod = M::EggMod,
     .Order = 20,
     .Sprite = "egg",
     .Sound = "FlowerPotDestroy",
     .Count = TileParamEnum::EggLayerCount,
     .LastSprite = "egg_cracked"},
    {.State = L::Banana, .Speciality = S::Banana, .Mod = M::BananaMod, .Order = 20, .Sprite = "banana"},
    {.State = L::Chicken, .Speciality = S::Chicken, .Mod = M::ChickenMod, .Order = 20, .Sprite = "chicken"},
    {.State = L::Bee, .Speciality = S::Bee, .Mod = M::BeeMod, .Order = 20, .Sprite = "bee"},
    {.State = L::FlowerPot,
     .Speciality = S::FlowerPot,
     .Mod = M::FlowerPotMod,
     .Order = 20,
     .Sprite = "flower_pot_{count}",
     .Sound = "FlowerPotDestroy",
     .Count = TileParamEnum::FlowerPotLayerCount,
     .MaxCount = 2},
    {.State = L::TukTuk,
     .Speciality = S::TukTuk,
     .Mod = M::TukTukMod,
     .Order = 20,
     .Sprite = "tuk_tuk_{colour}",
     .Colour = TileParamEnum::TukTukColor,
     .Number = TileParamEnum::TukTukCount},
    {.State = L::Sticker,
     .Speciality = S::Sticker,
     .Order = 30,
     .Sprite = "{skin}_{count}",
     .Sound = "StickerDestroy",
     .Count = TileParamEnum::AdjacentHp,
     .MaxCount = 3},
    {.State = L::Litter, .Speciality = S::Litter, .Order = 30, .Sprite = "litter", .Sound = "LitterViewDestroy"},
    {.State = L::Pinata, .Speciality = S::Pinata, .Order = 30, .Sprite = "pinata", .Sound = "PinataDestroy"},
    {.State = L::Frame,
     .Speciality = S::Frame,
     .Order = 30,
     .Sprite = "frame_{count}",
     .Sound = "FrameDestroy",
     .Count = TileParamEnum::AdjacentHp,
     .MaxCount = 3},
    {.State = L::ColorCrate,
     .Speciality = S::ColorCrate,
     .Mod = M::ColorCrateMod,
     .Order = 30,
     .Sprite = "crate_{count}_{colour}",
     .Badge = "tile_{colour}",
     .Sound = "StickerDestroy",
     .Count = TileParamEnum::AdjacentHp,
     .MaxCount = 3},
    {.State = L::Watermelon,
     .Speciality = S::Watermelon,
     .Order = 30,
     .Sprite = "watermelon_{count}",
     .Sound = "StickerDestroy",
     .Count = TileParamEnum::AdjacentHp,
     .MaxCount = 3},
    {.State = L::Mole, .Speciality = S::Mole, .Mod = M::MoleMod, .Order = 30, .Sprite = "mole"},
    {.State = L::Bomb, .Speciality = S::Bomb, .Order = 40, .Sprite = "booster_bomb"},
    {.State = L::ColorBomb, .Speciality = S::ColorBomb, .Order = 40, .Sprite = "booster_colorbomb"},
    {.State = L::Tornado, .Speciality = S::Tornado, .Order = 40, .Sprite = "tornado"},
    {.State = L::Skunk, .Speciality = S::Skunk, .Mod = M::SkunkMod, .Order = 40, .Sprite = "skunk"},
    {.State = L::Hen, .Speciality = S::Hen, .Mod = M::HenMod, .Order = 40, .Sprite = "hen"},
    {.State = L::Hive,
     .Speciality = S::Hive,
     .Mod = M::HiveMod,
     .Order = 40,
     .Sprite = "hive_{count}",
     .Count = TileParamEnum::BeeHiveOutOfBeesFlag,
     .MinCount = 0},
    {.State = L::Squid,
     .Speciality = S::Squid,
     .Mod = M::SquidMod,
     .Order = 40,
     .Sprite = "squid_pool",
     .Badge = "squid_{colour}",
     .Slots = TileParamEnum::SquidsState},
    {.State = L::Propeller, .Speciality = S::Propeller, .Order = 40, .Sprite = "booster_propeller"},
    {.State = L::DropItem, .Speciality = S::DropItem, .Order = 50, .Sprite = "suitcase"},
    {.State = L::StealingHatLabel, .Mod = M::StealingHatLabel, .Order = 55, .Sprite = "stealing_hat_label"},
    {.State = L::Vase,
     .Mod = M::VaseMod,
     .Order = 80,
     .Sprite = "vase_{count}",
     .Sound = "FlowerPotDestroy",
     .Count = TileParamEnum::VaseLayerCount,
     .Hides = true,
     .MaxCount = 2},
    {.State = L::Ticking,
     .Mod = M::TickingMod,
     .Order = 81,
     .Sprite = "ticking",
     .Number = TileParamEnum::TickingCount},
    {.State = L::Bird, .Speciality = S::Bird, .Mod = M::BirdMod, .Order = 101, .Sprite = "bird"},
    {.State = L::Sheep, .Speciality = S::Sheep, .Mod = M::SheepMod, .Order = 102, .Sprite = "sheep"},
    {.State = L::Monkey, .Speciality = S::Monkey, .Mod = M::MonkeyMod, .Order = 102, .Sprite = "monkey"},
    {.State = L::GameEventLabel, .Mod = M::GameEventLabel, .Order = 105, .Sprite = "event_label"},
    {.State = L::Bowling,
     .Speciality = S::Bowling,
     .Mod = M::BowlingMod,
     .Order = 109,
     .Sprite = "bowling_{count}",
     .Sound = "BowlingPinsSingle",
     .Count = TileParamEnum::AdjacentHp,
     .MaxCount = 6},
    {.State = L::Bush,
     .Speciality = S::Bush,
     .Mod = M::BushMod,
     .Order = 109,
     .Sprite = "bush_{count}",
     .Sound = "BushLayerRemoved",
     .Count = TileParamEnum::AdjacentHp,
     .MaxCount = 3},
    {.State = L::Soda,
     .Speciality = S::Soda,
     .Mod = M::SodaMod,
     .Order = 109,
     .Sprite = "soda_crate",
     .Badge = "soda_bottle_{colour}",
     .Sound = "SodaBottlesBreak",
     .Slots = TileParamEnum::SodaColors,
     .SlotCount = 4},
    {.State = L::MagicHat,
     .Speciality = S::MagicHat,
     .Mod = M::MagicHatMod,
     .Order = 109,
     .Sprite = "magic_hat_{count}",
     .Count = TileParamEnum::MagicHatOutOfRabbitsFlag,
     .MinCount = 0},
    {.State = L::Safe,
     .Speciality = S::Safe,
     .Mod = M::SafeMod,
     .Order = 109,
     .Sprite = "safe_{count}",
     .Count = TileParamEnum::AdjacentHp,
     .MaxCount = 3},
    {.State = L::IceBar,
     .Speciality = S::IceBar,
     .Mod = M::IceBarMod,
     .Order = 109,
     .Sprite = "ice_bar",
     .Sound = "IceCubeDestroy"},
    {.State = L::DynamiteBox,
     .Speciality = S::DynamiteBox,
     .Mod = M::DynamiteBoxMod,
     .Order = 109,
     .Sprite = "dynamite_box",
     .Badge = "dynamite_{colour}",
     .Sound = "DynamiteStickBreak",
     .Slots = TileParamEnum::DynamiteBoxColors,
     .SlotCount = 8},
    {.State = L::GiantPinata,
     .Speciality = S::GiantPinata,
     .Mod = M::GiantPinataMod,
     .Order = 109,
     .Sprite = "giant_pinata",
     .Sound = "PinataDestroy"},
    {.State = L::MetalBar,
     .Speciality = S::MetalBar,
     .Mod = M::MetalBarMod,
     .Order = 109,
     .Sprite = "metal_bar",
     .Sound = "MetalBarMetalRemove"},
    {.State = L::Shelf, .Speciality = S::Shelf, .Mod = M::ShelfMod, .Order = 109, .Sprite = "mug_shelf"},
    {.State = L::JellyFish,
     .Speciality = S::JellyFish,
     .Mod = M::JellyFishMod,
     .Order = 109,
     .Sprite = "jellyfish_{colour}",
     .Sound = "JellyFishBreak",
     .Colour = TileParamEnum::JellyFishColor},
    {.State = L::GoldenScarab,
     .Speciality = S::GoldenScarab,
     .Mod = M::GoldenScarabMod,
     .Order = 109,
     .Sprite = "golden_scarab"},
    {.State = L::FireWorks,
     .Speciality = S::FireWorks,
     .Mod = M::FireWorksMod,
     .Order = 109,
     .Sprite = "fireworks",
     .Sound = "FireworksDestroy",
     .Count = TileParamEnum::AdjacentHp,
     .Number = TileParamEnum::AdjacentHp},
    {.State = L::SlotMachine,
     .Speciality = S::SlotMachine,
     .Mod = M::SlotMachineMod,
     .Order = 109,
     .Sprite = "slot_machine",
     .Sound = "SlotMachineLayerRemoved"},
    {.State = L::Animal, .Mod = M::AnimalMod, .Order = 110, .Sprite = "animal"},
    {.State = L::Chained,
     .Mod = M::ChainMod,
     .Order = 120,
     .Sprite = "chain_{count}",
     .Sound = "ChainDestroy",
     .Count = TileParamEnum::ChainLayerCount,
     .MaxCount = 3},
    {.State = L::IceCube,
     .Mod = M::IceCubeMod,
     .Order = 121,
     .Sprite = "ice_{count}",
     .Sound = "IceCubeDestroy",
     .Count = TileParamEnum::IceLayerCount,
     .MaxCount = 3},
    {.State = L::Sand,
     .Speciality = S::Sand,
     .Mod = M::SandMod,
     .Order = 122,
     .Sprite = "sand",
     .Sound = "StickerDestroy"},
    {.State = L::Toad, .Speciality = S::Toad, .Mod = M::ToadMod, .Order = 123, .Sprite = "toad"},
    {.State = L::Gondola, .Speciality = S::Gondola, .Mod = M::GondolaMod, .Order = 127, .Sprite = "gondola"},
};

// The span looks into a static table, so it and pointers to its rows hold for the whole run of the
// program. LayerHit relies on that.
std::span<const TileLayer> AllTileLayers() { return Layers; }

TileLayerState ToLayerState(const Tile& tile) {
    TileLayerState state = TileLayerState::None;
    // A tile that does not exist has no layers at all, not even Normal. LostLayers() needs this
    // when it compares a tile with nothing.
    if (!tile.Exists()) return state;
    for (const TileLayer& layer : Layers) {
        // Rows such as Vase or Chained have no Speciality, so a plain tile would match them all by
        // None == None. For plain tiles only the Normal row may match this way; the others have to
        // come by their mark.
        const bool isKind = layer.Speciality == tile.Speciality &&
                            (tile.Speciality != TileSpeciality::None || layer.State == TileLayerState::Normal);
        // Kind and marks add up: a plain tile with IceCubeMod gives Normal | IceCube. Two rows
        // with the same State set the same bit, which does no harm.
        if (isKind || tile.IsAnyOf(layer.Mod)) state |= layer.State;
    }
    return state;
}

// One firm layer is enough to hold the whole tile still, whatever else lies on it: MagicHat |
// GameEventLabel gives false, Normal | IceCube gives true.
bool CanTileHaveAnimatedReactions(TileLayerState state) {
    constexpr L firm = L::Sand | L::Sheep | L::Monkey | L::Skunk | L::Mole | L::Squid | L::Toad | L::Bowling | L::Bush |
                       L::Soda | L::MagicHat | L::Safe | L::IceBar | L::DynamiteBox | L::GiantPinata | L::MetalBar |
                       L::Shelf | L::JellyFish | L::GoldenScarab | L::SlotMachine;
    return !HasAny(state, firm);
}

// --- Hits ---

// By the layers that are left: none, one, more. Kinds without a row burst as plain tiles do.
struct LayerEffects {
    TileLayerState state;
    FxType byLeft[3];
};
using F = FxType;
// A state should have one row only: Effect() stops at the first that fits, while ToFxTypes() would
// add them all. The three entries are written out even where they are alike, because one left out
// would become the FxType of value 0.
static constexpr LayerEffects Effects[] = {
    {L::Sticker, {F::StickerRemove, F::StickerSecondLayerRemove, F::StickerThirdLayerRemove}},
    {L::Chained, {F::ChainRemove, F::ChainSecondLayerRemove, F::ChainThirdLayerRemove}},
    {L::IceCube, {F::IceCubeRemoval, F::IceCubeSecondLayerRemove, F::IceCubeThirdLevelRemove}},
    {L::ColorCrate, {F::ColorCrateDestroy, F::ColorCrateSecondLayerRemove, F::ColorCrateThirdLayerRemove}},
    {L::Egg, {F::EggDestroy, F::EggLayerRemove, F::EggLayerRemove}},
    {L::FlowerPot, {F::FlowerPotDestroy, F::FlowerPotLayerRemove, F::FlowerPotLayerRemove}},
    {L::Frame, {F::FrameRemoval, F::FrameRemoval, F::FrameRemoval}},
    {L::FireWorks, {F::FireWorksTileDestroy, F::FireWorksRemoveLayer, F::FireWorksRemoveLayer}},
    {L::Ticking, {F::TickingBombExplosion, F::TickingBombExplosion, F::TickingBombExplosion}},
};

FxType LayerHit::Effect() const {
    // Left is clamped to the three entries, so larger counts share the last one: FireWorks with 5
    // left shows byLeft[2], the same as with 2 left.
    for (const LayerEffects& effects : Effects)
        if (effects.state == Layer->State) return effects.byLeft[std::clamp(Left, 0, 2)];
    return FxType::TileRemove;
}

// The exceptions depend on what is left after the hit. A chain that goes from 3 to 2 gives
// "LockChainRemove", while 2 to 1 and the last hit fall through to the row's "ChainDestroy". The
// result may be empty, as for Ticking, whose row has no sound.
std::string_view LayerHit::Sound() const {
    if (Layer->State == L::Chained && Left == 2) return "LockChainRemove";
    if (Layer->State == L::FlowerPot && Left > 0) return "FlowerPotGrassDestroy";
    if (Layer->State == L::FireWorks && Left > 0) return "StickerDestroy";
    return Layer->Sound;
}

// Each row that fits adds its three entries as they are, so the list can hold the same type more
// than once: Frame gives FrameRemoval three times. TileRemove, which Effect() falls back to, is
// not added, and a state without rows gives an empty list.
std::vector<FxType> ToFxTypes(TileLayerState state) {
    std::vector<FxType> types;
    for (const LayerEffects& effects : Effects)
        if (Has(state, effects.state)) types.insert(types.end(), std::begin(effects.byLeft), std::end(effects.byLeft));
    return types;
}

// Only losses count. Layers that are new in the second tile, and counts that stay or rise, give no
// hit. The table's order makes the hits come from the lowest layer up.
std::vector<LayerHit> LostLayers(const Tile& before, const Tile& after) {
    const TileLayerState had = ToLayerState(before), has = ToLayerState(after);
    std::vector<LayerHit> hits;
    for (const TileLayer& layer : Layers) {
        // What the tile did not have before cannot be lost, so a layer that has just come is
        // passed over here.
        if (!Has(had, layer.State)) continue;
        const bool isKind = layer.Speciality != S::None;
        if (!Has(has, layer.State)) {
            // A layer that vanishes is reported only if there is something to tell of it. Ticking
            // has no sound in its row but does have an effect, hence the exception; Banana, with
            // neither, gives no hit.
            if (!layer.Sound.empty() || layer.State == L::Ticking) hits.push_back({&layer, 0});
            continue;
        }
        // A kind whose row names no count is measured by AdjacentHp, so that it can still report
        // hits that it survives. GiantPinata is such a kind. A layer that comes by its mark alone
        // and has no count, such as Animal, keeps None and is reported at most when it goes.
        const TileParamEnum count =
            layer.Count == TileParamEnum::None && isKind ? TileParamEnum::AdjacentHp : layer.Count;
        // The last hit shows when the layer goes.
        const int left = count == TileParamEnum::None ? 0 : after.GetParam(count);
        // A sticker whose AdjacentHp falls from 3 to 2 gives a hit with 2 left, and so
        // StickerThirdLayerRemove. From 2 to 1 it gives StickerSecondLayerRemove. At 0 with the
        // layer still there nothing is reported, so that the last hit is not told twice.
        if (left > 0 && left < before.GetParam(count)) hits.push_back({&layer, left});
    }
    return hits;
}

}  // namespace Zelk
