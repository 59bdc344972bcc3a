#include "config/tables/Events.h"
#include "config/tables/Map.h"
#include "config/tables/Shop.h"
#include "config/tables/Store.h"
#include "core/time/Schedule.h"
#include "protocol/backend/Vip.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Saves.h"
#include "server/tables/GameTables.h"
#include "server/vip/VipLedger.h"

#include <algorithm>
#include <climits>

namespace Zelk::server {

// Items that have been paid for and still lie in the stored save, which has `held` of that kind.
SERVER_TABLES("vip exchanges", R"(
    CREATE TABLE vip_exchanges (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        item TEXT NOT NULL, held INTEGER NOT NULL, paid INTEGER NOT NULL, PRIMARY KEY (profile_id, item));
)");
IS_COPIED(vip_exchanges, profile_id, "item, held, paid");

namespace {

using Reason = ClaimVipLocationResponseCode;

constexpr int coinsWithoutSettings = 10;

int CoinsFor(Call& call, int VIPProductsMetaConfg::* amount) {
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

// The wonders of a pop-up city are restored anew in each run of its event, so the books tell the runs apart.
std::string RunOfCity(Call& call, const std::string& cityUid) {
    const IConfig& tables = GameTables::Of(call);
    const auto meta = tables.GetDefault<GameEventMetaConfig>();
    Schedule schedule(std::chrono::hours(meta->UtcHourToStart) + std::chrono::minutes(meta->UtcMinuteToStart),
                      SchedulableConfig::DayOf(meta->RelativeTimelineStart));
    for (const auto& [uid, event] : tables.Get<GameEventConfig>()) schedule.Add(SchedulableConfig::Of(*event));

    std::optional<base::Moment> lastStart;
    for (const auto& [uid, event] : tables.Get<GameEventConfig>()) {
        if (event->LevelsConfigName != cityUid) continue;
        const auto run = schedule.Last(SchedulableConfig::Of(*event), call.now);
        if (run && run->start <= call.now) lastStart = std::max(lastStart.value_or(run->start), run->start);
    }
    return lastStart ? " " + std::to_string(lastStart->time_since_epoch().count()) : "";
}

// The game sends its list again until it succeeds: a repeat is no failure, and a wonder that the tables have lost must
// not block the others.
void ClaimCoinsForWonder(Call& call, const BCClaimVIpWondersData& claim) {
    const int amount = CoinsFor(call, &VIPProductsMetaConfg::VipCoinsPerWonder);
    bool isAnyKnown = false;
    for (const std::string& uid : claim.wonderUids) {
        const auto wonder = GameTables::Of(call).Get<MapPlaceableConfig>(uid);
        if (!wonder || wonder->Fake) continue;
        isAnyKnown = true;
        ClaimOnce(call, "wonder", uid + RunOfCity(call, wonder->LocationUid), amount);
    }
    if (!isAnyKnown) throw BackendError(400, Reason::NoSuchItem, "there is no such wonder");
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

// The game gives the item up only when it hears of success. So one that asks again is told so again, but not paid.
void ExchangeItem(Call& call, const BCExchangeItemData& exchange) {
    const std::string &player = call.Sender(), &item = exchange.itemUid;
    const int price = PriceOf(call, item), held = Saves::ItemsHeldBy(call, player, item);
    if (held == 0) throw BackendError(400, Reason::NoSuchItem, "the player has no such item");
    const bool isUnpaid = call.db.Run("INSERT INTO vip_exchanges (profile_id, item, held, paid) VALUES (?, ?, ?, 1) "
                                      "ON CONFLICT DO UPDATE SET paid = paid + 1 WHERE paid < held",
                                      player, item, held);
    if (isUnpaid) VipLedger::Book(call, player, "exchange", item, price);
}

void SettleExchanges(Call& call, const std::string& profileId) {
    for (const Row& row : call.db.Rows("SELECT item FROM vip_exchanges WHERE profile_id = ?", profileId)) {
        const std::string item = row.Text(0);
        call.db.Run(
            "UPDATE vip_exchanges SET paid = paid - max(0, held - ?1), held = ?1 WHERE profile_id = ?2 AND item = ?3",
            Saves::ItemsHeldBy(call, profileId, item), profileId, item);
        call.db.Run("DELETE FROM vip_exchanges WHERE profile_id = ? AND paid <= 0", profileId);
    }
}

void ForgetExchanges(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM vip_exchanges WHERE profile_id = ?", profileId);
}

// Nothing is ever shipped, so the address is not kept. The game does not keep it either: without one it only asks
// whether an order has arrived whose reply it has not heard.
void ClaimVIPProduct(Call& call, const BCClaimVipProductData& order) {
    const RawJson* named = order.message.Find("ProductUid");
    const auto productUid = JsonConvertExtensions::DeserializeObject<std::string>(named ? named->text : "null");
    if (order.orderId.empty() || order.orderId.size() > 64) throw base::BadData("an order needs an id");
    const std::string entry = productUid + " " + order.orderId;
    if (VipLedger::IsBooked(call, call.Sender(), "order", entry)) return;
    const int price = PriceOf(call, productUid);
    if (!order.message.contains("Address1")) throw BackendError(400, Reason::NoSuchItem, "no such order has arrived");
    if (price > VipLedger::BalanceOf(call, call.Sender()))
        throw BackendError(400, Reason::NotEnoughCoins, "not enough VIP coins");
    VipLedger::Book(call, call.Sender(), "order", entry, -price);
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
SERVER_HOOK(SaveStored, SettleExchanges);
SERVER_HOOK(ProgressReset, ForgetExchanges);
OPERATOR_COMMAND("vip", "PLAYER AMOUNT", "books VIP coins", GiveVipCoins);

}  // namespace Zelk::server
