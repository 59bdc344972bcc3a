#pragma once

#include "match3/rules/HitWaitParams.h"
#include "match3/rules/Match.h"

namespace Zelk {

// What a hit does besides its damage; such a hit spares the tile of its cell.
ENUM_OF(uint8_t, AdditionalEffect, None, RowClearer, ColumnClearer, SquareClearer)

// One blow, on a cell or on a tile wherever it stands. The cell may still be open: skunks, propellers and fireworks
// choose when they land. Never changed once it is made.
//
// Lists that several hits share live with the Turn and are named by their number there; -1 is none.
struct Hit {
    static constexpr int NeverFiltered = -1;

    SmallCoords Target = Zelk::Coords::OutOfGrid;
    int TargetTileId = Tile::NoId;  // a hit on this tile instead of a cell
    SmallCoords Coords = Zelk::Coords::Zero;
    SmallCoords SourceCoords = Zelk::Coords::Zero;
    Zelk::DamageSource DamageSource = Zelk::DamageSource::None;
    Zelk::DamageSource PreviousDamageSource = Zelk::DamageSource::None;
    Zelk::BoostInfo BoostInfo;
    TileKinds SourceKind = TileKinds::None;
    Zelk::AdditionalEffect AdditionalEffect = Zelk::AdditionalEffect::None;
    bool HasMatchSet = false;
    int16_t ImmuneTiles = -1;
    int16_t MatchIds = -1;
    int16_t BusyWait = 0;
    int HitSourceUid = NeverFiltered;
    int HitDistance = 0;
    int OptionalWaitLink = 0;
    int HitId = 0;  // given by the queue that takes the hit, in order

    bool HasTarget() const { return Zelk::Coords(Target) != Zelk::Coords::OutOfGrid; }
    bool CanApplyDamageToTile() const { return AdditionalEffect == Zelk::AdditionalEffect::None; }
    HitWaitParams GetHitParams() const {
        return {Coords,   SourceCoords, DamageSource, BoostInfo,  OptionalWaitLink,
                MatchIds, HasMatchSet,  HitSourceUid, HitDistance};
    }

    // Whether two hits are one: a queue takes only the first of them for the same step.
    friend bool operator==(const Hit& a, const Hit& b) {
        return a.Target == b.Target && a.TargetTileId == b.TargetTileId && a.BusyWait == b.BusyWait &&
               a.DamageSource == b.DamageSource && a.BoostInfo == b.BoostInfo && a.ImmuneTiles == b.ImmuneTiles &&
               a.HitSourceUid == b.HitSourceUid;
    }
};

// A hit on a cell, the usual sort.
inline Hit CellHit(Coords target, DamageSource damageSource, int busyWait) {
    return {
        .Target = target, .Coords = target, .DamageSource = damageSource, .BusyWait = static_cast<int16_t>(busyWait)};
}

// What the death of a tile does to the cells beside it: nothing when it survives the blow or the shape is empty.
FixedList<Hit, 4> GetAdjacentHits(const Hit& hit, const Tile& sourceTile, const Grid& grid, CardinalDirections shape,
                                  int hitSourceUid);

}  // namespace Zelk
