#pragma once

#include "events/core/level/GameEventMatch3Manager.h"

namespace Zelk {

// A competition's part in a level: power-ups that go off are its points. From the first move on the run that is not
// submitted is parked; a win gives it back with the level's points, a loss wipes it.
class CompetitionGameEventMatch3Manager : public GameEventMatch3Manager {
public:
    void MakeScoresPenalizable() override;
    void AddLosses(std::vector<LevelLoss>& losses) const override;
    void HandleDebugWin() override { AddGameEventScore(10); }
    void RestorePenalizableScore() override;
    void ProcessOnLevelWin() override;
    void ProcessOnLevelLose() override;
    void ProcessOnExit(bool wasStarted) override;
    void SubmitScore(int score, bool append) override;

protected:
    void SetupBoard(BoardSetup& board, int plannedScore) override;
    int ScoreOf(const DestroyedTiles& destroyed) const override;
    int PointsAtStake() const override { return CollectedScores() + RunAtStake(); }
    std::string StreakSprite() const override;

private:
    int RunAtStake() const;
};

}  // namespace Zelk
