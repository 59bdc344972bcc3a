#pragma once

#include "match3/rules/Coords.h"
#include "match3/rules/TileVocabulary.h"

#include <optional>

namespace Zelk {

// By which a source that has already hit a tile in this turn is known. One without coordinates equals one with any, so
// equality is not transitive: search in order of insertion, never by hash.
struct HitIdentifier {
    Zelk::DamageSource DamageSource = Zelk::DamageSource::None;
    int HitSourceUid = 0;
    int TileId = 0;
    std::optional<SmallCoords> TargetCoords;

    friend bool operator==(const HitIdentifier& a, const HitIdentifier& b) {
        return a.DamageSource == b.DamageSource && a.HitSourceUid == b.HitSourceUid && a.TileId == b.TileId &&
               (!a.TargetCoords || !b.TargetCoords || *a.TargetCoords == *b.TargetCoords);
    }
};

}  // namespace Zelk
