#include "level/LevelController.h"

#include "level/OutOfMovesController.h"
#include "player/InventoryIds.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"

// A level that can still be saved, and one that is left.
namespace Zelk {

void LevelController::ShowOutOfMoves(LevelOutcome outcome) {
    auto& offer = ModalsBuilder->CreateModalView<OutOfMovesController>(ModalsType::LevelOutOfMoves);
    offer.Setup({.Outcome = outcome,
                 .PurchasePlus5Counter = _purchasePlus5Counter,
                 .TimesPlayed = _level->GetNumPlayed(),
                 .GoalsLeft = GoalViewHelper::GetGoalsViewData(Game().Goals().OriginalGoals(),
                                                               Game().Goals().GoalProgressLeft())});
    offer.MovesBought.Add(this, &LevelController::OnMoreMovesAdded);
    offer.GivenUp.Add(this, &LevelController::EndLevel);
    offer.ShowModal();
}

void LevelController::OnMoreMovesAdded(int moves, const std::vector<std::string>& boosters) {
    _purchasePlus5Counter++;
    AudioProxy::PlaySound("Trade");
    if (Game().AddExtraMoves(moves)) View().AnimateNewMoves(moves);
    if (!boosters.empty()) GoOnWith(boosters);
}

base::Async<> LevelController::GoOnWith(std::vector<std::string> boosters) {
    const int attempt = _attempt;
    Game().LockInput(true);
    co_await PlaceBoosters(boosters);
    if (attempt == _attempt) Game().LockInput(Game().GameEnded());
}

void LevelController::OnControlMenuClicked() {
    AudioProxy::PlaySound("GenericButtonTap");
    if (!Game().GameEnded()) View().ExitMenu().ShowExitMenu(_hasSpentLife);
}

void LevelController::OnLeave() {
    if (Game().GameEnded()) return;
    EndLevel(Game().IsStarted() ? LevelOutcome::Exit : LevelOutcome::ExitWithoutPlaying);
}

}  // namespace Zelk
