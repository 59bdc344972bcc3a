#pragma once

#include "match3/rules/Tile.h"

namespace Zelk {

// How kinds of tiles take hits and boosters where they differ from the common rules. TileRules names them.

using HitRule = bool(Tile& tile, TileHit& hit);
using DamageRule = bool(const Tile& tile, DamageSource source, TileKinds damageKind, DamageSource total);
using ApplicabilityRule = bool(const Tile& tile, BoosterItem item, const Cell& cell, const Grid& grid);

// LayeredKinds.cpp
HitRule TryApplyLayeredDamage;  // only the last layer counts for the goals
HitRule TryApplyFireWorksDamage;
HitRule TryApplyBowlingDamage;
HitRule TryApplyFrameDamage;
HitRule TryApplyIceBarDamage;
HitRule TryApplyMetalBarDamage;
HitRule TryApplyShelfDamage;
HitRule TryApplyGoldenScarabDamage;

// ColorSlotKinds.cpp
HitRule TryApplyDynamiteBoxDamage;
HitRule TryApplySodaDamage;
HitRule TryApplySquidDamage;
HitRule TryApplyJellyFishDamage;
DamageRule CanColorCrateBeDamagedBy;
DamageRule CanDynamiteBoxBeDamagedBy;
DamageRule CanSodaBeDamagedBy;
DamageRule CanSquidBeDamagedBy;
DamageRule CanJellyFishBeDamagedBy;

// MovingKinds.cpp
HitRule TryApplyGondolaDamage;
HitRule TryApplyTukTukDamage;
HitRule TryApplySkunkDamage;
ApplicabilityRule CanBoosterHitGondola;
ApplicabilityRule CanBoosterHitTukTuk;
ApplicabilityRule CanBoosterHitHive;
ApplicabilityRule CanBoosterHitMagicHat;

// SlotMachine.cpp
HitRule TryApplySlotMachineDamage;
DamageRule CanSlotMachineBeDamagedBy;

}  // namespace Zelk
