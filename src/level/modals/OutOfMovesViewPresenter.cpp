/*
 * Draws the out-of-moves window and turns its buttons into events; what they lead to is decided by
 * whoever listens. The offer has to be set before the content, because UpdateContent chooses
 * panels and buttons by _hasOffer, which SetupOfferConfig stores. The same call sets
 * _isFromInventory, by which a tap on either buy button becomes a purchase or the use of an owned
 * item. UpdateContent then swaps between the window and the look at the board, and fills in the
 * losses when the warning is shown.
 */
#include "level/modals/OutOfMovesViewPresenter.h"

#include "engine/scene/Template.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "level/modals/Offers.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Tween;
using Mode = OutOfMovesViewContentMode;

DESCRIBE(OutOfMovesViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_description), FIELD(_movesCount),
         FIELD(_bonusCount), FIELD(_notice), FIELD(_window), FIELD(_shade), FIELD(_gains), FIELD(_goals),
         FIELD(_extras), FIELD(_warning), FIELD(_losses), FIELD(_peek), FIELD(_goalTemplate), FIELD(_extraTemplate),
         FIELD(_lossTemplate), FIELD(_banner), FIELD(_buy), FIELD(_peekBuy), FIELD(_giveUp), FIELD(_again),
         FIELD(_showBoard), FIELD(_closeBoard), FIELD(_boardViewer));

void OutOfMovesViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    for (const auto& button : {_buy, _peekBuy}) {
        // Read at the tap, so the handlers stay as they are when a new offer changes between coins
        // and owned items.
        button->Clicked.Add(this, [this] { _isFromInventory ? TriedToUseInventory() : TriedToPurchase(); });
    }
    for (const auto& button : {_giveUp, _again}) button->Clicked.Add(this, [this] { TriedToGiveUp(); });
    _showBoard->Clicked.Add(this, [this] { ShowMatch3Board(); });
    _closeBoard->Clicked.Add(this, [this] { HideMatch3Board(); });
}

// There may be a warning first: its controller says when it closes.
void OutOfMovesViewPresenter::OnCloseButton() { TriedToGiveUp(); }

void OutOfMovesViewPresenter::SetupLevel(Stage paletteStage, const std::vector<GoalViewData>& goalsLeft) {
    StagePaletteApplier::Apply(Owner(), paletteStage);
    // The window is set up again for each showing; without this the goals of the last one would
    // stay beside the new.
    _goals->DestroyChildren();
    for (const auto& goal : goalsLeft) engine::Clone(*_goalTemplate, _goals.Get()).Init(goal);
}

void OutOfMovesViewPresenter::MakeRoomForBanner(bool hasBanner) {
    _banner->SetActive(hasBanner);
    _window->Rect()->SetAnchoredPosition({0, hasBanner ? 100.0f : -10.0f});
}

void OutOfMovesViewPresenter::SetupOfferConfig(const std::optional<Offer>& offer) {
    // Also before the early return: a count still running from the last offer would go on writing
    // its moves into the label.
    Tween::KillAll(*_movesCount);
    _hasOffer = offer.has_value();
    if (!offer) return;
    _description->text =
        Localization->getLocalizedTextWithArgs("OOM_PLUS5_ESCALATING_AND_KEEP_PLAYING", {offer->Moves});
    _extraTemplate->Fill(*_extras, offer->ExtraBoosters);
    _extras->SetActive(!offer->ExtraBoosters.empty());
    // Pip, the moves and three boosters side by side are wider than the window.
    const float scale = offer->ExtraBoosters.size() > 2 ? 0.86f : 1;
    _extras->Parent()->SetLocalScale({scale, scale, 1});
    _isFromInventory = offer->InInventory > 0;
    for (const auto& button : {_buy, _peekBuy}) {
        _isFromInventory ? button->SetupOwned("booster_extra_move", offer->InInventory)
                         : button->SetupPrice(offer->Price);
    }
    // An offer of 8 with a default of 5 shows "+3", and the number beside it counts from 5 to 8.
    // With equal numbers the bonus is hidden.
    _bonusCount->text = "+" + std::to_string(offer->Moves - offer->DefaultMoves);
    _bonusCount->Owner().Parent()->SetActive(offer->Moves > offer->DefaultMoves);
    // An empty text tells ShowMoves that its first number is the start of the count and not a
    // gain.
    _movesCount->text.clear();
    Tween::Value(_movesCount.Get(), offer->DefaultMoves, offer->Moves, 0.5f, [this](int moves) {
        ShowMoves(moves);
    }).SetDelay(0.7f);
}

void OutOfMovesViewPresenter::ShowMoves(int moves) {
    const std::string before = std::exchange(_movesCount->text, "+" + std::to_string(moves));
    // The tween may report the same number many times. Only a change from one number to another
    // gets the sound and the punch.
    if (before.empty() || before == _movesCount->text) return;
    AudioProxy::PlaySound("CoinGain");
    Tween::PunchScale(_movesCount->Owner(), {0.3f, 0.3f, 0}, 0.25f, 4, 0.5f);
}

void OutOfMovesViewPresenter::UpdateContent(Mode mode, const OutOfMovesContentData& data) {
    _mode = mode;
    const bool isPeek = mode == Mode::ShowMatch3Board, sells = _hasOffer && mode != Mode::ShuffleLost;
    _peek->SetActive(isPeek);
    _window->SetActive(!isPeek);
    _shade->SetActive(!isPeek);
    // The rest stays as the mode before left it, so the buy button of the peek is there only if
    // that mode had something to sell.
    if (isPeek) return;

    const bool isClock = data.CurrentOutcome == LevelOutcome::TickingBombExpired;
    _title->text = Localization->getLocalizedText(mode == Mode::ShuffleLost ? "OOM_SPECIAL_RESHUFFLE_STATE_HEADER"
                                                  : isClock                 ? "OUT_OF_TIME_TITLE"
                                                                            : "OUT_OF_MOVES_TITLE");
    // Without an offer even Gains shows the warning panel, whose list of losses is then empty: the
    // player reads the comforting text beside a heart.
    _gains->SetActive(mode == Mode::Gains && sells);
    _buy->Owner().SetActive(sells);
    _peekBuy->Owner().SetActive(sells);
    // Both buttons report giving up. One stands beside an offer, the other takes its place when
    // there is nothing to buy.
    _giveUp->Owner().SetActive(sells);
    _again->Owner().SetActive(!sells);
    _warning->SetActive(false);  // so that it comes in anew
    _warning->SetActive(!_gains->Active());
    if (_warning->Active()) ShowLosses(data);
}

void OutOfMovesViewPresenter::ShowLosses(const OutOfMovesContentData& data) {
    auto losses = data.LossesOf(_mode);
    const char* comfort = _mode == Mode::ShuffleLost ? "OOM_RESHUFFLE_TEXT" : "LEVEL_RETRY_MESSAGE";
    _notice->text = Localization->getLocalizedText(losses.empty() ? comfort : data.WarningTextId(_mode));
    // Comes after the text is chosen, since the heart would make the list look like a real loss.
    if (losses.empty()) losses.push_back({.Sprite = "icon_heart"});
    _lossTemplate->Fill(*_losses, PicturesOf(losses));
}

// The peek and the window have a button each, and only the one on view should change.
void OutOfMovesViewPresenter::OfferStore() { (_peek->Active() ? _peekBuy : _buy)->OfferStore(); }

}  // namespace Zelk
