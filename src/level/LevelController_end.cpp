#include "level/LevelController.h"

#include "level/LevelMessages.h"
#include "level/LevelSuccessController.h"
#include "level/StartLevelController.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"

// What the player sees when the board has come to rest, and the next try.
namespace Zelk {

void LevelController::OnLevelEnded(LevelOutcome outcome) {
    if (outcome == LevelOutcome::Win) {
        EndLevel(outcome);
    } else {
        ShowOutOfMoves(outcome);
    }
}

void LevelController::EndLevel(LevelOutcome outcome) {
    if (std::exchange(_isLevelEnded, true)) return;
    OnLevelResultPredicted(outcome);
    ReportLevelEnded(outcome);
    HandleInventoryOnLevelEnded(outcome);
    if (outcome == LevelOutcome::Win) {
        ShowSuccess();
    } else if (outcome == LevelOutcome::Exit || outcome == LevelOutcome::ExitWithoutPlaying) {
        _messages->TriggerEvent(LevelEndedUnfinishedEvent{_level->LevelUid(), outcome});
        ShowFallbackScreen();
    } else {
        HandlePostLevelLose(outcome);
    }
}

void LevelController::ReportLevelEnded(LevelOutcome outcome) {
    LevelResult result;
    result.Outcome = outcome;
    result.MovesLeft = Game().RemainingMoves();
    result.Plus5MovesUsed = _purchasePlus5Counter;
    result.TargetWinRate = LevelConfigExtension::TrueTargetWinRate(*_level->Config, _level->Stage());
    _playerManager->OnLevelEnded(result);
}

// Boosters come back when the level did not really take place.
void LevelController::HandleInventoryOnLevelEnded(LevelOutcome outcome) {
    if (outcome == LevelOutcome::ShuffleFailed || outcome == LevelOutcome::ExitWithoutPlaying) {
        for (const auto& booster : _spentAutoBoostersAtStart) _boosterManager->RestoreEquippedAutoBooster(booster);
    }
    _playerManager->Player()->Inventory().UnequipAllAutoBoosters();
    _boosterManager->OnLevelEndCleanup();
    _spentAutoBoostersAtStart.clear();
    _playerManager->Save();
}

void LevelController::ShowSuccess() {
    auto& success = ModalsBuilder->CreateModalView<LevelSuccessController>(ModalsType::LevelSuccessNoLB);
    success.SetupLevel(_level);
    success.ShowModal();
}

base::Async<> LevelController::HandlePostLevelLose(LevelOutcome outcome) {
    const int attempt = _attempt;
    AudioProxy::PlaySound("LevelLose");
    co_await base::Seconds(outcome == LevelOutcome::TickingBombExpired ? 1.0 : 0.4);
    if (attempt != _attempt) co_return;
    auto& retry = ModalsBuilder->CreateModalView<StartLevelController>(ModalsType::LevelStart);
    retry.SetupAsRetryLevel(_level, {this, &LevelController::RetryLevelAfterLose},
                            {this, &LevelController::ShowFallbackScreen});
    retry.ShowModal();
}

void LevelController::RetryLevelAfterLose() {
    PrepareLevel();
    RunGame();
}

}  // namespace Zelk
