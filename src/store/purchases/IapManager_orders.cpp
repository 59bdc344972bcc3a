/*
 * Takes orders from delivery to a saved payment. OnOrder enters one into _openOrders and starts
 * Settle, which has the server validate it, pays it, forces a save and then confirms it to the
 * store. If validation fails, the entry stays parked, with its task done, until a timer, a
 * sign-in, a reconnection or a new delivery starts Settle again. PayOrdersOfAccount is a second
 * way to Pay, from the server's list of orders. Both rely on the PaidOrders of the save, so that
 * no order id is paid twice into it.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "base/Patience.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/events/CurrencyFlowEvent.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "logic/bindings/LuaManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/IapPurchasedEvent.h"
#include "player/Player.h"
#include "protocol/backend/Receipts.h"
#include "store/purchases/IapManager.h"
#include "store/purchases/PurchasePath.h"

#include <fmt/chrono.h>

namespace Zelk {

void IapManager::OnOrder(const Order& order) {
    const std::string& id = order.TransactionID;
    CrashLoggerService::Log("OnPurchasedSucceed " + order.ToString());
    // A repeated delivery must not overwrite the entry. It serves as a chance to retry what is
    // parked, while an order that is still settling is left alone.
    if (_openOrders.contains(id)) return RetryParkedOrders();
    Analytics::LogEvent(IAPNativeDialogCallBackReceivedEvent("success", order.StoreSpecificId));

    // An older order of the same product may arrive while the payment dialog is still open, or may
    // be in the save already. Neither is what the player waits for, so neither is tied to
    // _started.
    const bool isStartedOne = _started && _started->orderId.empty() && _started->productId == order.StoreSpecificId &&
                              !_store->IsAskingForPayment() && !IsPaid(order);
    if (isStartedOne) _started->orderId = id;
    // The entry has to exist before Settle starts, because Validate writes its renewals there.
    _openOrders[id] = {order};
    auto settling = Settle(order);
    // Settle may have run to its end within the call and erased the entry, so it is looked up
    // again.
    if (OpenOrder* open = _openOrders.Find(id)) open->settling = settling;
}

// Takes the order by value, since the caller's reference may be gone after the first co_await.
base::Async<> IapManager::Settle(Order order) {
    const std::optional<TransactionSummary> summary = co_await Validate(order);
    if (!summary) {
        BDebug::LogWarning(LogCat::Iap, "Failed to validate IAP :{}", order.ToString());
        Analytics::LogEvent(IAPVerificationEvent("fail", order.StoreSpecificId));
        Analytics::LogEvent(IAPResultEvent("fail", order.StoreSpecificId, "VerificationFailed"));
        // One timer serves all parked orders, so a second failure does not start another while it
        // runs.
        if (_retrying.IsDone()) _retrying = RetryLater();
        // This frees the waiting caller but keeps the order open. When a retry pays it, nobody
        // awaits it any more and PaidUnasked tells of it.
        if (IsAwaited(order)) EndStarted({PurchaseOutcome::Pending});
        co_return;
    }
    CrashLoggerService::Log(
        fmt::format("OnPurchaseVerified product:{} summary:{}", order.ToString(), summary->ToString()));

    // An order that the server knows already is paid all the same unless the save knows it too: the first reply may
    // have been lost.
    const auto& details = *summary->transactionDetails;
    const auto detail = std::ranges::find(details, order.StoreSpecificId, &TransactionDetail::ProductId);
    const ProductData* product = FindByStoreId(order.StoreSpecificId);
    // Answered is not the same as accepted: with processedCount 0, unprocessedCount 1 and a
    // matching detail that is not Processed, nothing is paid, yet the store may forget the order.
    const bool isAnswered = detail != details.end() && (summary->processedCount > 0 || summary->unprocessedCount > 0);
    // Copied, because product points into _items, which a table update can rebuild during the save
    // below.
    const std::string uid = product ? product->ID : "";
    Granted goods;
    if (!isAnswered) {
        BDebug::LogError(LogCat::Iap, "Trying to verify a purchase with an invalid product list.");
    } else if (!detail->Processed || !product) {
        BDebug::LogError(LogCat::Iap, "Invalid Product :{} duplicated: {}", detail->ProductId, detail->Duplicated);
    } else {
        goods = Pay(order, *product);
        // Pay gives nothing for an order that the save already holds, so a repeated one is not
        // reported again but can still be confirmed.
        if (goods) ReportPurchase(order, *product);
    }

    // Without a product the goods are unknown, so the store keeps the order and a later table may
    // bring the product back.
    const bool mayBeForgotten = isAnswered && product;
    // The save comes before the confirmation. If the game stops between them, the store delivers
    // the order again and IsPaid prevents a second payment; the other way round the goods could be
    // lost.
    const bool isSaved = co_await _context->Resolve<IPlayerManager>()->ForceSave();
    if (mayBeForgotten && isSaved) _store->ConfirmPendingPurchase(order);
    // Erased even if it was not confirmed, so that OnOrder treats the next delivery as a new
    // order. ReportPurchase reads this entry and therefore has to run earlier.
    _openOrders.erase(order.TransactionID);
    if (IsAwaited(order)) {
        EndStarted({goods ? PurchaseOutcome::Paid : PurchaseOutcome::Failed, goods});
    } else if (goods) {
        PaidUnasked({uid});
    }
}

// --- The server's word ---

// Nothing if the server could not be asked.
base::Async<std::optional<TransactionSummary>> IapManager::Validate(Order order) {
    // The server is asked at most four times: renewals runs from 0 to 3, and at 3, the
    // FailedRecoveryLimit, the loop ends before another renewal. Without a session it goes
    // straight to renewing.
    for (int renewals = 0; _store && Connectivity::Reachable; renewals++) {
        _openOrders[order.TransactionID].renewals = renewals;
        if (_backend->IsAuthenticated()) {
            try {
                auto asking = _backend->ValidateIap(order.StoreSpecificId, order.TransactionID, order.Receipt);
                const BCIapData reply = co_await asking;
                co_return reply.transactionSummary;
            } catch (const BackendError& error) {
                const bool isSessionLost = error.Is(BrainCloudError::SessionExpired) ||
                                           error.Is(BrainCloudError::NoSession) ||
                                           error.Is(BrainCloudError::ClientDisabled);
                // Other errors would not be cured by a new session, so they end the loop and the
                // order is parked. The renewal itself stands below the handler, because C++ allows
                // no co_await inside a catch block.
                if (!isSessionLost) break;
            }
        }
        if (renewals == FailedRecoveryLimit) break;
        const bool isRenewed = co_await RenewSession();
        if (!isRenewed) break;
    }
    co_return std::nullopt;
}

base::Async<bool> IapManager::RenewSession() {
    // Taken before the event is sent, so that even an immediate sign-in counts. Any sign-in will
    // do, so one can serve several waiting orders.
    const int signInsBefore = _signIns;
    if (_store) _context->Resolve<MessageDispatcher>()->TriggerEvent(SessionRenewEvent{});
    base::Patience patience("a new session", 12);
    while (_store && _signIns == signInsBefore && patience.Lasts()) co_await base::NextFrame();
    co_return _signIns != signInsBefore;
}

// Two orders that each lose their session would otherwise wake each other for ever.
void IapManager::OnSignedIn() {
    _signIns++;
    PayOrdersOfAccount();
    const auto isParked = [](const auto& open) { return open.second.settling.IsDone(); };
    if (std::all_of(_openOrders.begin(), _openOrders.end(), isParked)) RetryParkedOrders();
}

void IapManager::RetryParkedOrders() {
    if (!Connectivity::Reachable) return;
    // Settle may erase entries from _openOrders before it returns, so the orders are copied out
    // before any is started.
    std::vector<Order> parked;
    for (const auto& [id, open] : _openOrders) {
        if (open.settling.IsDone()) parked.push_back(open.order);
    }
    for (const Order& order : parked) {
        auto settling = Settle(order);
        if (OpenOrder* open = _openOrders.Find(order.TransactionID)) open->settling = settling;
    }
}

// For a reply that was lost on a line that otherwise works.
base::Async<> IapManager::RetryLater() {
    // The pauses are 15, 30, 60, 120, 240 and 480 seconds, then 600 each time. The loop ends once
    // no order is open, and a later failure begins at 15 again.
    constexpr double firstPause = 15, longestPause = 600;
    for (double pause = firstPause; !_openOrders.empty(); pause = std::min(pause * 2, longestPause)) {
        co_await base::RealSeconds(pause);
        RetryParkedOrders();
    }
}

bool IapManager::IsOnItsWay(std::string_view uid) const {
    return std::ranges::any_of(_openOrders, [&](const auto& open) {
        const ProductData* product = FindByStoreId(open.second.order.StoreSpecificId);
        return product && product->ID == uid;
    });
}

// --- The goods ---

bool IapManager::IsPaid(const Order& order) const {
    const auto& paid = _context->Resolve<IPlayerManager>()->Player()->PlayerDO().PaidOrders;
    return std::ranges::count(paid, order.TransactionID) > 0;
}

Granted IapManager::Pay(const Order& order, const ProductData& product) {
    const auto row = GetIapConfig(product.ID);
    if (!row || IsPaid(order)) return {};
    const auto playerManager = _context->Resolve<IPlayerManager>();
    // Keeps a save from falling between the order's id and its goods, which would store one
    // without the other.
    const base::Hold oneSave = playerManager->HoldSaves();
    // Entered before anything is granted, so that code called from here on already finds the order
    // paid.
    playerManager->Player()->PlayerDO().PaidOrders.push_back(order.TransactionID);
    playerManager->RecordIap(row->Uid, row->PriceUsd);
    _payments++;

    Transaction reward;
    reward.Buy(GoodsOf(*row));
    reward.SetAnalyticsData("in_app_purchase", CurrencyFlow::GetTypeFromIapConfig(row->Type, row->Uid), row->Uid);
    // The caller's tag is still there because Settle calls EndStarted only after Pay.
    reward.AddTag(IsAwaited(order) ? _started->transactionTag : TransactionTag::IAP);
    Granted goods = _context->Resolve<Rewards>()->Grant(std::move(reward));
    if (IapType(row->Type) == IapType::Other && row->RewardOrdered && !row->RewardOrdered->Expression.empty())
        _context->Resolve<LuaManager>()->Evaluate(row->RewardOrdered->Expression);

    base::Guard([&] {
        _context->Resolve<MessageDispatcher>()->TriggerEvent(
            IapPurchasedEvent{row->PriceUsd, row->Uid, order.TransactionID});
    });
    return goods;
}

// It was reported on the device that has sold it.
base::Async<bool> IapManager::PayOrdersOfAccount() {
    const auto account = _context->Resolve<IAccountManager>();
    if (!_hasScreen || !_backend->IsAuthenticated()) co_return false;
    std::vector<BCOrder> orders;
    try {
        orders = co_await _backend->Send(Backend::ListOrders);
    } catch (const BackendError&) {
        co_return false;  // the next sign-in asks again
    }
    // A save that waits to replace this one will be asked for itself.
    if (!_store || account->RemoteProgressSelected()) co_return true;

    std::vector<std::string> paid;
    for (const BCOrder& order : orders) {
        // Open orders are left to Settle. Were one paid here, Pay would return nothing there and a
        // waiting player would be told Failed.
        const ProductData* product = _openOrders.contains(order.OrderId) ? nullptr : FindByStoreId(order.ProductId);
        if (!product) continue;
        const std::string uid = product->ID;
        // The receipt can stay empty, since Pay reads nothing of the order but its TransactionID.
        if (Pay({order.ProductId, order.OrderId, ""}, *product)) paid.push_back(uid);
    }
    if (paid.empty()) co_return true;
    // The result is not needed: if this save is lost, the ids are lost with the goods, and the
    // next list pays the orders again.
    co_await _context->Resolve<IPlayerManager>()->ForceSave();
    if (_store) PaidUnasked(paid);
    co_return true;
}

// Expects that Pay has just succeeded, which proves that the row exists, and that the order is
// still in _openOrders, where the subscript would otherwise create an empty entry.
void IapManager::ReportPurchase(const Order& order, const ProductData& product) {
    const auto row = GetIapConfig(product.ID);
    Analytics::LogIapCurrency({.EventId = order.TransactionID,
                               .Price = row->PriceUsd,
                               .LocalizePrice = product.LocalizedPrice,
                               .ProductId = row->Uid,
                               .StoreProductId = order.StoreSpecificId,
                               .ProductFamily = row->Category,
                               .Receipt = order.Receipt,
                               .IsoCurrency = product.IsoCurrencyCode,
                               .PurchaseSource = _purchaseSource,
                               .PurchasePathString = _context->Resolve<PurchasePath>()->GetPath(),
                               .Retries = _openOrders[order.TransactionID].renewals});
    // Uses the server's clock in UTC, so the device's own time and zone do not change the day.
    const std::tm today = fmt::gmtime(std::chrono::system_clock::to_time_t(base::Clock::ServerNow()));
    Analytics::SetUserProperty("last_purchase_date", fmt::format("{:%B %d, %Y}", today));
    Analytics::LogEvent(IAPVerificationEvent("success", order.StoreSpecificId));
    Analytics::LogEvent(IAPResultEvent("success", order.StoreSpecificId));
}

}  // namespace Zelk
