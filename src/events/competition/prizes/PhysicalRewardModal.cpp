/*
 * Shows a won physical prize and lets the player claim it. The portrait asks for contact details,
 * which go into the player's profile; the hat and the T-shirt can be exchanged for vip coins. An
 * exchange runs from OnExchangeButton, which checks price and inventory, to Exchange, which asks
 * the server first and changes the wallet only after its consent. It may outlast the window, so
 * each step after the wait checks again what still holds.
 */
#include "events/competition/prizes/PhysicalRewardModal.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "config/IConfig.h"
#include "config/tables/Shop.h"
#include "core/device/Preferences.h"
#include "core/log/BDebug.h"
#include "events/competition/prizes/CompetitionEventLotteryInfo.h"
#include "events/competition/prizes/RewardsContactDataManager.h"
#include "hud/frame/HudDoors.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Inventory.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "protocol/backend/Vip.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/widgets/amounts/CurrencyIcon.h"
#include "ui/widgets/amounts/UIRewardComponent.h"

namespace Zelk {

class PhysicalRewardModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    // Shows either the form or the exchange, never both, and ends any loading state. A caller that
    // needs the loading state must therefore set it afterwards.
    void ShowPrize(const std::string& itemUid, bool asksForAddress) {
        _prize->sprite = CurrencyIcon(itemUid);
        _contactInfoForm->Owner().SetActive(asksForAddress);
        _exchangeHolder->SetActive(!asksForAddress);
        SetLoading(false);
    }
    // The button gives way to the loading sign, so it can't be tapped while a request runs.
    void SetLoading(bool loading) {
        _loadingHolder->SetActive(loading);
        _exchangeButton->Owner().SetActive(!loading);
    }

    base::Ref<CompetitionEventLotteryInfo> _contactInfoForm;
    base::Ref<engine::Button> _exchangeButton;
    base::Ref<UIRewardComponent> _price;

private:
    base::Ref<engine::Image> _prize;
    base::Ref<engine::SceneObject> _exchangeHolder, _loadingHolder;
};
DESCRIBE(PhysicalRewardModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_contactInfoForm), FIELD(_exchangeButton),
         FIELD(_price), FIELD(_prize), FIELD(_exchangeHolder), FIELD(_loadingHolder));

class PhysicalRewardModalController : public BaseModalsController<PhysicalRewardModalViewPresenter> {
public:
    // Must be called before OnShow, which chooses between form and exchange by this uid.
    void SetReward(std::string rewardUid) { _rewardUid = std::move(rewardUid); }

protected:
    void OnShow() override;

private:
    void StoreContactData(const std::string& email, const std::string& phone);
    void OnExchangeButton();
    base::Async<> Exchange(std::string item);
    base::Async<bool> AskServerToExchange(std::string item);
    int GetVipPrice(const std::string& item) const;

    std::string _rewardUid;
    base::Async<> _exchange;  // it goes on when the window is closed meanwhile
};
MODAL(PhysicalRewards, PhysicalRewardModalController);

void PhysicalRewardModalController::OnShow() {
    using Prizes = RewardsContactDataManager;
    // The store opener is optional; without it the window opens all the same.
    if (const auto store = _services->Find<IStoreOpener>()) store->StartPurchasePath("physical_reward");
    ModalsController::OnShow();
    // Kept as seconds since the epoch by the server's clock, so a change of the device's clock
    // doesn't affect it.
    _services->Resolve<Preferences>()->SetFloat(
        "RewardsContactLastShown", std::chrono::duration<double>(base::Clock::ServerNow().time_since_epoch()).count());

    View().ShowPrize(_rewardUid, _rewardUid == Prizes::Portrait);
    if (_rewardUid == Prizes::Portrait) {
        const ProfileDataModel& profile = _services->Resolve<IAccountManager>()->Profile().Data();
        CompetitionEventLotteryInfo& form = *View()._contactInfoForm;
        // A player whose address is already known goes straight to the thanks. There is no draw
        // here, so the current time stands in for its end.
        form.Setup(!profile.ProvidedEmail.empty(), base::Clock::ServerNow(), profile, ContactInfoType::Rewards);
        form.Submitted.Add(this, &PhysicalRewardModalController::StoreContactData);
        form.BackPressed.Add(this, &PhysicalRewardModalController::Hide);
    } else {
        View()._price->SetupReward({{"vip", GetVipPrice(_rewardUid)}});
        View()._exchangeButton->Clicked.Add(this, &PhysicalRewardModalController::OnExchangeButton);
        // Has to follow ShowPrize, which turns loading off: an exchange begun before the window
        // was closed may still be running when it opens again.
        View().SetLoading(!_exchange.IsDone());
    }
}

void PhysicalRewardModalController::StoreContactData(const std::string& email, const std::string& phone) {
    const auto account = _services->Resolve<IAccountManager>();
    // The profile is changed first, so that the remote update finds the new values.
    account->Profile().UpdateEmailAndPhoneNumber(email, phone);
    account->UpdateRemoteUserProfileIfNeeded();
}

// 0 means that the config has no such product. OnShow then displays 0, and OnExchangeButton
// refuses the exchange.
int PhysicalRewardModalController::GetVipPrice(const std::string& item) const {
    const auto product = _services->Resolve<IConfig>()->Get<VIPProductsConfg>(item);
    return product ? product->Price : 0;
}

void PhysicalRewardModalController::OnExchangeButton() {
    // One exchange at a time; a further tap during it is ignored.
    if (!_exchange.IsDone()) return;
    // Without this check an item with no price would be given up for nothing.
    if (GetVipPrice(_rewardUid) == 0) {
        BDebug::LogError(LogCat::General, "Couldn't find price of {}", _rewardUid);
        Hide();
    } else if (!_services->Resolve<IPlayerManager>()->PlayerInventory().HasItem(_rewardUid)) {
        BDebug::LogError(LogCat::General,
                         "Couldn't exchange tshirt for vip coins because it is missing in inventory, you shouldn't be "
                         "allowed to exchange");
        Hide();
    } else {
        // Kept in the field so that later taps and openings can see whether it is done.
        _exchange = Exchange(_rewardUid);
    }
}

// Turns a backend error into false, so that Exchange has a single result to test. Other exceptions
// pass through.
base::Async<bool> PhysicalRewardModalController::AskServerToExchange(std::string item) {
    try {
        const auto request = _services->Resolve<BrainCloudManager>()->Send(Backend::ExchangeItemForVipCoins, item);
        co_await request;
        co_return true;
    } catch (const BackendError&) {
        co_return false;
    }
}

// The item is taken by value, since SetReward may change _rewardUid while the server is being
// asked.
base::Async<> PhysicalRewardModalController::Exchange(std::string item) {
    View().SetLoading(true);
    const auto request = AskServerToExchange(item);
    const bool isExchanged = co_await request;
    // The services may be gone after the wait, and everything below needs them.
    if (!_services) co_return;
    // Read before Hide, which would change the answer. The error window and the visit to the store
    // are meant only for a player who is still here; the transaction is made either way.
    const bool isOpen = IsVisible();
    if (isOpen) Hide();
    if (!isExchanged) {
        if (isOpen) _services->Resolve<GenericModalFactory>()->ShowVipProductsNoConnectionModal();
        co_return;
    }

    // The save may have been replaced meanwhile.
    if (!_services->Resolve<IPlayerManager>()->PlayerInventory().HasItem(item)) co_return;
    // Both sides go into one transaction: at a price of 50 it earns 50 vip and spends 1 of the
    // item.
    Transaction exchange;
    exchange.Earn("vip", GetVipPrice(item)).Spend(item, 1).AddTag(TransactionTag::VIP);
    exchange.SetAnalyticsData("in_game_purchase", "vip_exchange", item);
    _services->Resolve<IWalletManager>()->MakeTransaction(exchange);
    if (isOpen) VisitStore(*_services, {.category = "vip"});
}

base::Async<ModalEnd> ShowPhysicalReward(IContext& context, std::string rewardUid) {
    using Prizes = RewardsContactDataManager;
    // The controller takes whatever isn't the portrait for something to exchange, so unknown uids
    // must be stopped here, before a window opens.
    if (rewardUid != Prizes::Portrait && rewardUid != Prizes::Hat && rewardUid != Prizes::TShirt) {
        BDebug::LogError(LogCat::Reward, "Unsupported reward type {}", rewardUid);
        co_return ModalEnd::Dropped;
    }
    // The uid is copied into the setup; the result arrives when the window has ended.
    const auto window = context.Resolve<IModalsBuilder>()->Open<PhysicalRewardModalController>(
        [rewardUid](auto& modal) { modal.SetReward(rewardUid); }, {.mode = ShowMode::Delayed});
    co_return co_await window;
}

}  // namespace Zelk
