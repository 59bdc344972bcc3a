#pragma once

#include "engine/Math.h"

#include <concepts>
#include <utility>

namespace engine {

// What a tween moves, between the value that it reads when it begins and the one that it was given.
class TweenMotion {
public:
    virtual ~TweenMotion() = default;
    virtual void Begin(bool relative) = 0;
    virtual void Apply(float share) = 0;       // 0 … 1, and beyond for eases that swing
    virtual void Stop() {}                     // killed half-way
    virtual int PointsReached() { return 0; }  // of a path
};

namespace detail {

template <class T>
T Between(const T& from, const T& to, float share) {
    if constexpr (std::integral<T>) {
        return T(std::llround(double(from) + (double(to) - double(from)) * share));
    } else {
        return from + (to - from) * share;
    }
}

inline float Whole(float value) { return std::round(value); }
inline Vec2 Whole(Vec2 v) { return {std::round(v.x), std::round(v.y)}; }
inline Vec3 Whole(Vec3 v) { return {std::round(v.x), std::round(v.y), std::round(v.z)}; }
template <class T>
T Whole(const T& value) {
    return value;
}

}  // namespace detail

template <class T, class Get, class Set>
class ValueMotion final : public TweenMotion {
public:
    ValueMotion(Get get, Set set, T to) : _get(std::move(get)), _set(std::move(set)), _to(to) {}

    void Begin(bool relative) override {
        _from = _get();
        if (relative) _to = _from + _to;
    }
    void Apply(float share) override {  // at the end the goal itself, whatever the sums say
        _set(share == 1 ? _to : detail::Between(_from, _to, share));
    }

private:
    Get _get;
    Set _set;
    T _from{}, _to;
};

}  // namespace engine
