#include "events/race/RaceEvent.h"

#include "player/IPlayerManager.h"

namespace Zelk {

void RaceEvent::AddScore(int score, bool append) {
    _isLastScoreAppend = append;
    if (!IsLaunched()) return;
    const int before = _state->Score;
    SetScore(before + std::min(score, Stage().ScoreGoal() - before));
    _state->LastAddedScoreDeltaToShow += std::max(0, _state->Score - before);
}

void RaceEvent::SetScore(int score) {
    if (!IsLaunched()) return;
    _state->Score = std::min(score, Stage().ScoreGoal());
    DropScoreThatCameLate();
}

// Once the race is over, only what the server has confirmed counts.
void RaceEvent::DropScoreThatCameLate() {
    if (!IsEventActive()) _state->Score = _state->CurrentSubmittedScore;
}

void RaceEvent::CacheToPenalizableScore() {
    if (_type != RaceEventType::Streak || !IsLaunched() || _state->Score >= Stage().ScoreGoal()) return;
    if (_state->PenalizedScore == 0) _state->PenalizedScore = _state->Score;
    SetScore(0);
}

void RaceEvent::RestorePenalizableScore() {
    if (_state && _state->PenalizedScore > 0) SetScore(std::exchange(_state->PenalizedScore, 0));
}

void RaceEvent::ForfeitPenalizableScore() {
    if (!_state || _state->PenalizedScore < 1) return;
    _state->Score = _state->PenalizedScore = 0;
    _shouldSubmitScore = true;
    PlayerManager().Save();
}

bool RaceEvent::ResetScore() {
    if (_type != RaceEventType::Streak || !IsLaunched() || _state->Score >= Stage().ScoreGoal()) return false;
    SetScore(0);
    return true;
}

int RaceEvent::ScoreAtStake() const {
    const bool isAtStake = _type == RaceEventType::Streak && IsEventActive() && !IsFinished();
    return isAtStake ? _state->Score + _state->PenalizedScore : 0;
}

MultiplierInfo RaceEvent::GetMultiplierInfo(bool includeCurrentAttempt) const {
    return {Joined() && Streak().IsActive(), Streak().LowestMultiplier(), Streak().Multiplier(includeCurrentAttempt)};
}

}  // namespace Zelk
