#pragma once

#include "match3/rules/GameSimulation.h"

#include <vector>

namespace Zelk {

// Fills when specials are combined. A full one lets the player use the super boost.
class SuperBoostMeter {
public:
    static constexpr float ProgressReachedThreshold = 0.98f;
    static constexpr float FillSpeed = 0.5f;  // of the bar, a second

    // How much a pair fills, whichever comes first; where both orders are listed, the one that was played counts.
    struct Pair {
        TileSpeciality First, Second;
        float ProgressAmount;
    };
    explicit SuperBoostMeter(std::vector<Pair> pairs = {}) : _pairs(std::move(pairs)) {}

    float Progress() const { return _progress; }
    bool AllowedToUse() const { return _progress >= 1; }

    // Specials that a match or the end of the level sets off do not.
    static bool Counts(const ActionTryIncrementSuperBoost& used);
    // By how much a recorded combination has filled it. The super boost's own tile fills nothing.
    float Add(const ActionTryIncrementSuperBoost& used);
    float Add(float amount);
    // To that value, as a tutorial wants it; a full meter stays full.
    float UpdateProgress(float value) { return Add(value - _progress); }
    // Used, or a new level.
    void Reset() { _progress = 0; }
    void RegisterSuperBoostTile(int tileId) { _superBoostTiles.push_back(tileId); }
    bool IsTileCreatedBySuperBoost(int tileId) const;

private:
    bool Unregister(int tileId);
    float AmountOf(const ActionTryIncrementSuperBoost& used) const;

    std::vector<Pair> _pairs;
    std::vector<int> _superBoostTiles;
    float _progress = 0;
};

}  // namespace Zelk
