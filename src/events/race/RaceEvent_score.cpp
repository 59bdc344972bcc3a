#include "events/race/RaceEvent.h"

#include "player/IPlayerManager.h"

namespace Zelk {

void RaceEvent::AddScore(int score, bool append) {
    _isLastScoreAppend = append;
    if (!IsLaunched()) return;
    const int before = State->Score;
    SetScore(before + std::min(score, Stage().ScoreGoal() - before));
    State->LastAddedScoreDeltaToShow += std::max(0, State->Score - before);
}

void RaceEvent::SetScore(int score) {
    if (!IsLaunched()) return;
    State->Score = std::min(score, Stage().ScoreGoal());
    DropScoreThatCameLate();
}

// Once the race is over, only what the server has confirmed counts.
void RaceEvent::DropScoreThatCameLate() {
    if (!IsEventActive()) State->Score = State->CurrentSubmittedScore;
}

void RaceEvent::CacheToPenalizableScore() {
    if (_type != RaceEventType::Streak || !IsLaunched() || State->Score >= Stage().ScoreGoal()) return;
    if (State->PenalizedScore == 0) State->PenalizedScore = State->Score;
    SetScore(0);
}

void RaceEvent::RestorePenalizableScore() {
    if (State && State->PenalizedScore > 0) SetScore(std::exchange(State->PenalizedScore, 0));
}

void RaceEvent::ForfeitPenalizableScore() {
    if (!State || State->PenalizedScore < 1) return;
    State->Score = State->PenalizedScore = 0;
    _shouldSubmitScore = true;
    PlayerManager().Save();
}

bool RaceEvent::ResetScore() {
    if (_type != RaceEventType::Streak || !IsLaunched() || State->Score >= Stage().ScoreGoal()) return false;
    SetScore(0);
    return true;
}

int RaceEvent::ScoreAtStake() const {
    const bool isAtStake = _type == RaceEventType::Streak && IsEventActive() && !IsFinished();
    return isAtStake ? State->Score + State->PenalizedScore : 0;
}

MultiplierInfo RaceEvent::GetMultiplierInfo(bool includeCurrentAttempt) const {
    return {Joined() && Streak().IsActive(), Streak().LowestMultiplier(), Streak().Multiplier(includeCurrentAttempt)};
}

}  // namespace Zelk
