/*
 * Runs the window between a lost level and its end: it picks the offer, takes the payment, leads
 * through the warnings and tells the level the answer. _giveUp is the state that everything turns
 * on: while it is set the question is open, and whoever answers empties it first, so that closing
 * does not count as giving up. Paying ends in GoOn, moves won elsewhere in OnMovesWon, and a plain
 * closing in OnPostHide. A banner may lead away in between; _isAway then keeps the question open
 * until Detour comes back.
 */
#include "level/modals/OutOfMovesController.h"

#include "core/analytics/events/InteractionEvents.h"
#include "hud/frame/HudDoors.h"
#include "hud/wallet/IUIWalletManager.h"
#include "level/UnfinishedAttempt.h"
#include "level/hooks/LevelAdditions.h"
#include "player/InventoryIds.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/ScreenStay.h"

#include <cstring>
#include <map>

namespace Zelk {

MODAL(LevelOutOfMoves, OutOfMovesController);

void OutOfMovesController::Init(IContext& context) {
    ModalsController::Init(context);
    _config = context.Resolve<IConfig>();
    _wallet = context.Resolve<IWalletManager>();
    _playerManager = context.Resolve<IPlayerManager>();
    _messages = context.Resolve<MessageDispatcher>();
    // OnMovesWon asks for _giveUp and not whether the window is visible, so moves won while a
    // banner has led elsewhere count too.
    _messages->AddListener(this, &OutOfMovesController::OnMovesWon);
}

void OutOfMovesController::SetupLevel(std::shared_ptr<const Level> level, const GoalState& goalsLeft,
                                      const TileResourceSelector& looks, base::Delegate<> giveUp) {
    _level = std::move(level);
    _goalsLeft = GoalViewHelper::GetGoalsWithScore(_level->Goals, goalsLeft, looks);
    _giveUp = std::move(giveUp);
    // Left over from an earlier detour, it would make OnPostHide return before the new callback is
    // called.
    _isAway = false;
}

void OutOfMovesController::PlayOpeningSound() { AudioProxy::PlaySound("LevelFailPopupAppearing"); }

void OutOfMovesController::OnShow() {
    ModalsController::OnShow();
    View().TriedToPurchase.Add(this, &OutOfMovesController::Buy);
    View().TriedToUseInventory.Add(this, &OutOfMovesController::UseInventory);
    View().TriedToGiveUp.Add(this, &OutOfMovesController::GiveUp);
    View().ShowMatch3Board.Add(this, &OutOfMovesController::Peek);
    View().HideMatch3Board.Add(this, &OutOfMovesController::EndPeek);
    if (!_level) return;
    if (const auto store = _services->Find<IStoreOpener>()) store->StartPurchasePath("out_of_moves");
    const bool isShuffleLost = _data.CurrentOutcome == LevelOutcome::ShuffleFailed;
    const auto detour = [self = base::Ref(this)](auto way) { self->Detour(std::move(way)); };
    // For a failed shuffle the && stops before FillLevelSlot, so the slot is not even filled.
    const bool hasBanner = !isShuffleLost && FillLevelSlot(LevelSlot::OutOfMovesBanner,
                                                           {*_services, *_level, View().Banner(), false, detour});
    View().MakeRoomForBanner(hasBanner);
    View().SetupLevel(_level->PaletteStage(), _goalsLeft);
    const auto event = CurrentMapEvent(*_services, ScreensManager->TargetScreen());
    if (event && event->palette) View().ApplyPalette(&*event->palette);
    // The order matters: ShowOffer shows the row that SelectOffer has picked, and UpdateContent,
    // called by SwitchTo, reads whether the view has been given an offer.
    SelectOffer();
    ShowOffer();
    // More moves are no help on a board without any.
    SwitchTo(isShuffleLost ? Mode::ShuffleLost : Mode::Gains);
}

void OutOfMovesController::SwitchTo(Mode mode) {
    _mode = mode;
    View().UpdateContent(mode, _data);
}

void OutOfMovesController::Peek() {
    AudioProxy::PlaySound("GenericButtonTap");
    // Remembered so that EndPeek can return to the offer or to the warning from which the player
    // looked.
    _cachedMode = _mode;
    SwitchTo(Mode::ShowMatch3Board);
    View().BoardViewer().ShowScrims(_board);
}

void OutOfMovesController::EndPeek() {
    AudioProxy::PlaySound("GenericButtonTap");
    // The window comes back only when the scrims have slid out, not over them.
    View().BoardViewer().HideScrims().OnComplete(this, [this] { SwitchTo(_cachedMode); });
}

// --- The offer ---

// "turns_plus_5", then "turns_plus_5_2" …; the last one stays. The row that is shown is the one that is paid for, also
// if the tables change meanwhile.
void OutOfMovesController::SelectOffer() {
    _offer = nullptr;
    // After two purchases it asks for turns_plus_5_3, then turns_plus_5_2, then turns_plus_5, and
    // takes the first row there is.
    for (int time = _data.PurchasePlus5Counter + 1; time > 0 && !_offer; time--) {
        _offer = _config->Get<OfferConfig>(time == 1 ? "turns_plus_5" : "turns_plus_5_" + std::to_string(time));
    }
    // The search is over by now: a row without a price means no offer at all, not the row before
    // it.
    if (_offer && !_offer->Price) _offer = nullptr;
}

int OutOfMovesController::MovesFor(int timesPlayed, const base::OrderedMap<int, int>& escalatingMoves) {
    // upper_bound needs the keys sorted, and std::map sees to that. With the steps 3: 6 and 10: 8,
    // five tries find 10 above them and step back to 3, which gives 6 moves; ten tries give 8. Two
    // tries have no step below them and take the first, 6.
    const std::map<int, int> steps(escalatingMoves.begin(), escalatingMoves.end());
    if (steps.empty()) return DefaultMovesOffered;
    const auto above = steps.upper_bound(timesPlayed);
    return (above == steps.begin() ? above : std::prev(above))->second;
}

std::vector<std::string> OutOfMovesController::SplitBoosters(std::string_view list) {
    constexpr std::string_view separators = ",;+ ";
    std::vector<std::string> boosters;
    // A run of separators counts as one, so no empty name comes out. When the last name reaches
    // the end of the list, `end` is npos, the next search finds nothing and the loop stops.
    for (size_t end = 0, begin; (begin = list.find_first_not_of(separators, end)) != list.npos;) {
        end = list.find_first_of(separators, begin);
        boosters.emplace_back(list.substr(begin, end - begin));
    }
    return boosters;
}

void OutOfMovesController::ShowOffer() {
    if (!_offer) return View().SetupOfferConfig(std::nullopt);
    OutOfMovesViewPresenter::Offer offer;
    offer.InInventory = _playerManager->Player()->Inventory().GetItemCount(InventoryItems::ExtraMoves);
    // An owned item adds a fixed number of moves; only the offer for coins grows with the tries.
    offer.Moves =
        offer.InInventory > 0 ? InventoryMovesAddCount : MovesFor(_level->GetNumPlayed(), _offer->EscalatingMoves);
    // If the table gives fewer than the default, say 3, both numbers are 3: the view counts up
    // from the one to the other and must not count down.
    offer.DefaultMoves = std::min(DefaultMovesOffered, offer.Moves);
    offer.Price = _offer->Price->Currencies;
    for (const auto& uid : SplitBoosters(_offer->ExtraReward))
        offer.ExtraBoosters.push_back({SpriteOf(*_config, uid), ""});
    View().SetupOfferConfig(offer);
}

void OutOfMovesController::Buy() {
    // Once answered, _giveUp is empty, so another tap while the window closes does not pay again.
    if (!_giveUp || !_offer) return;
    const auto purchase =
        Purchase(_offer->Price->Currencies, "plus_5_moves", _level->LevelUid(), TransactionTag::OutOfMoves);
    // Lasts until the function returns, and so spans both the transaction and the note of the
    // payment that GoOn makes.
    const base::Hold oneSave = _playerManager->HoldSaves();
    // Without enough coins nothing is answered: the window stays open with its offer, and the
    // button leads to the store.
    if (!_wallet->TryToMakeTransaction(purchase)) {
        const std::string screen = _data.AnalyticsNameOf(_mode);
        LogInteraction("oom", screen, "store");
        const auto store = _services->Find<IStoreOpener>();
        // From a warning the store's path also gets the screen, without its prefix: "oom_screen_2
        // [lanterntrail]" becomes "screen_2 [lanterntrail]".
        if (store && (_mode == Mode::SecondModal || _mode == Mode::ThirdModal))
            store->AppendToPurchasePath(screen.substr(std::strlen("oom_")));
        return View().OfferStore();
    }
    LogInteraction("oom", _data.AnalyticsNameOf(_mode), "extra_moves_coins");
    _services->Resolve<IUIWalletManager>()->TriggerTransactionsWithTag(TransactionTag::OutOfMoves);
    GoOn(MovesFor(_level->GetNumPlayed(), _offer->EscalatingMoves), true);
}

void OutOfMovesController::UseInventory() {
    if (!_giveUp || !_offer) return;
    Inventory& inventory = _playerManager->Player()->Inventory();
    // The items may have gone since the offer was shown. It is then shown anew, with the price in
    // place of the count.
    if (!inventory.HasItem(InventoryItems::ExtraMoves)) return ShowOffer();
    LogInteraction("oom", _data.AnalyticsNameOf(_mode), "extra_moves_inventory");
    const base::Hold oneSave = _playerManager->HoldSaves();
    inventory.SpendItem(InventoryItems::ExtraMoves, 1);
    UnfinishedAttempt::NotePayment(_playerManager->Player()->PlayerDO(), {{InventoryItems::ExtraMoves, 1}});
    GoOn(InventoryMovesAddCount, false);
}

void OutOfMovesController::GoOn(int moves, bool isPurchase) {
    MoreMovesAddedEvent added{.moves = moves, .boosters = SplitBoosters(_offer->ExtraReward), .isPurchase = isPurchase};
    if (isPurchase) {
        added.price.assign(_offer->Price->Currencies.begin(), _offer->Price->Currencies.end());
        // Only coins are noted here; UseInventory has noted its item before it calls this.
        UnfinishedAttempt::NotePayment(_playerManager->Player()->PlayerDO(), added.price);
    }
    // Must come before Hide: OnPostHide calls whatever is left in _giveUp, and the level would
    // hear that the player gave up as well as went on.
    _giveUp = nullptr;
    if (_mode == Mode::ShowMatch3Board) View().BoardViewer().HideScrims();
    Hide();
    _messages->TriggerEvent(added);
}

// --- Banners ---

base::Async<> OutOfMovesController::Detour(std::function<base::Async<>()> way) {
    // The flag is set only if the question is still open. A second tap on a banner finds it set
    // and does nothing.
    if (!_giveUp || std::exchange(_isAway, true)) co_return;
    const ScreenStay stay(*_services);
    Hide();
    auto detour = Follow(std::move(way));
    co_await detour;
    // The flag is cleared in any case, but the window returns only if nothing, such as OnMovesWon,
    // has answered on the way.
    const bool isUnanswered = std::exchange(_isAway, false) && _giveUp;
    // The setup is empty, so the window relies on the level and callback it already has.
    // OnPostHide keeps them by returning early while _isAway is set.
    if (isUnanswered && stay.Lasts()) ModalsBuilder->Open<OutOfMovesController>({}, {.mode = ShowMode::Delayed});
}

void OutOfMovesController::OnMovesWon(const MovesWonEvent& won) {
    if (!_giveUp || won.moves < 1) return;
    _giveUp = nullptr;
    Hide();
    // Won moves carry no price and no boosters, and no payment is noted for them.
    _messages->TriggerEvent(MoreMovesAddedEvent{.moves = won.moves});
}

// --- The way out ---

// Through the warnings that have something to say.
void OutOfMovesController::GiveUp() {
    AudioProxy::PlaySound("GenericButtonTap");
    LogInteraction("oom", _data.AnalyticsNameOf(_mode), "close");
    if (_losses) _data.Losses = _losses();
    for (const Mode warning : {Mode::SecondModal, Mode::ThirdModal}) {
        // Relies on the order of the enum. Gains goes on to the first warning that has losses,
        // which may be the third modal at once; from there nothing is left and the window closes.
        // ShuffleLost stands behind both warnings, so it closes without one.
        if (_mode < warning && !_data.LossesOf(warning).empty()) return SwitchTo(warning);
    }
    Hide();
}

void OutOfMovesController::OnPostHide() {
    if (_isAway) return;
    _level = nullptr;
    // Emptied before the call, so that the callback runs once even if it leads back here. After a
    // purchase it is empty already and nothing is called.
    if (const auto giveUp = std::exchange(_giveUp, nullptr)) giveUp();
}

}  // namespace Zelk
