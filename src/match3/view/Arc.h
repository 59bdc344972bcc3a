#pragma once

#include "engine/Math.h"

namespace Zelk {

// A way from one place to another that bends to the left, or with a negative bend to the right. At 1 it is as far out
// as half a circle.
struct Arc {
    engine::Vec2 from, to;
    float bend = 0;

    engine::Vec2 At(float share) const {
        const engine::Vec2 way = to - from, left{-way.y, way.x};
        return from + way * share + left * (2 * bend * share * (1 - share));
    }

    // The same, but no further out than one cell if it would leave that room.
    Arc KeptWithin(const engine::Rect& room) const {
        const float length = (to - from).Length();
        if (length == 0) return {from, to};
        for (const float share : {0.25f, 0.5f, 0.75f})
            if (!room.Contains(At(share))) return {from, to, std::copysign(std::min(2 / length, std::abs(bend)), bend)};
        return *this;
    }
};

}  // namespace Zelk
