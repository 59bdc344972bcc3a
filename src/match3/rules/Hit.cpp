/*
 * Turns a hit that kills its tile into one hit for each existing cell beside it, in the directions
 * of the shape. The new hits take over the colour of the first but carry the source uid given by
 * the caller.
 */
#include "match3/rules/Hit.h"

namespace Zelk {

FixedList<Hit, 4> GetAdjacentHits(const Hit& hit, const Tile& sourceTile, const Grid& grid, CardinalDirections shape,
                                  int hitSourceUid) {
    FixedList<Hit, 4> hits;
    if (shape == CardinalDirections::None || !MatchHelper::WillTileDieIfHit(sourceTile)) return hits;
    // Damage from removing a colour stays recognisable as coming from a boost.
    const DamageSource source =
        hit.DamageSource == DamageSource::RemoveColorTiles ? DamageSource::AdjacentFromBoost : DamageSource::Adjacent;
    for (const CardinalDirections direction : CardinalDirectionsHelper::SplitIntoSingleDirections(shape)) {
        const Coords beside = CardinalDirectionsHelper::GoSingleCardinalDirection(hit.Target, direction);
        if (!grid.Contains(beside)) continue;
        Hit adjacent = CellHit(beside, source, 1);
        adjacent.SourceKind = hit.SourceKind;
        adjacent.HitSourceUid = hitSourceUid;
        hits.Add(adjacent);
    }
    return hits;
}

}  // namespace Zelk
