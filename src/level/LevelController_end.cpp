/*
 * Closes an attempt and leads the player on. A win goes straight to EndLevel, while any other
 * outcome first passes through OfferMoreMoves, which comes back to EndLevel if the attempt isn't
 * prolonged. EndLevel books, reports and saves before it opens the success window, the fallback
 * screen or the way to a retry. Whatever happens after a wait is first checked against the number
 * of the attempt, since the player may have left or begun again.
 */
#include "level/LevelController.h"
#include "level/UnfinishedAttempt.h"
#include "level/modals/LevelSuccessController.h"
#include "level/modals/StartLevelController.h"
#include "player/Player.h"

// What the player sees when the board has come to rest, and the next try.
namespace Zelk {

void LevelController::OnLevelEnded(LevelOutcome outcome) {
    if (outcome == LevelOutcome::Win) return EndLevel(outcome);
    OfferMoreMoves(outcome);
}

void LevelController::EndLevel(LevelOutcome outcome) {
    // Several ways lead here, such as leaving, declining an offer or a dropped window; only the
    // first one counts.
    if (std::exchange(_attempt.isLevelEnded, true)) return;
    Game().Clear();
    // Leaving before the first move is not booked as a result, so it adds to no loss streak, and
    // the boosters stay on record to be given back below.
    if (outcome != LevelOutcome::ExitWithoutPlaying) {
        // Whatever the board was lost to counts the same, but for the game's own failure.
        OnLevelResultPredicted(outcome == LevelOutcome::TickingBombExpired ? LevelOutcome::OutOfMoves : outcome);
    }
    _events->Tell(&IGameEventMatch3Manager::OnLevelEnded, outcome);
    // Booking may have saved OutOfMoves in place of an expired bomb; this puts the actual outcome
    // in the profile.
    SaveLevelData(outcome);
    // Has to come before the inventory is handled, which clears the list of spent boosters that
    // the report reads.
    ReportLevelEnded(outcome);
    HandleInventoryOnLevelEnded(outcome);
    _playerManager->Save();
    if (outcome == LevelOutcome::Win) {
        OnSuccess();
    } else if (outcome == LevelOutcome::Exit || outcome == LevelOutcome::ExitWithoutPlaying) {
        _messages->TriggerEvent(LevelEndedUnfinishedEvent{_level->LevelUid(), outcome});
        ShowFallbackScreen();
    } else {
        HandlePostLevelLose(outcome);
    }
}

void LevelController::ReportLevelEnded(LevelOutcome outcome) {
    const LevelState& board = Game().Player().Level();
    ILevelAnalyticsReporter::LevelEnd end{outcome, Game().ShuffleCount(), {}, Game().Player().Params().LevelStart, {}};
    // What was achieved is the state at the start less what is still left on the board.
    end.ProgressAchieved = end.Original - AssistState(board.goals.GoalProgressLeft(), board.grid);
    for (const auto& booster : _attempt.spentAutoBoostersAtStart)
        end.InventoryPowerUps.push_back(ReportedName(booster));

    LevelResult result;
    result.Outcome = outcome;
    result.MovesLeft = Game().RemainingMoves();
    result.Plus5MovesUsed = _attempt.purchasePlus5Counter;
    const AttemptAssist& assist = Game().Assist();
    result.TargetWinRate = assist.TargetWinRate();
    result.WinValue = assist(result.MovesLeft, end.ProgressAchieved, end.Original).WinValue;
    result.AimedAtWinning = assist.OriginalAimAtWinningLevel();
    result.UsedAssistAfterIap = assist.UsingAssistAfterIap();
    _playerManager->OnLevelEnded(result);
    _reporter->ReportLevelEnded(*_level, end);
}

// Boosters come back when the level did not really take place, and stay packed.
void LevelController::HandleInventoryOnLevelEnded(LevelOutcome outcome) {
    // For these two outcomes OnLevelResultPredicted has not taken the boosters off the record, so
    // they can still be fetched from it here.
    if (outcome == LevelOutcome::ShuffleFailed || outcome == LevelOutcome::ExitWithoutPlaying) {
        for (const auto& booster : UnfinishedAttempt::TakeBoosters(_playerManager->Player()->PlayerDO()))
            _boosterManager->RestoreEquippedAutoBooster(booster);
    } else {
        Things().UnequipAllAutoBoosters();
    }
    _boosterManager->OnLevelEndCleanup();
    _attempt.spentAutoBoostersAtStart.clear();
}

void LevelController::OnSuccess() {
    const LevelSuccessController::Win win{_level, Game().Goals().AccumulativeNonLimitedScore(), _events};
    ModalsBuilder->Open<LevelSuccessController>([win](auto& success) { success.SetupLevel(win); });
}

void LevelController::ShowFallbackScreen() {
    ScreensBuilder->Show({.type = FallbackScreen(), .source = "LevelFallbackScreen"});
}

// --- After a loss ---

base::Async<> LevelController::HandlePostLevelLose(LevelOutcome outcome) {
    const int attempt = Game().AttemptNumber();
    // After a failed shuffle the booking has already given the life back and cleared this flag, so
    // no lost life is shown.
    View().ShowLoss(_attempt.hasSpentLife);
    _messages->TriggerEvent(LevelExitFromOutOfMovesEvent{});
    const double moment = View().SecondsOfLoss(outcome);
    co_await base::Seconds(moment);
    if (!IsStill(attempt)) co_return;
    if (!CanRetryLevelAfterLose()) co_return ShowFallbackScreen();
    auto windows = _events->InTurn(&IGameEventMatch3Manager::BeforeRetry);
    co_await windows;
    if (!IsStill(attempt)) co_return;

    const auto setUp = [this, level = _level, left = Game().Goals().GoalProgressLeft()](StartLevelController& start) {
        start.SetupAsRetryLevel(level, left, {this, &LevelController::RetryLevelAfterLose},
                                {this, &LevelController::OnConfirmedLevelExitWithoutRetry});
    };
    auto retry = ModalsBuilder->Open<StartLevelController>(setUp, {.mode = ShowMode::Delayed, .type = RetryWindow()});
    const ModalEnd end = co_await retry;
    // The two delegates carry on from the player's choice. A dropped window needs its own way out,
    // or the player would be left with the lost board.
    if (end == ModalEnd::Dropped && IsStill(attempt)) ShowFallbackScreen();
}

void LevelController::RetryLevelAfterLose() {
    // The window can answer after the level has been left.
    if (!_levelContext) return;
    // The window may have stood open until its event was over.
    if (!CanRetryLevelAfterLose()) return OnConfirmedLevelExitWithoutRetry();
    _boosterManager->GameStarted = _boosterManager->StartedLevelWithBoosters(Things().EquippedAutoBoosters());
    PrepareLevel(true);
    RunGame(true);
}

void LevelController::OnConfirmedLevelExitWithoutRetry() {
    if (!_levelContext) return;
    // Replaces the outcome that was saved with the loss: the player has now left the level.
    SaveLevelData(LevelOutcome::Exit);
    ShowFallbackScreen();
}

}  // namespace Zelk
