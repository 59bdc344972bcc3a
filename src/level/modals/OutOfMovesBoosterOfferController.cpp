#include "level/modals/OutOfMovesBoosterOfferController.h"

#include "config/tables/Boosters.h"
#include "core/log/BDebug.h"
#include "core/time/Rx.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "player/wallet/TransactionTag.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(OutOfMovesBoosterOfferViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_description),
         FIELD(_amount), FIELD(_icon), FIELD(_buy));
MODAL(OutOfMovesBoosterOfferModal, OutOfMovesBoosterOfferController);

void OutOfMovesBoosterOfferController::Init(IContext& context) {
    ModalsController::Init(context);
    _config = context.Resolve<IConfig>();
    _uiWallet = context.Resolve<IUIWalletManager>();
    _wallet = context.Resolve<IWalletManager>();
    _playerManager = context.Resolve<IPlayerManager>();
    _localization = context.Resolve<ILocalizationManager>();
}

void OutOfMovesBoosterOfferController::SetupBooster(const std::string& boosterUid, base::Delegate<> onPurchase,
                                                    base::Delegate<> onCancel, Stage paletteStage) {
    _boosterUid = boosterUid;
    _onPurchase = std::move(onPurchase);
    _onClose = std::move(onCancel);
    _paletteStage = paletteStage;
    _pack.reset();
    for (const auto& [uid, row] : _config->Get<IAPStoreVirtualItemPackConfig>()) {
        if (row->ItemUid != boosterUid) continue;
        for (const auto& pack : row->Packs) {
            if (pack.Price && (!_pack || pack.Amount < _pack->Amount)) _pack = pack;
        }
        break;
    }
    if (!_pack) BDebug::LogError(LogCat::Store, "Missing config for: {}", boosterUid);
}

void OutOfMovesBoosterOfferController::OnShow() {
    ModalsController::OnShow();
    const auto booster = _config->Get<BoosterConfig>(_boosterUid);
    if (!_pack || !booster) {
        Rx::InvokeNextFrame({this, &ModalsController::Hide});
        return;
    }
    auto& view = View();
    view._title->text = _localization->getLocalizedTextWithArgs("MATCH3_BOOSTERIAP_POPUP_TITLE",
                                                                {_localization->getLocalizedText(booster->Name)});
    view._description->text = _localization->getLocalizedText(booster->Description);
    view._icon->sprite = engine::Asset<engine::Sprite>(booster->Thumbnail);
    view._amount->text = "×" + std::to_string(_pack->Amount);
    view._buy->SetupPrice(_pack->Price->Currencies);
    view._buy->Clicked.Add(this, &OutOfMovesBoosterOfferController::Buy);
    StagePaletteApplier::Apply(view.Owner(), _paletteStage);
}

void OutOfMovesBoosterOfferController::Buy() {
    if (!_pack) return;
    const auto level = _playerManager->CurrentLevel();
    const std::string levelUid =
        level ? level->LevelUid() : _playerManager->CurrentLocation()->GetHighestPassedLevelUid();
    auto purchase = Purchase(_pack->Price->Currencies, _boosterUid, levelUid, TransactionTag::OutOfMoves);
    if (!_wallet->TryToMakeTransaction(purchase.Earn(_boosterUid, _pack->Amount))) {
        View()._buy->OfferStore();
        return;
    }
    _uiWallet->TriggerTransactionsWithTag(TransactionTag::OutOfMoves);
    AudioProxy::PlaySound("ClaimPopupAppearing");
    _onClose = _onPurchase;
    Hide();
}

void OutOfMovesBoosterOfferController::OnPostHide() {
    _pack.reset();
    if (const auto answer = std::exchange(_onClose, nullptr)) answer();
}

}  // namespace Zelk
