#include "level/LevelController.h"
#include "level/UnfinishedAttempt.h"
#include "player/ILocationManager.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "player/wallet/WalletCurrencies.h"

// What an attempt brings and costs. Booked before anything is shown of it, so that nothing is lost with the game.
namespace Zelk {

// The board still plays. A win is the player's from now on, whatever happens to the game, and so is all that a board
// without any move has cost. A loss may yet be averted.
void LevelController::OnResultKnown(LevelOutcome outcome) {
    if (outcome == LevelOutcome::Win || outcome == LevelOutcome::ShuffleFailed) OnLevelResultPredicted(outcome);
}

void LevelController::OnLevelResultPredicted(LevelOutcome outcome) {
    if (std::exchange(_attempt.resultReceived, true)) return;
    base::Hold oneSave = _playerManager->HoldSaves();
    UnfinishedAttempt::Forget(_playerManager->Player()->PlayerDO());
    if (outcome != LevelOutcome::ShuffleFailed)
        UnfinishedAttempt::TakeBoosters(_playerManager->Player()->PlayerDO());  // they are used up
    _events->Tell(&IGameEventMatch3Manager::RestorePenalizableScore);
    outcome == LevelOutcome::Win ? BookWin() : BookLoss(outcome);
    SaveLevelData(outcome);
    TellOfResult(outcome);
    _messages->TriggerEvent(LevelPlayStateChanged{});
    oneSave.LetGo();
    _playerManager->ForceSave();
}

void LevelController::TellOfResult(LevelOutcome outcome) {
    if (outcome == LevelOutcome::Win) {
        Context->Resolve<ILocationManager>()->OnLevelPassed(_level->LevelUid(), _attempt.nextStageReached);
    }
    _messages->TriggerEvent(LevelFinishedEvent{_level->LevelUid(), outcome});
}

void LevelController::BookWin() {
    auto location = _playerManager->CurrentLocation();
    const int stage = _level->State->Stage;
    _level->WinLevel(*location);
    _attempt.nextStageReached = _level->State->Stage > stage;
    if (_level->IsWonderLevel() && _level->State->POIMarkerState == int(POIMarkerStateType::Lock)) {
        _level->State->POIMarkerState = int(POIMarkerStateType::Unlock);
    }
    // A passed level pays no second star, so the scenes can count on how many there are.
    if (location->IsMainProgression() && stage == 0 && _attempt.nextStageReached &&
        location->GetLevelState(_level->LevelUid()) == _level->State) {
        _playerManager->AddStar(1);
        // The counter holds the star back until this has flown to it.
        Context->Resolve<IWalletManager>()->MakeOnlyVisualTransaction(
            Transaction().Earn(WalletResources::HardCurrency, 1).AddTag(TransactionTag::LevelReward));
    }
    location->IncWins();
    BookRewardOfWin();
}

void LevelController::BookRewardOfWin() {
    const auto player = _playerManager->Player();
    player->TryIncrementFirstTryWinsCount();
    player->IncCurrentWinStreak();  // a loss breaks it wherever it happens, so each win counts
    player->ResetLossStreak();

    Transaction reward;
    reward.Earn(_level->RewardsDictionary).AddTag(TransactionTag::LevelReward);
    reward.SetAnalyticsData("level", _level->LevelUid(), std::to_string(_level->State->Stage));
    Context->Resolve<Rewards>()->Grant(std::move(reward));
    ProcessOnLevelWinGameEvents();
    ReturnLife();
}

void LevelController::ProcessOnLevelWinGameEvents() {
    _events->ForEveryManager([this](IGameEventMatch3Manager& manager) {
        manager.FinalizeScore();
        const int score = manager.CollectedScores();
        const std::string eventUid = manager.ActiveGameEventUid();  // the win may complete it
        manager.ProcessOnLevelWin();
        ShowEventScore(*Context, *_level, manager.GetGameplayType(), eventUid, score);
    });
}

void LevelController::BookLoss(LevelOutcome outcome) {
    if (!Game().IsStarted()) {
        _events->Tell(&IGameEventMatch3Manager::ProcessOnExit, false);
    } else if (outcome == LevelOutcome::ShuffleFailed) {
        ReturnLife();  // it was not the player's fault
        _events->Tell(&IGameEventMatch3Manager::ProcessOnExit, true);
    } else {
        _events->Tell(&IGameEventMatch3Manager::ProcessOnLevelLose);
        _playerManager->CurrentLocation()->IncLoses();
        _playerManager->Player()->ResetWinStreak();
        _playerManager->Player()->IncLossStreak();
    }
    _level->LoseLevel();
}

void LevelController::ReturnLife() {
    if (!std::exchange(_attempt.hasSpentLife, false)) return;
    _livesManager->AddLife({.Count = 1, .Hidden = true, .IsIgnoreCap = _attempt.mayHaveMoreThanMaxLives});
}

void LevelController::SaveLevelData(LevelOutcome outcome) {
    LastLevelPlayedData data;
    data.AnimationsBaseLevelUid = data.LastPlayedMarkerUid = data.LevelUid = _level->LevelUid();
    data.LevelStage = _level->State->Stage;
    data.ProgressUpdate = _attempt.nextStageReached;
    data.LevelOutcome = outcome;
    data.Location = _level->LocationUid();
    data.LevelNum = _level->GetNum();
    _profile->SetLastLevelPlayedData(data);
}

}  // namespace Zelk
