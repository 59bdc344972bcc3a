#pragma once

#include "base/Enum.h"

#include <cstdint>
#include <string>
#include <utility>

namespace Zelk {

// The four words of a generator: whoever stores them can play a turn again.
struct NetRandomGenerationValues {
    uint32_t MX = 0, MY = 0, MZ = 0, MW = 0;

    std::string ToString() const;
    friend bool operator==(const NetRandomGenerationValues&, const NetRandomGenerationValues&) = default;
};

// xorshift128 over four words.
class XorShiftRandom {
public:
    explicit XorShiftRandom(uint32_t seed = 1) : _words{seed, 362436069, 0, 88675123} {}

    uint32_t NextUInt32();
    double NextDouble() { return (NextUInt32() & 0x7FFFFFFF) * (1.0 / 2147483648.0); }
    // In [minValue, maxValue); one draw even where only one value is possible.
    int Next(int minValue, int maxValue) { return minValue + static_cast<int>(NextDouble() * (maxValue - minValue)); }
    // In [0, 1): draws again where rounding to a float gives 1.
    float NextSingle();

    NetRandomGenerationValues GetRandomGenerationValues() const { return _words; }
    void SetRandomGenerationValues(const NetRandomGenerationValues& values) { _words = values; }

private:
    NetRandomGenerationValues _words;
};

// The one source of every random choice of a turn. It is a value: a trial works on a copy, or puts the words back.
// How many draws a rule takes is part of the rule.
class RandomSystem {
public:
    // Seed 0 stands for one that nobody knows beforehand.
    explicit RandomSystem(uint32_t seed = 0) { Reset(seed); }
    void Reset(uint32_t seed);
    uint32_t Seed() const { return _seed; }

    int Next(int to) { return _generator.Next(0, to); }
    int Next(int from, int to) { return _generator.Next(from, to); }
    float Next(float to) { return _generator.NextSingle() * to; }
    float Range(float from, float to) { return from + (to - from) * _generator.NextSingle(); }
    // 0.00, 0.01, ... 1.00, both ends included.
    float Next() { return static_cast<float>(_generator.Next(0, 101)) / 100; }

    NetRandomGenerationValues GetRandomGenerationValues() const { return _generator.GetRandomGenerationValues(); }
    void SetRandomGenerationValues(const NetRandomGenerationValues& values) {
        _generator.SetRandomGenerationValues(values);
    }
    std::string SeedToString() const;
    // For choices that must not cost this generator a draw, and are still the same whenever the turn is played.
    RandomSystem Aside() const { return RandomSystem(GetRandomGenerationValues().MW | 1); }

    // One of n places, or -1 without a draw when there are none.
    int PlaceIn(int n) { return n > 0 ? Next(n) : -1; }

    // Swaps every place with any place, by float draws.
    template <class List>
    void DeterministicShuffle(List& list, int count) {
        for (int i = 0; i < count; ++i) std::swap(list[i], list[static_cast<int>(Range(0, static_cast<float>(count)))]);
    }
    // The same by integer draws: another order from the same words, so each caller keeps to its own.
    template <class List>
    void ShuffleRandomSystem(List& list, int count) {
        for (int i = 0; i < count; ++i) std::swap(list[i], list[Next(count)]);
    }

private:
    uint32_t _seed = 0;
    XorShiftRandom _generator;
};

}  // namespace Zelk
