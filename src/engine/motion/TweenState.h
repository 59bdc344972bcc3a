#pragma once

#include "engine/motion/Tween.h"

namespace engine {

// One running tween. Its memory is used again, so handles compare the number of its life.
struct TweenState {
    unsigned life = 0;
    bool isAlive = false;

    base::Ref<const base::Object> owner;
    bool isOwned = false;
    std::unique_ptr<TweenMotion> motion;  // none: a sequence, or only time

    Curve ease;
    float duration = 0, delay = 0;
    int loops = 1;
    bool yoyo = false, relative = false, realTime = false, paused = false;

    uint64_t born = 0;  // the frame
    double time = 0;    // since then
    bool hasBegun = false;
    int rounds = 0, points = 0;  // behind it

    base::Event<> started, stepped, completed, ended;
    base::Event<int> reached;

    // In a sequence: what it consists of, in the order of time, and where this stands in the one above.
    TweenState *parent = nullptr, *first = nullptr, *last = nullptr, *next = nullptr, *previous = nullptr;
    double at = 0, lastAt = 0;
    double position = 0;  // that the parts have been brought to
    bool isOver = false;

    bool IsOnWayBack() const { return yoyo && rounds % 2 == 1; }
    bool IsGone() const { return isOwned && !owner; }
    // Its own, or that of one of its components.
    bool IsOf(const base::Object& target) const;
    double RoundsLength() const { return double(duration) * std::max(loops, 1); }
};

}  // namespace engine
