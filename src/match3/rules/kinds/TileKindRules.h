#pragma once

#include "match3/rules/Tile.h"

namespace Zelk {

// How kinds of tiles take hits and boosters where they differ from the common rules. TileRules names them.

using AdjacentDamageRule = bool(Tile& tile, AdjacentHit& hit);
using DamageRule = bool(const Tile& tile, DamageSource source, TileKinds damageKind, DamageSource total);
using ApplicabilityRule = bool(const Tile& tile, BoosterItem item, const Cell& cell, const Grid& grid);

// LayeredKinds.cpp
AdjacentDamageRule TryApplyLayeredDamage;  // only the last layer counts for the goals
AdjacentDamageRule TryApplyFireWorksDamage;
AdjacentDamageRule TryApplyBowlingDamage;
AdjacentDamageRule TryApplyFrameDamage;
AdjacentDamageRule TryApplyIceBarDamage;
AdjacentDamageRule TryApplyMetalBarDamage;
AdjacentDamageRule TryApplyShelfDamage;
AdjacentDamageRule TryApplyGoldenScarabDamage;

// ColorSlotKinds.cpp
AdjacentDamageRule TryApplyDynamiteBoxDamage;
AdjacentDamageRule TryApplySodaDamage;
AdjacentDamageRule TryApplySquidDamage;
AdjacentDamageRule TryApplyJellyFishDamage;
DamageRule CanColorCrateBeDamagedBy;
DamageRule CanDynamiteBoxBeDamagedBy;
DamageRule CanSodaBeDamagedBy;
DamageRule CanSquidBeDamagedBy;
DamageRule CanJellyFishBeDamagedBy;

// MovingKinds.cpp
AdjacentDamageRule TryApplyGondolaDamage;
AdjacentDamageRule TryApplyTukTukDamage;
AdjacentDamageRule TryApplySkunkDamage;
ApplicabilityRule CanBoosterHitGondola;
ApplicabilityRule CanBoosterHitTukTuk;
ApplicabilityRule CanBoosterHitHive;
ApplicabilityRule CanBoosterHitMagicHat;

// SlotMachine.cpp
AdjacentDamageRule TryApplySlotMachineDamage;
DamageRule CanSlotMachineBeDamagedBy;

}  // namespace Zelk
