#pragma once

#include "match3/rules/actions/MatchActions.h"

#include <vector>

namespace Zelk {

// Fills when specials are combined. A full one lets the player use the super boost.
class SuperBoostMeter {
public:
    static constexpr float ProgressReachedThreshold = 0.98f;

    // How much a pair fills, whichever comes first; where both orders are listed, the one that was played counts.
    struct Pair {
        TileSpeciality First, Second;
        float ProgressAmount;
    };
    explicit SuperBoostMeter(std::vector<Pair> pairs = {}) : _pairs(std::move(pairs)) {}

    float Progress() const { return _progress; }
    bool AllowedToUse() const { return _progress >= 1; }

    // By how much a recorded combination has filled it. The super boost's own tile fills nothing.
    float Add(const ActionTryIncrementSuperBoost& used);
    float Add(float amount);
    // Used, or a new level.
    void Reset() { _progress = 0; }
    void RegisterSuperBoostTile(int tileId) { _superBoostTiles.push_back(tileId); }

private:
    bool Unregister(int tileId);

    std::vector<Pair> _pairs;
    std::vector<int> _superBoostTiles;
    float _progress = 0;
};

}  // namespace Zelk
