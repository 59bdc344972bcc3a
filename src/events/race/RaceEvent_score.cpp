/*
 * Adds, parks, restores and drops a race's score. While the event is active, a new score is capped
 * at the stage's goal; afterwards the late check chooses between the local score and the submitted
 * one. A streak race can park its score in PenalizedScore, from where it is either restored or
 * forfeited.
 */
#include "events/race/RaceEvent.h"

#include "player/IPlayerManager.h"

namespace Zelk {

void RaceEvent::AddScore(int score, bool append) {
    _isLastScoreAppend = append;
    if (!IsLaunched()) return;
    const int before = State->Score;
    // Caps the points before adding them, so that the sum cannot overflow where the goal is
    // INT_MAX. With a goal of 10 and 8 points so far, 5 more add 2.
    SetScore(before + std::min(score, Stage().ScoreGoal() - before));
    State->LastAddedScoreDeltaToShow += std::max(0, State->Score - before);
}

void RaceEvent::SetScore(int score) {
    if (!IsLaunched()) return;
    if (IsEventActive()) State->Score = std::min(score, Stage().ScoreGoal());
    DropScoreThatCameLate();
}

// When the time is up, what was won offline until then still counts, unless the server has said how the race has ended.
bool RaceEvent::TakesLateScore() const {
    return Joined() && GetTimeLeft() <= 0 && !_remote.IsFinal && State->CurrentSubmittedScore < Stage().ScoreGoal() &&
           !OpponentsWonEvent();
}

// Once the race is decided, only what the server has confirmed counts.
void RaceEvent::DropScoreThatCameLate() {
    if (IsEventActive()) return;
    State->Score = std::max(TakesLateScore() ? State->Score : 0, State->CurrentSubmittedScore);
}

void RaceEvent::CacheToPenalizableScore() {
    if (_type != RaceEventType::Streak || !IsLaunched() || State->Score >= Stage().ScoreGoal()) return;
    // A second call keeps the amount that was parked first, as the score is 0 by then.
    if (State->PenalizedScore == 0) State->PenalizedScore = State->Score;
    SetScore(0);
}

void RaceEvent::RestorePenalizableScore() {
    if (!IsLaunched() || State->PenalizedScore < 1) return;
    // Written directly, because SetScore takes no new score once the event is inactive. The late
    // check then decides whether it still counts.
    State->Score = std::exchange(State->PenalizedScore, 0);
    DropScoreThatCameLate();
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
