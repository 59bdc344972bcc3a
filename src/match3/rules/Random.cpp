/*
 * Produces the repeatable random sequence of a turn: each draw replaces the four words, and the
 * same words give the same draws again.
 */
#include "match3/rules/Random.h"

#include <random>

namespace Zelk {

std::string NetRandomGenerationValues::ToString() const {
    return std::to_string(MX) + ", " + std::to_string(MY) + ", " + std::to_string(MZ) + ", " + std::to_string(MW);
}

uint32_t XorShiftRandom::NextUInt32() {
    uint32_t t = _words.MX ^ (_words.MX << 11);
    t ^= t >> 8;
    // The three newer words move up and the new one takes the last place, which is also the
    // result.
    _words = {_words.MY, _words.MZ, _words.MW, _words.MW ^ (_words.MW >> 19) ^ t};
    return _words.MW;
}

float XorShiftRandom::NextSingle() {
    for (;;) {
        // The double is below 1, yet 0.9999999995 becomes 1 as a float.
        const auto single = static_cast<float>(NextDouble());
        if (single != 1) return single;
    }
}

void RandomSystem::Reset(uint32_t seed) {
    // The drawn seed is stored, so Seed() tells the one really in use.
    if (seed == 0) seed = std::random_device{}() % 999999999;
    _seed = seed;
    _generator = XorShiftRandom(seed);
}

std::string RandomSystem::SeedToString() const {
    return "Seed: " + std::to_string(_seed) + "\nSeed values: " + GetRandomGenerationValues().ToString();
}

}  // namespace Zelk
