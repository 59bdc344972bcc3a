#pragma once

#include "match3/rules/BoostInfo.h"
#include "match3/rules/TileVocabulary.h"

#include <optional>

namespace Zelk {

// What a recorded action keeps of the hit behind it: what the screen has to wait for before the action may show.
struct HitWaitParams {
    static constexpr int NoSource = -1;

    SmallCoords Coords = Zelk::Coords::Zero;
    SmallCoords SourceCoords = Zelk::Coords::Zero;
    Zelk::DamageSource DamageSource = Zelk::DamageSource::None;
    Zelk::BoostInfo BoostInfo;
    int OptionalWaitLink = 0;  // the id of a link that lets the action go; 0: none
    int16_t MatchIds = -1;     // the list of tile ids in the turn record, of the match behind the hit; -1: none
    bool HasMatchSet = false;  // the hit came with the colours matched together in its step
    int HitSourceUid = 0;
    int HitDistance = 0;

    int GetAdditionalSaltValue() const {
        if (!BoostInfo.IsOf(BoostKind::LineBreaker)) return 0;
        return DamageSource == Zelk::DamageSource::LineBreakerArrowHor ? BoostInfo.OriginCoords.x
                                                                       : BoostInfo.OriginCoords.y;
    }
};

// Much of what happens on the board has no hit behind it.
using OptionalHit = std::optional<HitWaitParams>;

}  // namespace Zelk
