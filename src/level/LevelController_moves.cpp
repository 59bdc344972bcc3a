#include "level/LevelController.h"
#include "level/modals/OutOfMovesController.h"
#include "ui/audio/AudioProxy.h"

// A level that can still be saved, and one that is left.
namespace Zelk {

void LevelController::ShowOutOfMoves(LevelOutcome outcome) {
    SaveLevelData(outcome);
    OutOfMovesContentData data{.CurrentOutcome = outcome, .PurchasePlus5Counter = _attempt.purchasePlus5Counter};
    _events->Tell(&IGameEventMatch3Manager::AddLosses, data);
    auto& offer = ModalsBuilder->CreateModalView<OutOfMovesController>(ModalsType::LevelOutOfMoves);
    offer.Setup(data);
    offer.SetupLevel(_level, Game().Goals().GoalProgressLeft(), {this, [this, outcome] { EndLevel(outcome); }});
    offer.ShowModal();
}

void LevelController::MoreMovesAddedHandler(const MoreMovesAddedEvent& added) {
    if (_attempt.isLevelEnded) return;
    AudioProxy::PlaySound("Trade");
    if (added.isPurchase) {
        _attempt.purchasePlus5Counter++;
        _reporter->MovesBought(added.price);
    }
    _reporter->RegisterMovesAdded(Game().RandomState(), added.moves);
    if (Game().AddExtraMoves(added.moves)) View().AnimateNewMoves(added.moves);
    SettleBoosters(added.boosters, false);
}

void LevelController::OnControlMenuClicked() {
    AudioProxy::PlaySound("GenericButtonTap");
    if (View().Boosts().CurrentBoost()) return View().Boosts().Disarm();  // the back key lays it down first
    if (!Game().GameEnded()) View().ExitMenu().ShowExitMenu(_attempt.hasSpentLife);
}

void LevelController::OnLeave() {
    if (Game().GameEnded()) return;
    EndLevel(Game().IsStarted() ? LevelOutcome::Exit : LevelOutcome::ExitWithoutPlaying);
}

}  // namespace Zelk
