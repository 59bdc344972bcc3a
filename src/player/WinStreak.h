#pragma once

#include "config/tables/ScoreMultipliers.h"

#include <algorithm>

namespace Zelk {

// Wins in a row, over any saved state with MultiplierStreak, MultiplierStreakCached and a count of failed attempts. A
// level counts as lost from its first move until it is won, so closing the game breaks the streak too. Make one where
// it is needed; the state may be null.
template <class State, int State::* FailedAttempts = &State::FailedAttempts>
class WinStreak {
public:
    // Without multipliers wins in a row bring nothing more.
    WinStreak(ScoreMultipliers multipliers, State* state) : _multipliers(std::move(multipliers)), _state(state) {}

    bool IsActive() const { return _state && !_multipliers.empty(); }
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
        (_state->*FailedAttempts)++;
    }
    void DecrementFailedAttempt() const {
        TakeBackAttempt();
        AddWin();
    }
    // Neither won nor lost: the streak is as it was before.
    void TakeBackAttempt() const {
        if (!_state) return;
        _state->MultiplierStreak = _state->MultiplierStreakCached;
        _state->*FailedAttempts = std::max(0, _state->*FailedAttempts - 1);
    }
    void AddWin() const {  // outside of an attempt
        if (_state) _state->MultiplierStreakCached = ++_state->MultiplierStreak;
    }

private:
    int At(int wins) const { return GetScoreMultiplier(wins, _multipliers); }

    ScoreMultipliers _multipliers;
    State* _state;
};

}  // namespace Zelk
