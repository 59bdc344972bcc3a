#pragma once

#include "base/Enum.h"
#include "base/OrderedMap.h"

#include <string>
#include <vector>

namespace Zelk {

// What a move can bring about.
ENUM(ConsequenceType, ScoreGoal, TileKindGoal, LitterDestroy, LitterGoal, StickerLayerDestroy, StickerGoal,
     BackgroundGoal, IceCubeLayerDestroy, IceCubeGoal, PinataGoal, PinataEndangered, DropItemWentDown, DropItemGoal,
     ChainLayerDestroyed, ColorBombCreated, BombCreated, LineBreakerCreated, DropItemMovedOverDespawner, ColorBombUsed,
     BombUsed, LinebreakerUsed, AnimalGoal, FrameDestroy, SandGoal, SandLayerDestroyed, IvyLayerDestroyed,
     ColorCrateLayerDestroy, ColorCrateGoal, WatermelonLayerDestroy, WatermelonGoal, VaseLayerDestroy, VaseGoal,
     MoneyBagGoal, TickingTileDestroy, PenguinGoal, EggLayerDestroy, EggGoal, BirdGoal, BananaGoal, SheepGoal,
     SkunkGoal, TickingBombEndangered, ColorCrateEndangered, ColorCrateEndangeredWithPowerUp, HenDestroy, ChickenGoal,
     HiveDestroy, BeeGoal, MoleDestroy, MoleGoal, SquidGoal, ToadGoal, PropellerUsed, BowlingPin, BushGoal, SodaBottle,
     MagicHatGoal, SafeGoal, FlowerPotLayerDestroy, FlowerPotGoal, PetalGoal, ChainGoal, IceBarGoal, DynamiteStick,
     GiantPinataGoal, MetalBarGoal, ShelfMug, JellyFish, DestructibleWall, GoldenScarab, Gondola, TukTuk, FireWorks,
     SlotMachine)

// A number for some of them, in the order in which they were added. The others count as 0.
class ConsequenceState {
public:
    // Throws BadCall for one that is there already.
    void Add(ConsequenceType type, float value);
    bool HasKey(ConsequenceType type) const { return _values.Find(type) != nullptr; }
    float Get(ConsequenceType type) const;
    // Adds nothing.
    void Replace(ConsequenceType type, float value);
    void FillMissingWith(float value);
    static float SqrDistanceBetween(const ConsequenceState& a, const ConsequenceState& b);

    const base::OrderedMap<ConsequenceType, float>& TuplesEnum() const { return _values; }
    std::string ToString() const;

private:
    base::OrderedMap<ConsequenceType, float> _values;
};

// The same as a list that people edit.
struct AiConfigObject {
    struct Pair {
        ConsequenceType Type = ConsequenceType::ScoreGoal;
        float Value = 0;
    };
    std::vector<Pair> DataList;

    ConsequenceState ToConsequenceState() const;
    void Replace(const ConsequenceState& state);
};

}  // namespace Zelk
