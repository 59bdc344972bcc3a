#pragma once

#include "config/tables/ScoreMultipliers.h"

#include <algorithm>

namespace Zelk {

// Wins in a row, over any row with ScoreMultiplier and IsDoubleScoreStreakEnabled and any saved state with
// MultiplierStreak, MultiplierStreakCached and FailedAttempts. A level counts as lost from its first move until it is
// won, so closing the game breaks the streak too. Make one where it is needed; the state may be null.
template <class Row, class State>
class WinStreak {
public:
    WinStreak(const Row& row, State* state) : _row(row), _state(state) {}

    bool IsActive() const { return _state && _row.IsDoubleScoreStreakEnabled && !_row.ScoreMultiplier.empty(); }
    // With the current attempt: as it was before that attempt's first move.
    int Multiplier(bool includeCurrentAttempt) const {
        if (!_state) return 1;
        return At(includeCurrentAttempt ? _state->MultiplierStreakCached : _state->MultiplierStreak);
    }
    int MultiplierAfterWin() const { return _state ? At(_state->MultiplierStreak + 1) : 1; }  // before an attempt
    int PreviousMultiplier() const { return _state ? At(_state->MultiplierStreak - 1) : 1; }
    int LowestMultiplier() const { return _state ? At(-1) : 1; }

    void IncrementFailedAttempt() const {
        if (!_state) return;
        _state->MultiplierStreakCached = std::exchange(_state->MultiplierStreak, 0);
        _state->FailedAttempts++;
    }
    void DecrementFailedAttempt() const {
        if (!_state) return;
        _state->MultiplierStreak = ++_state->MultiplierStreakCached;
        _state->FailedAttempts = std::max(0, _state->FailedAttempts - 1);
    }
    // Neither won nor lost: the streak is as it was before.
    void TakeBackAttempt() const {
        if (!_state) return;
        _state->MultiplierStreak = _state->MultiplierStreakCached;
        _state->FailedAttempts = std::max(0, _state->FailedAttempts - 1);
    }

private:
    int At(int wins) const { return GetScoreMultiplier(wins, _row.ScoreMultiplier); }

    const Row& _row;
    State* _state;
};

}  // namespace Zelk
