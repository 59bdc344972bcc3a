/*
 * Sells one pack of a booster and tells the waiting caller whether it was bought. OfferBooster
 * opens the window; SetupBooster has to choose the pack before OnShow draws it, and Buy pays,
 * calls back and hides. The answer travels through a flag that the callback sets and OfferBooster
 * reads once the visit is over.
 */
#include "level/modals/OutOfMovesBoosterOfferController.h"

#include "config/tables/Boosters.h"
#include "core/log/BDebug.h"
#include "core/time/Rx.h"
#include "hud/frame/HudDoors.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "player/wallet/TransactionTag.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

DESCRIBE(OutOfMovesBoosterOfferViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_description),
         FIELD(_amount), FIELD(_icon), FIELD(_buy), FIELD(_movesText), FIELD(_movesBadge));
MODAL(OutOfMovesBoosterOfferModal, OutOfMovesBoosterOfferController);

base::Async<bool> OfferBooster(IContext& context, BoosterOffer offer) {
    // Shared, because the controller keeps the callback after the window has closed, and it may
    // outlive this coroutine.
    const auto isBought = std::make_shared<bool>(false);
    auto visit = context.Resolve<IModalsBuilder>()->Open<OutOfMovesBoosterOfferController>(
        [offer, isBought](auto& modal) { modal.SetupBooster(offer, [isBought] { *isBought = true; }); });
    co_await visit;
    // Closing without buying gives false, and so does a window that hid itself for want of a pack
    // or booster.
    co_return *isBought;
}

void OutOfMovesBoosterOfferController::Init(IContext& context) {
    ModalsController::Init(context);
    _config = context.Resolve<IConfig>();
    _uiWallet = context.Resolve<IUIWalletManager>();
    _wallet = context.Resolve<IWalletManager>();
    _playerManager = context.Resolve<IPlayerManager>();
    _localization = context.Resolve<ILocalizationManager>();
}

void OutOfMovesBoosterOfferController::SetupBooster(BoosterOffer offer, std::function<void()> onPurchase) {
    _offer = std::move(offer);
    _onPurchase = std::move(onPurchase);
    // A pack left from an earlier offer would otherwise be compared with those of this booster.
    _pack.reset();
    for (const auto& [uid, row] : _config->Get<IAPStoreVirtualItemPackConfig>()) {
        if (row->ItemUid != _offer.boosterUid) continue;
        _descriptionId = row->Description;
        for (const auto& pack : row->Packs) {
            // Takes the smallest pack that has a price: of 10, 3 and 5 the 3. Between equal
            // amounts the first one stays.
            if (pack.Price && (!_pack || pack.Amount < _pack->Amount)) _pack = pack;
        }
        // Only the first row for this booster counts, even if none of its packs has a price.
        break;
    }
    if (!_pack) BDebug::LogError(LogCat::Store, "Missing config for: {}", _offer.boosterUid);
}

void OutOfMovesBoosterOfferController::OnShow() {
    ModalsController::OnShow();
    const auto booster = _config->Get<BoosterConfig>(_offer.boosterUid);
    if (!_pack || !booster) {
        // The window is still being shown at this point, so hiding waits for the next frame.
        Rx::InvokeNextFrame({this, &ModalsController::Hide});
        return;
    }
    auto& view = View();
    view._title->text = _localization->getLocalizedTextWithArgs("MATCH3_BOOSTERIAP_POPUP_TITLE",
                                                                {_localization->getLocalizedText(booster->Name)});
    view._description->text = _localization->getLocalizedText(_descriptionId);
    view._icon->sprite = engine::Asset<engine::Sprite>(booster->Thumbnail);
    view._amount->text = "×" + std::to_string(_pack->Amount);
    view._buy->SetupPrice(_pack->Price->Currencies);
    view._buy->Clicked.Add(this, &OutOfMovesBoosterOfferController::Buy);
    view._movesText->text =
        _localization->getLocalizedTextWithArgs("OUT_OF_MOVES_BOOSTER_OFFER_PLUS_MOVES", {_offer.extraMoves});
    view._movesBadge->text = "+" + std::to_string(_offer.extraMoves);
    // The parent is switched off, so that the whole badge goes and no "+0" is seen.
    view._movesBadge->Owner().Parent()->SetActive(_offer.extraMoves > 0);
    StagePaletteApplier::Apply(view.Owner(), _offer.paletteStage);
}

void OutOfMovesBoosterOfferController::Buy() {
    if (!_pack) return;
    const auto level = _playerManager->CurrentLevel();
    // Outside a level the purchase is booked under the highest level passed at the current
    // location.
    const std::string levelUid =
        level ? level->LevelUid() : _playerManager->CurrentLocation()->GetHighestPassedLevelUid();
    const std::string item = _offer.boosterUid + (_offer.extraMoves > 0 ? "_with_plus5_moves" : "");
    auto purchase = Purchase(_pack->Price->Currencies, item, levelUid, TransactionTag::OutOfMoves);
    // Price and booster go into one transaction, so a refused payment gives no booster either.
    if (!_wallet->TryToMakeTransaction(purchase.Earn(_offer.boosterUid, _pack->Amount))) {
        // The path is started anew and the item added before the store is offered, so that it
        // already names this purchase.
        if (const auto store = _services->Find<IStoreOpener>()) {
            store->StartPurchasePath(_offer.purchasePath);
            store->AppendToPurchasePath(item);
        }
        View()._buy->OfferStore();
        return;
    }
    _uiWallet->TriggerTransactionsWithTag(TransactionTag::OutOfMoves);
    AudioProxy::PlaySound("ClaimPopupAppearing");
    // Must come before Hide: the end of the visit wakes OfferBooster, which then reads the flag.
    _onPurchase();
    Hide();
}

}  // namespace Zelk
