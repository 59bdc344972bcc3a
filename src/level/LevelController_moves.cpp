/*
 * Decides whether an attempt goes on or is given up. OfferMoreMoves opens the first window, and
 * giving up there leads to the booster offer, which ends in either AddMoves or EndLevel. Moves
 * from elsewhere arrive as an event in MoreMovesAddedHandler. The methods that wait compare the
 * attempt number afterwards, so that a late answer can't touch another attempt.
 */
#include "engine/ui/Canvas.h"
#include "level/LevelController.h"
#include "level/modals/OutOfMovesBoosterOfferController.h"
#include "level/modals/OutOfMovesController.h"
#include "match3/view/GridController.h"
#include "ui/audio/AudioProxy.h"

// A level that can still be saved, and one that is left.
namespace Zelk {

// Whole coordinates are the middles of cells, so the edges lie half a cell further out: with the
// centre at 4, they are at -0.5 and 4 * 2 + 0.5 = 8.5.
static BoardAndGoals WhereIsTheBoard(LevelScreenView& view) {
    const GridController& board = *view.Game().GetComponent<GridController>();
    const engine::Vec2 halfACell{0.5f, 0.5f};
    return {.boardBottom = board.ToWorldPosition(halfACell * -1.0f).y,
            .boardTop = board.ToWorldPosition(board.GetCenter() * 2.0f + halfACell).y,
            .goals = engine::Canvas::ScreenRect(*view.GetComponentInChildren<GoalResourcesPanel>()->Owner().Rect())};
}

base::Async<> LevelController::OfferMoreMoves(LevelOutcome outcome) {
    constexpr float breath = 0.6f;
    const int attempt = Game().AttemptNumber();
    // This only notes the outcome in the profile. A loss that can still be averted is booked
    // later, in EndLevel.
    SaveLevelData(outcome);
    // What was collected last is counted, and the player takes in how it stands.
    auto counted = base::Until([this, attempt] { return !IsStill(attempt) || View().AreGoalsCounted(); });
    // The wait also ends when the attempt does; otherwise it could hang on a count that never
    // finishes.
    co_await counted;
    co_await base::Seconds(breath);
    if (!IsStill(attempt)) co_return;
    const OutOfMovesContentData data{outcome, _attempt.purchasePlus5Counter, _events->Losses()};
    const base::Delegate<> giveUp(this, [this, outcome] { ShowBoosterOfferModalOrExit(outcome); });
    const BoardAndGoals board = WhereIsTheBoard(View());
    const TileResourceSelector looks = View().Game().GetComponent<GridController>()->Tiles().Resources;
    const auto setUp = [data, events = _events, giveUp, board, looks, level = _level,
                        left = Game().Goals().GoalProgressLeft()](auto& offer) {
        offer.Setup(data);
        // Given as a function, so that the window can ask again for losses that change while it is
        // open.
        offer.SetupLosses([events] { return events ? events->Losses() : std::vector<LevelLoss>(); });
        offer.SetupLevel(level, left, looks, giveUp);
        offer.SetupBoard(board);
    };
    auto offer = ModalsBuilder->Open<OutOfMovesController>(setUp);
    const ModalEnd end = co_await offer;
    // A dropped window ends the level directly, without the booster offer.
    if (end == ModalEnd::Dropped && IsStill(attempt)) EndLevel(outcome);
}

// A last offer to those who give up: a shovel, with moves to use it in.
base::Async<> LevelController::ShowBoosterOfferModalOrExit(LevelOutcome outcome) {
    constexpr int movesAddCount = 5;
    if (!_levelContext) co_return;
    const int attempt = Game().AttemptNumber();
    bool isBought = false;
    // An expired bomb or a failed shuffle gets no such offer, and the lives manager is not even
    // asked.
    if ((outcome == LevelOutcome::Lose || outcome == LevelOutcome::OutOfMoves) &&
        _livesManager->CanShowBoosterOffer()) {
        AudioProxy::PlaySound("LevelFailPopupAppearing");
        auto offer = OfferBooster(*Context, {"shovel", _level->PaletteStage(), "level_hud", movesAddCount});
        isBought = co_await offer;
    }
    if (IsStill(attempt)) isBought ? AddMoves(movesAddCount) : EndLevel(outcome);
}

void LevelController::MoreMovesAddedHandler(const MoreMovesAddedEvent& added) {
    if (_attempt.isLevelEnded) return;
    // Only purchases raise the counter, which the next offer and the final report read. Gifts, and
    // the moves that come with the shovel, add moves without being counted here.
    if (added.isPurchase) {
        _attempt.purchasePlus5Counter++;
        _reporter->MovesBought(added.price);
    }
    AddMoves(added.moves);
    SettleBoosters({}, added.boosters);
}

void LevelController::AddMoves(int moves) {
    AudioProxy::PlaySound("Trade");
    _reporter->RegisterMovesAdded(Game().RandomState(), moves);
    // Nothing is animated if the game doesn't take the moves.
    if (Game().AddExtraMoves(moves)) View().AnimateNewMoves(moves);
}

void LevelController::OnControlMenuClicked() {
    AudioProxy::PlaySound("GenericButtonTap");
    if (View().Boosts().CurrentBoost()) return View().Boosts().Disarm();  // the back key lays it down first
    if (!Game().GameEnded()) View().ExitMenu().ShowExitMenu();
}

// With endless lives it still costs the streak, and the boosters that were taken along.
std::optional<LoseLifePanel::Cost> LevelController::CostOfLeaving() const {
    if (!_levelContext) return std::nullopt;
    std::vector<LevelLoss> losses = _events->Losses();
    if (Game().IsStarted()) return LoseLifePanel::Cost{_attempt.hasSpentLife, std::move(losses)};
    // Before the first move only the butler's streak is at stake.
    std::erase_if(losses, [](const LevelLoss& loss) { return loss.Type != OutOfMovesContentTypes::RuveduPerks; });
    // Nothing at stake means no cost at all, which differs from a cost without a life.
    if (losses.empty()) return std::nullopt;
    return LoseLifePanel::Cost{false, std::move(losses), true};
}

void LevelController::OnLeave() {
    if (Game().GameEnded()) return;
    // The first move makes the difference: after it, EndLevel books a loss; before it, nothing is
    // booked and the boosters come back.
    EndLevel(Game().IsStarted() ? LevelOutcome::Exit : LevelOutcome::ExitWithoutPlaying);
}

}  // namespace Zelk
