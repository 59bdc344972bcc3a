#include "store/vip/VipProductsManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "config/IConfig.h"
#include "core/context/Services.h"
#include "core/device/Guid.h"
#include "core/log/BDebug.h"
#include "hud/frame/HudDoors.h"
#include "hud/wallet/IUIWalletManager.h"
#include "logic/bindings/BoundMember.h"
#include "logic/locks/ILockManager.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "protocol/backend/Vip.h"
#include "store/vip/VipProductsModal.h"

namespace Zelk {

SERVICE(VipProductsManager, IVipOffers);

std::string VipOrder::PictureName() const {
    for (const auto& [axis, value] : variant) {
        const std::string name = product->Thumbnail + "_" + PlainStoreName(value.substr(value.rfind('_') + 1));
        if (engine::Assets::Has<engine::Sprite>(name)) return name;
    }
    return product->Thumbnail;
}

bool VipProductsManager::IsOpen() const {
    return !_context->Resolve<ILockManager>()->IsLocked("vip", LockItemType::Other) ||
           _context->Resolve<IWalletManager>()->Balance().GetCurrencyDelta("vip") > 0;
}
BOUND_MEMBER("vip.IsOpen", &VipProductsManager::IsOpen);

base::Async<> VipProductsManager::ShowOffer(std::string monetizrTag) {
    std::shared_ptr<const VIPProductsConfg> product;
    for (const auto& [uid, row] : _context->Resolve<IConfig>()->Get<VIPProductsConfg>()) {
        if (row->MonetizrTag == monetizrTag) product = row;
    }
    if (!product) co_return BDebug::LogError(LogCat::Store, "Couldn't find product of {}", monetizrTag);
    auto pages = ShowVipProductsModal(*_context, product);
    co_await pages;
    if (_context) _context->Resolve<IStoreOpener>()->StartPurchasePath("VipProducts");
}

base::Async<bool> VipProductsManager::Order(VipOrder order) {
    Transaction price;
    price.Spend("vip", order.product->Price).AddTag(TransactionTag::VIP);
    price.SetAnalyticsData("in_game_purchase", "vip_shop", order.product->Uid);
    const auto wallet = _context->Resolve<IWalletManager>();
    if (!wallet->CanMakeTransaction(price)) co_return false;

    auto request = Send(order);
    const bool isAccepted = co_await request;
    if (!isAccepted || !_context) co_return isAccepted;
    _openOrderIds.erase(order.product->Uid);
    // A save that has come from the server meanwhile may have paid already.
    if (wallet->TryToMakeTransaction(price))
        _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::VIP);
    co_return true;
}

base::Async<bool> VipProductsManager::Send(VipOrder order) {
    const auto backend = _context->Resolve<BrainCloudManager>();
    const auto texts = _context->Resolve<ILocalizationManager>();
    base::OrderedMap<std::string, RawJson> details;
    const auto add = [&](const std::string& key, const std::string& value) {
        details[key] = RawJson{JsonConvertExtensions::SerializeObject(value)};
    };
    add("ProfileId", backend->ProfileId());
    add("ProductUid", order.product->Uid);
    for (const auto& [axis, value] : order.variant) add(texts->getLocalizedText(axis), texts->getLocalizedText(value));
    const ShippingAddress& address = order.address;
    add("FirstName", address.FirstName);
    add("LastName", address.LastName);
    add("Address1", address.Address1);
    add("Address2", address.Address2);
    add("City", address.City);
    add("Country", address.Country);
    add("Zip", address.Zip);
    if (!address.Province.empty()) add("Province", address.Province);
    add("Email", address.Email);
    add("Phone", address.Phone);

    if (!_openOrderIds.contains(order.product->Uid)) _openOrderIds[order.product->Uid] = NewGuid();
    const std::string orderId = _openOrderIds[order.product->Uid];
    constexpr int attempts = 2;
    constexpr float secondsBetween = 1.5f;
    for (int attempt = 1; _context; attempt++) {
        try {
            const auto request = backend->Send(Backend::ClaimVipProduct, details, orderId);
            co_await request;
            co_return true;
        } catch (const BackendError& error) {
            // Without an answer it may have arrived all the same.
            const bool isUnanswered = error.IsUnanswered() && backend->IsAuthenticated();
            if (!isUnanswered || attempt == attempts) co_return false;
        }
        co_await base::RealSeconds(secondsBetween);
    }
    co_return false;
}

}  // namespace Zelk
