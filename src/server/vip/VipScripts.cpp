#include "config/tables/Map.h"
#include "config/tables/Shop.h"
#include "config/tables/Store.h"
#include "protocol/backend/Vip.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/tables/GameTables.h"
#include "server/vip/VipLedger.h"

#include <algorithm>
#include <climits>

namespace Zelk::server {

namespace {

using Reason = ClaimVipLocationResponseCode;

constexpr int coinsWithoutSettings = 10;

int CoinsFor(Call& call, int VIPProductsMetaConfg::*amount) {
    const auto settings = GameTables::Of(call).TryGetDefaultFromDictionary<VIPProductsMetaConfg>();
    return settings ? (*settings).*amount : coinsWithoutSettings;
}

// False if it has been claimed before.
bool ClaimOnce(Call& call, std::string_view kind, const std::string& uid, int amount) {
    if (VipLedger::IsBooked(call, call.Sender(), kind, uid)) return false;
    VipLedger::Book(call, call.Sender(), kind, uid, amount);
    return true;
}

int PriceOf(Call& call, const std::string& productUid) {
    const auto product = GameTables::Of(call).Get<VIPProductsConfg>(productUid);
    if (!product) throw BackendError(400, Reason::NoSuchItem, "there is no such product");
    return product->Price;
}

void ClaimCoinsForWonder(Call& call, const BCClaimVIpWondersData& claim) {
    const int amount = CoinsFor(call, &VIPProductsMetaConfg::VipCoinsPerWonder);
    bool isAnyNew = false;
    for (const std::string& uid : claim.wonderUids) {
        if (uid.empty()) throw BackendError(400, Reason::NoSuchItem, "there is no such wonder");
        isAnyNew |= ClaimOnce(call, "wonder", uid, amount);
    }
    if (!isAnyNew) throw BackendError(400, Reason::LocationAlreadyClaimed, "these wonders have been claimed");
}

void ClaimCoinsForLocation(Call& call, const BCClaimVIpLocationData& claim) {
    const IConfig& tables = GameTables::Of(call);
    if (!tables.Get<LocationConfig>(claim.locationUid) && !tables.Get<ScenesConfig>(claim.locationUid)) {
        throw BackendError(400, Reason::NoSuchItem, "there is no such location");
    }
    if (!ClaimOnce(call, "location", claim.locationUid, CoinsFor(call, &VIPProductsMetaConfg::VipCoinsPerCity))) {
        throw BackendError(400, Reason::LocationAlreadyClaimed, "this location has been claimed");
    }
}

void ExchangeItem(Call& call, const BCExchangeItemData& exchange) {
    VipLedger::Book(call, call.Sender(), "exchange", exchange.itemUid, PriceOf(call, exchange.itemUid));
}

// Nothing is ever shipped, so the address is not kept.
void ClaimVIPProduct(Call& call, const BCClaimVipProductData& order) {
    const RawJson* named = order.message.Find("ProductUid");
    const auto productUid = JsonConvertExtensions::DeserializeObject<std::string>(named ? named->text : "null");
    const int price = PriceOf(call, productUid);
    if (price > VipLedger::BalanceOf(call, call.Sender()))
        throw BackendError(400, Reason::NotEnoughCoins, "not enough VIP coins");
    VipLedger::Book(call, call.Sender(), "order", productUid, -price);
}

// The server keeps no other currency.
void SetCurrency(Call& call, const BCDebugSetCurrencyData& data) {
    for (const BCDebugCurrencyInfo& currency : data.currencies) {
        if (currency.Uid != "vip") continue;
        const int64_t amount = std::clamp<int64_t>(currency.Amount, INT_MIN, INT_MAX);
        VipLedger::Book(call, call.Sender(), "debug", "",
                        amount - (currency.Reset ? VipLedger::BalanceOf(call, call.Sender()) : 0));
    }
}

std::string GiveVipCoins(Call& call, const Words& words) {
    for (const std::string& profileId : Accounts::MeantBy(call, words[0])) {
        VipLedger::Book(call, profileId, "operator", "", WholeNumber(words[1]));
    }
    return {};
}

}  // namespace

SERVER_CALL(Backend::ClaimVipForWonders, ClaimCoinsForWonder);
SERVER_CALL(Backend::ClaimVipForLocation, ClaimCoinsForLocation);
SERVER_CALL(Backend::ExchangeItemForVipCoins, ExchangeItem);
SERVER_CALL(Backend::ClaimVipProduct, ClaimVIPProduct);
SERVER_CALL(Backend::DebugSetCurrency, SetCurrency);
OPERATOR_COMMAND("vip", "PLAYER AMOUNT", "books VIP coins", GiveVipCoins);

}  // namespace Zelk::server
