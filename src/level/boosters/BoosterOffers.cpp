/*
 * Fills the widgets that sell or suggest boosters. The two offer views draw themselves from a
 * config row and pass a click on as an event with the row's uid, so buying is left to the
 * listener. The modal controller picks an owned booster in Show, remembers its uid and equips it
 * in OnUseClick. Show does not ask IsCanShowModalForInventory, so that is up to the caller.
 */
#include "level/boosters/BoosterOffers.h"

#include "base/Random.h"
#include "core/text/TextUtility.h"
#include "player/Inventory.h"
#include "player/Player.h"

namespace Zelk {

DESCRIBE(BuyBoostOfferItem, BASE(engine::Component), FIELD(_icon), FIELD(_amount), FIELD(_discount), FIELD(_buyButton),
         FIELD(_mostPopularIcon));
DESCRIBE(IAPBoostOfferView, BASE(engine::Component), FIELD(_offerIcon), FIELD(_offerName), FIELD(_offerDescription),
         FIELD(_buyOfferButton));
DESCRIBE(UseBoostViewPresenter, BASE(ModalsViewPresenter), FIELD(_useButton), FIELD(_localizedBoostText),
         FIELD(_boostImage));

static constexpr const char* suggestedBoosters[] = {"bomb", "lightningstrike", "linecrush"};

void BuyBoostOfferItem::Init(ILocalizationManager& localization, const BoosterOfferConfig& offer, bool mostPopular) {
    _icon->sprite = engine::Asset<engine::Sprite>(offer.Thumbnail);
    _amount->text = localization.getLocalizedTextWithArgs("BUY_BOOST_GET", {ToCurrency(offer.Amount)});
    // A discount below 1 blanks the label, so that no text from an earlier Init stays.
    _discount->text =
        offer.Discount < 1 ? "" : localization.getLocalizedTextWithArgs("BUY_BOOST_SAVE", {offer.Discount});
    _buyButton->SetupPrice(offer.Price ? offer.Price->Currencies : PriceDict());
    // Init may run again on the same row; without this, a click would also report the earlier uid.
    _buyButton->Clicked.RemoveAll(this);
    _buyButton->Clicked.Add(this, [this, uid = std::string(offer.Uid)] { Bought(uid); });
    _mostPopularIcon->SetActive(mostPopular);
}

void IAPBoostOfferView::Setup(ILocalizationManager& localization, const IAPStoreVirtualItemPackConfig& offer) {
    constexpr int amount = 9;
    const auto pack = std::ranges::find(offer.Packs, amount, &PBConfig::IAPStoreVirtualItemPackDescription::Amount);
    // The card hides if there is no pack of exactly 9, if that pack has no price, or if the price
    // has no "regular" part.
    if (pack == offer.Packs.end() || !pack->Price || !pack->Price->Currencies.contains("regular")) return Hide();
    Owner().SetActive(true);
    _offerIcon->sprite = engine::Asset<engine::Sprite>(offer.Icon);
    _offerName->text = localization.getLocalizedText(offer.Name) + " x" + std::to_string(amount);
    _offerDescription->text = localization.getLocalizedText(offer.Description);
    _buyOfferButton->SetupPrice({{"regular", *pack->Price->Currencies.Find("regular")}});
    _buyOfferButton->Clicked.RemoveAll(this);
    _buyOfferButton->Clicked.Add(this, [this, uid = std::string(offer.Uid)] { OnOfferPurchaseClicked(uid); });
}

bool UseBoostModalController::IsCanShowModalForInventory(const Inventory& inventory, ILockManager& locks) {
    const auto isPacked = [&](const char* booster) { return inventory.IsEquippedAutoBooster(booster); };
    const auto isLocked = [&](const char* booster) { return locks.IsLocked(booster, LockItemType::Booster); };
    // One packed booster from the list is enough to refuse, while locks refuse only if they hold
    // the whole list.
    return std::ranges::none_of(suggestedBoosters, isPacked) && !std::ranges::all_of(suggestedBoosters, isLocked);
}

std::string UseBoostModalController::SelectAvailableBoostUid(const Inventory& inventory) {
    std::vector<std::string> owned;
    for (const char* booster : suggestedBoosters) {
        if (inventory.HasBooster(booster)) owned.push_back(booster);
    }
    // A kind stands in the list once, however many are owned: 5 bombs and 1 linecrush make two
    // entries, not six.
    return owned.empty() ? "" : owned[size_t(base::Random::Shared().Range(0, int(owned.size())))];
}

void UseBoostModalController::Show() {
    _currentSelectedBoost = SelectAvailableBoostUid(_services->Resolve<IPlayerManager>()->Player()->Inventory());
    const auto booster = _services->Resolve<IConfig>()->Get<BoosterConfig>(_currentSelectedBoost);
    if (!booster) return View().ImmediateHide();
    View()._boostImage->sprite = engine::Asset<engine::Sprite>(booster->Thumbnail);
    View()._localizedBoostText->text = _services->Resolve<ILocalizationManager>()->getLocalizedText(booster->Name);
    View()._useButton->Clicked.Add(this, &UseBoostModalController::OnUseClick);
    ModalsController::Show();
}

void UseBoostModalController::OnUseClick() {
    // Taking the uid out leaves it empty for a second click, so one Show equips at most one
    // booster.
    const std::string booster = std::exchange(_currentSelectedBoost, {});
    if (!booster.empty()) _services->Resolve<IPlayerManager>()->Player()->Inventory().EquipAutoBooster(booster);
    Hide();
}

}  // namespace Zelk
