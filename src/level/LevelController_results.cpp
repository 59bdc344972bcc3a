#include "level/LevelController.h"

#include "core/BDebug.h"
#include "level/LevelMessages.h"
#include "player/Player.h"

// What an attempt brings and costs. Booked before anything is shown of it, so that nothing is lost with the game.
namespace Zelk {

void LevelController::OnLevelResultPredicted(LevelOutcome outcome) {
    if (std::exchange(_resultReceived, true)) return;
    if (outcome == LevelOutcome::Win) {
        BookWin();
    } else {
        BookLoss(outcome);
    }
    _messages->TriggerEvent(LevelFinishedEvent{_level->LevelUid(), outcome});
    SaveLevelData(outcome);
    _playerManager->ForceSave();
}

void LevelController::OnWon() { OnLevelResultPredicted(LevelOutcome::Win); }

void LevelController::BookWin() {
    auto location = CurrentLocation();
    const int stage = _level->State->Stage;
    _level->WinLevel(*location);
    _nextStageReached = _level->State->Stage > stage;
    location->IncWins();
    const auto player = _playerManager->Player();
    player->IncCurrentWinStreak();
    player->TryIncrementFirstTryWinsCount();
    player->ResetLossStreak();

    Transaction reward;
    reward.Earn(_level->RewardsDictionary).AddTag(TransactionTag::LevelReward);
    reward.SetAnalyticsData("level", _level->LevelUid(), std::to_string(stage));
    _walletManager->MakeTransaction(reward);
    ReturnLife();
}

void LevelController::BookLoss(LevelOutcome outcome) {
    const bool isStarted = Game().IsStarted();
    if (outcome == LevelOutcome::ShuffleFailed) {
        ReturnLife();  // it was not the player's fault
    } else if (isStarted) {
        CurrentLocation()->IncLoses();
        _playerManager->Player()->ResetWinStreak();
        _playerManager->Player()->IncLossStreak();
    }
    if (isStarted) _level->LoseLevel();
}

void LevelController::ReturnLife() {
    if (!std::exchange(_hasSpentLife, false)) return;
    _livesManager->AddLife({.Count = 1, .Hidden = true, .IsIgnoreCap = _hadMoreThanMaxLives});
}

void LevelController::SaveLevelData(LevelOutcome outcome) {
    LastLevelPlayedData data;
    data.AnimationsBaseLevelUid = data.LastPlayedMarkerUid = data.LevelUid = _level->LevelUid();
    data.LevelStage = _level->State->Stage;
    data.ProgressUpdate = _nextStageReached;
    data.LevelOutcome = outcome;
    data.Location = _playerManager->CurrentLocationUid();
    data.LevelNum = _level->Config->ReportingLevelNum;
    _profile->SetLastLevelPlayedData(data);
}

}  // namespace Zelk
