#pragma once

#include "match3/rules/CardinalDirections.h"

namespace Zelk {

ENUM_OF(uint8_t, BoostKind, None, Bolt, Bomb, DirectionalBooster, FireWorks, LineBreaker, Propeller, SkunkHit, TukTuk,
        Whirlpool)

// The booster or special tile behind a hit. All hits of one instance carry equal infos, and what happens on the screen
// waits for the flying object with the same id. Made by the functions below.
struct BoostInfo {
    BoostKind Kind = BoostKind::None;
    CardinalDirections Direction = CardinalDirections::None;
    SmallCoords OriginCoords = Coords::Zero;  // of a line breaker
    bool IsCombo = false;                     // of a bolt
    bool FromBolt = false;                    // of a bomb
    int Id = 0;

    explicit operator bool() const { return Kind != BoostKind::None; }
    bool IsOf(BoostKind kind) const { return Kind == kind; }

    // Kind, id and direction decide.
    friend bool operator==(const BoostInfo& a, const BoostInfo& b) {
        return a.Kind == b.Kind && a.Id == b.Id && a.Direction == b.Direction;
    }
};

inline BoostInfo BoltInfo(int id, bool isCombo) { return {.Kind = BoostKind::Bolt, .IsCombo = isCombo, .Id = id}; }
inline BoostInfo BombInfo(int id, bool fromBolt) { return {.Kind = BoostKind::Bomb, .FromBolt = fromBolt, .Id = id}; }
inline BoostInfo DirectionalBoosterInfo(int id, CardinalDirections direction) {
    return {.Kind = BoostKind::DirectionalBooster, .Direction = direction, .Id = id};
}
inline BoostInfo FireWorksInfo(int id) { return {.Kind = BoostKind::FireWorks, .Id = id}; }
inline BoostInfo LineBreakerInfo(int id, CardinalDirections direction, Coords originCoords) {
    return {.Kind = BoostKind::LineBreaker, .Direction = direction, .OriginCoords = originCoords, .Id = id};
}
inline BoostInfo PropellerInfo(int id) { return {.Kind = BoostKind::Propeller, .Id = id}; }
inline BoostInfo SkunkHitInfo(int id) { return {.Kind = BoostKind::SkunkHit, .Id = id}; }
inline BoostInfo TukTukInfo(int id, CardinalDirections direction) {
    return {.Kind = BoostKind::TukTuk, .Direction = direction, .Id = id};
}
inline BoostInfo WhirlpoolInfo(int id) { return {.Kind = BoostKind::Whirlpool, .Id = id}; }

}  // namespace Zelk
