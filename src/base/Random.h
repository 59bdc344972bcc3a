#pragma once

#include <cstdint>
#include <random>

namespace base {

// Random numbers for everything but the rules of the match, which keep their own: the same seed gives the same
// numbers everywhere.
class Random {
public:
    explicit Random(uint64_t seed = std::random_device{}()) : _state(seed) {}

    uint32_t Next() {
        uint64_t z = (_state += 0x9E3779B97F4A7C15ull);
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
        return uint32_t((z ^ (z >> 31)) >> 32);
    }
    // from <= result < to; from where the range is empty.
    int Range(int from, int to) {
        if (to <= from) return from;
        return int(from + int64_t(uint64_t(Next()) * uint64_t(int64_t(to) - from) >> 32));
    }
    // Both ends may come.
    float Range(float from, float to) { return from + (to - from) * (float(Next()) / 4294967295.0f); }
    bool Chance(float share) { return Range(0.0f, 1.0f) < share; }

    // For whatever needs no seed of its own; main thread only.
    static Random& Shared() {
        static Random shared;
        return shared;
    }

private:
    uint64_t _state;
};

}  // namespace base
