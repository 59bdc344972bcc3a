#include "match3/rules/SuperBoostMeter.h"

#include <algorithm>

namespace Zelk {

bool SuperBoostMeter::Unregister(int tileId) { return std::erase(_superBoostTiles, tileId) > 0; }

float SuperBoostMeter::Add(const ActionTryIncrementSuperBoost& used) {
    if (used.Hit && used.Hit->DamageSource != DamageSource::None &&
        !HasAny(used.Hit->DamageSource, DamageSource::AddsToSuperBoost))
        return 0;
    const bool isFirstOwn = Unregister(used.First.TileId), isSecondOwn = Unregister(used.Second.TileId);
    if (isFirstOwn || isSecondOwn) return 0;
    const auto amountOf = [&](TileSpeciality first, TileSpeciality second) {
        const auto pair = std::find_if(_pairs.begin(), _pairs.end(),
                                       [&](const Pair& one) { return one.First == first && one.Second == second; });
        return pair == _pairs.end() ? 0 : pair->ProgressAmount;
    };
    const float amount = amountOf(used.First.Speciality, used.Second.Speciality);
    return Add(amount > 0 ? amount : amountOf(used.Second.Speciality, used.First.Speciality));
}

float SuperBoostMeter::Add(float amount) {
    if (_progress >= 1) return 0;
    const float before = _progress;
    _progress += amount;
    if (_progress >= ProgressReachedThreshold) _progress = 1;
    return _progress - before;
}

}  // namespace Zelk
