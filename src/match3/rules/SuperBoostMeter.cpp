/*
 * Turns a recorded combination of specials into progress of the meter. The hit behind it is
 * checked first, then whether a tile came from the super boost itself, and last the amount is
 * looked up in the pairs and added.
 */
#include "match3/rules/SuperBoostMeter.h"

#include <algorithm>

namespace Zelk {

bool SuperBoostMeter::IsTileCreatedBySuperBoost(int tileId) const {
    return std::ranges::count(_superBoostTiles, tileId) > 0;
}

bool SuperBoostMeter::Unregister(int tileId) { return std::erase(_superBoostTiles, tileId) > 0; }

bool SuperBoostMeter::Counts(const ActionTryIncrementSuperBoost& used) {
    return !used.Hit || used.Hit->DamageSource == DamageSource::None ||
           HasAny(used.Hit->DamageSource, DamageSource::AddsToSuperBoost);
}

float SuperBoostMeter::Add(const ActionTryIncrementSuperBoost& used) {
    if (!Counts(used)) return 0;
    // Both are unregistered before the test, since a short circuit would leave the second id in
    // the list. A combination that does not count returns earlier and leaves both registered.
    const bool isFirstOwn = Unregister(used.First.TileId), isSecondOwn = Unregister(used.Second.TileId);
    return isFirstOwn || isSecondOwn ? 0 : Add(AmountOf(used));
}

float SuperBoostMeter::AmountOf(const ActionTryIncrementSuperBoost& used) const {
    const TileSpeciality first = used.First.Speciality, second = used.Second.Speciality;
    // The whole list is searched in the order played before the reverse order is tried. A pair
    // that is not listed fills nothing.
    for (const auto& [one, other] : {std::pair(first, second), std::pair(second, first)})
        for (const Pair& pair : _pairs)
            if (pair.First == one && pair.Second == other) return pair.ProgressAmount;
    return 0;
}

float SuperBoostMeter::Add(float amount) {
    if (_progress >= 1) return 0;
    const float before = _progress;
    _progress += amount;
    // Closes the last gap: 0.9 plus 0.09 passes the threshold and becomes 1, and the returned
    // difference includes that jump. A negative amount lowers a meter that is not full.
    if (_progress >= ProgressReachedThreshold) _progress = 1;
    return _progress - before;
}

}  // namespace Zelk
