/*
 * Offers more moves for a lost level and reports the choice through one of two events. Setup must
 * hand over the data before the window is shown, since OnShow picks the offer and fills the view
 * from it. Buy charges the wallet, hides the window and raises MovesBought; hiding without a
 * purchase raises GivenUp. The flag _isBought, shared by Buy and OnHide, keeps the two results
 * apart.
 */
#include "level/OutOfMovesController.h"

#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"
#include "ui/audio/AudioProxy.h"

#include <sstream>

namespace Zelk {

MODAL(LevelOutOfMoves, OutOfMovesController);

void OutOfMovesController::Init(IContext& context) {
    ModalsController::Init(context);
    _config = context.Resolve<IConfig>();
    _wallet = context.Resolve<IWalletManager>();
}

void OutOfMovesController::PlayOpenningSound() { AudioProxy::PlaySound("LevelFailPopupAppearing"); }

// "turns_plus_5", then "turns_plus_5_2" …; the last one stays.
void OutOfMovesController::SelectOffer() {
    // Goes down from the current purchase to the first: after two purchases it tries
    // "turns_plus_5_3", then "turns_plus_5_2", then "turns_plus_5". If none of them has a row,
    // _offer ends up null.
    for (int time = _data.PurchasePlus5Counter + 1; time > 0; time--) {
        _offer = _config->Get<OfferConfig>(time == 1 ? "turns_plus_5" : "turns_plus_5_" + std::to_string(time));
        if (_offer) return;
    }
}

// Those who have tried often may get more, as the offer says: by the nearest number of tries below.
int OutOfMovesController::MovesOffered() const {
    constexpr int usual = 5;
    int moves = usual, nearest = -1;
    for (const auto& [times, offered] : _offer->EscalatingMoves) {
        // The order of the entries does not matter. With 3 tries giving 7 moves and 6 giving 10, a
        // player with 5 tries gets 7, and one with 2 keeps the usual 5.
        if (times > _data.TimesPlayed || times <= nearest) continue;
        nearest = times;
        moves = offered;
    }
    return moves;
}

std::vector<std::string> OutOfMovesController::ExtraBoosters() const {
    std::vector<std::string> boosters;
    std::istringstream list(_offer->ExtraReward);
    for (std::string booster; std::getline(list, booster, ',');) {
        // Empty pieces are dropped, so "a,,b" gives two boosters and an empty text gives none.
        if (!booster.empty()) boosters.push_back(booster);
    }
    return boosters;
}

void OutOfMovesController::OnShow() {
    ModalsController::OnShow();
    // The same controller may be shown again, and OnHide leaves the flag set.
    _isBought = false;
    SelectOffer();
    View().TriedToPurchase.Add(this, &OutOfMovesController::Buy);
    View().UpdateContent(_data.Outcome, _data.GoalsLeft);
    // More moves are no help on a board without any.
    if (_data.Outcome == LevelOutcome::ShuffleFailed || !_offer || !_offer->Price ||
        _offer->Price->Currencies.empty()) {
        // The outcome and the goals left are shown by now; only the offer is missing, and the
        // player can still give up.
        return;
    }
    const auto& [currency, price] = *_offer->Price->Currencies.begin();
    std::vector<std::string> extras;
    for (const auto& uid : ExtraBoosters()) {
        if (auto booster = _config->Get<BoosterConfig>(uid)) extras.push_back(booster->Thumbnail);
    }
    const auto resource = _config->Get<ResourcesConfig>(currency);
    View().SetupOffer({MovesOffered(), price, resource ? resource->Icon : "",
                       _wallet->Balance().GetCurrencyDelta(currency), std::move(extras)});
}

void OutOfMovesController::Buy() {
    // After a purchase further taps are ignored, so the player is not charged twice.
    if (_isBought || !_offer || !_offer->Price) return;
    Transaction purchase;
    purchase.AddTag(TransactionTag::OutOfMoves);
    for (const auto& [currency, price] : _offer->Price->Currencies) purchase.Spend(currency, price);
    if (!_wallet->TryToMakeTransaction(purchase)) {
        AudioProxy::PlaySound("GenericLockedButtonTap");
        return View().ShakePrice();
    }
    // Must be set before Hide, because OnHide would otherwise report the level as given up.
    _isBought = true;
    const int moves = MovesOffered();
    const auto boosters = ExtraBoosters();
    Hide();
    MovesBought(moves, boosters);
}

void OutOfMovesController::OnHide() {
    ModalsController::OnHide();
    // Setting the flag here makes sure GivenUp is raised at most once for each showing.
    if (!std::exchange(_isBought, true)) GivenUp(_data.Outcome);
}

}  // namespace Zelk
