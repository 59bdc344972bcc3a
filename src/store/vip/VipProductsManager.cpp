/*
 * Takes orders for VIP products and sees them through, even when an answer is lost or the game
 * ends. Order checks the balance and gathers the details, and Send starts a request or joins the
 * one already running for that product. SendUntilKnown records an open deed in the player's save
 * before it asks the backend; an answer closes the deed, notes the outcome and, if the order was
 * accepted, takes the coins. SettleOrders sends deeds that are still open once more. The outcome
 * stays noted until MarkTold removes it, as the popup handler does when it tells the player.
 */
#include "store/vip/VipProductsManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "config/IConfig.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "hud/frame/HudDoors.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/wallet/IUIWalletManager.h"
#include "logic/bindings/BoundMember.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "player/OpenDeeds.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "protocol/backend/Vip.h"
#include "store/vip/VipProductsModal.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

SERVICE(VipProductsManager, IVipOffers);

// Among the open deeds, and then its outcome, until the player has read of it.
static constexpr const char *openOrder = "vip_order", *orderNews = "vip_order_news";
// Kept as numbers in the player's save, so a changed value would misread outcomes noted earlier.
enum OrderOutcome { Booked = 1, Refused = 2 };

static Transaction PriceOf(const VIPProductsConfg& product) {
    Transaction price;
    // Order uses this tag to find the payment it has the wallet display show.
    price.Spend("vip", product.Price).AddTag(TransactionTag::VIP);
    price.SetAnalyticsData("in_game_purchase", "vip_shop", product.Uid);
    return price;
}

std::string VipOrder::PictureName() const {
    for (const auto& [axis, value] : variant) {
        // The part after the last underscore names the picture: "COLOR_RED" gives "RED". Without
        // an underscore rfind gives npos, which plus one is 0, so the whole value is used. The
        // first axis with a matching sprite wins.
        const std::string name = product->Thumbnail + "_" + PlainStoreName(value.substr(value.rfind('_') + 1));
        if (engine::Assets::Has<engine::Sprite>(name)) return name;
    }
    return product->Thumbnail;
}

bool VipProductsManager::IsOpen() const {
    // Whoever owns VIP coins gets in even while the feature is locked.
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
    // The context may be gone after a wait, so it is tested again before use.
    if (_context) _context->Resolve<IStoreOpener>()->StartPurchasePath("VipProducts");
}

base::Async<bool> VipProductsManager::Order(VipOrder order) {
    const auto wallet = _context->Resolve<IWalletManager>();
    // This only tests the balance. Nothing is taken until the backend has accepted the order, and
    // a false from here leaves no deed behind.
    if (!wallet->CanMakeTransaction(PriceOf(*order.product))) co_return false;
    auto request = Send(order.product->Uid, DetailsOf(order));
    const bool isAccepted = co_await request;
    if (isAccepted && _context)
        _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::VIP);
    co_return isAccepted;
}

VipProductsManager::Details VipProductsManager::DetailsOf(const VipOrder& order) const {
    const auto texts = _context->Resolve<ILocalizationManager>();
    Details details;
    const auto add = [&](const std::string& key, const std::string& value) {
        details[key] = RawJson{JsonConvertExtensions::SerializeObject(value)};
    };
    // Axis and value go out as the texts of the player's current language, not as their ids.
    for (const auto& [axis, value] : order.variant) add(texts->getLocalizedText(axis), texts->getLocalizedText(value));
    const ShippingAddress& address = order.address;
    add("FirstName", address.FirstName);
    add("LastName", address.LastName);
    add("Address1", address.Address1);
    add("Address2", address.Address2);
    add("City", address.City);
    add("Country", address.Country);
    add("Zip", address.Zip);
    // An empty province is left out, whereas an empty second address line is sent.
    if (!address.Province.empty()) add("Province", address.Province);
    add("Email", address.Email);
    add("Phone", address.Phone);
    return details;
}

// True once the order is in the backend's book, and paid.
base::Async<bool> VipProductsManager::Send(const std::string& productUid, Details details) {
    base::Async<bool>& sending = _sending[productUid];
    // A new entry counts as done, so the first call starts a request. While it runs, a second call
    // for the same product shares its result, and the details of that call are dropped.
    if (sending.IsDone()) sending = SendUntilKnown(productUid, std::move(details));
    return sending;
}

base::Async<bool> VipProductsManager::SendUntilKnown(std::string productUid, Details details) {
    const auto backend = _context->Resolve<BrainCloudManager>();
    const auto players = _context->Resolve<IPlayerManager>();
    details["ProfileId"] = RawJson{JsonConvertExtensions::SerializeObject(backend->ProfileId())};
    details["ProductUid"] = RawJson{JsonConvertExtensions::SerializeObject(productUid)};
    // Fetched once before the loop, so that both attempts carry the same id.
    const std::string orderId = std::to_string(OpenDeeds(players->Player()->PlayerDO()).Ask(openOrder, productUid));
    // The deed has to be saved before the request goes out. If the game ends before the answer,
    // SettleOrders still finds the order.
    co_await players->ForceSave();

    constexpr int attempts = 2;
    constexpr float secondsBetween = 1.5f;
    for (int attempt = 1; _context; attempt++) {
        bool isAccepted = false, isUnanswered = false;
        try {
            const auto request = backend->Send(Backend::ClaimVipProduct, details, orderId);
            co_await request;
            isAccepted = true;
        } catch (const BackendError& error) {
            // An error that is an answer counts as a refusal. Only an unanswered request leaves
            // the outcome open.
            isUnanswered = error.IsUnanswered();
        }
        if (!_context) break;
        if (!isUnanswered) {
            // Closing, noting and paying belong in one save. Saved apart, an order could be closed
            // but unpaid, or paid and still open.
            const base::Hold oneSave = players->HoldSaves();
            // Fetched anew, because the player's data may have been replaced during the wait.
            OpenDeeds deeds(players->Player()->PlayerDO());
            deeds.Close(openOrder, productUid);
            deeds.Note(orderNews, productUid, isAccepted ? Booked : Refused);
            if (isAccepted) Pay(productUid);
            players->Save();
            co_return isAccepted;
        }
        // It may have arrived all the same.
        if (attempt == attempts || !backend->IsAuthenticated()) break;
        co_await base::RealSeconds(secondsBetween);
    }
    // False means here that the outcome is unknown, not that the order was refused. The deed stays
    // open for SettleOrders.
    co_return false;
}

// A save that has come from the server meanwhile may have paid already. The next one brings the server's balance.
void VipProductsManager::Pay(const std::string& productUid) {
    const auto product = _context->Resolve<IConfig>()->Get<VIPProductsConfg>(productUid);
    // Without the product's row there is no price, and nothing is taken here.
    if (product) _context->Resolve<IWalletManager>()->TryToMakeTransaction(PriceOf(*product));
}

void VipProductsManager::SettleOrders() {
    const auto orders = OpenDeeds(_context->Resolve<IPlayerManager>()->Player()->PlayerDO()).Of(openOrder);
    // A deed holds only the product and its number, not the address, so the repeated request
    // carries just the ids. _sending keeps it running, as nobody awaits it here.
    for (const auto& [productUid, number] : orders) Send(productUid, {});
}

void VipProductsManager::MarkTold(const std::string& productUid) {
    const auto players = _context->Resolve<IPlayerManager>();
    // Saves only if there was an outcome to remove, so a repeated call costs nothing.
    if (OpenDeeds(players->Player()->PlayerDO()).Close(orderNews, productUid)) players->Save();
}

static void SettleVipOrders(IContext& context) { context.Resolve<VipProductsManager>()->SettleOrders(); }
SETTLES_DEEDS(SettleVipOrders);

// For whoever has ended the game, or left the window, before he read of the outcome.
class VipOrderPriorityHandler : public PrizePriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    bool ShouldShow(ScreenType) override { return !News().empty(); }
    base::Async<bool> Show() override {
        const auto texts = _context->Resolve<ILocalizationManager>();
        std::string booked, refused;
        // News returns a map of its own, so MarkTold can remove entries while the loop runs.
        for (const auto& [uid, outcome] : News()) {
            // A product may have left the config since it was ordered. Its uid then stands in for
            // the title.
            const auto product = _context->Resolve<IConfig>()->Get<VIPProductsConfg>(uid);
            std::string& names = outcome == Booked ? booked : refused;
            names += (names.empty() ? "" : ", ") + texts->getLocalizedText(product ? product->Title : uid);
            _context->Resolve<VipProductsManager>()->MarkTold(uid);
        }
        const auto tell = [&](const char* textId, const std::string& names) {
            return names.empty() ? "" : texts->getLocalizedTextWithArgs(textId, {std::string_view(names)});
        };
        // With both kinds of news the two sentences share one window, with a space between them.
        const std::string good = tell("VIP_RESULT_SUCCESS", booked), bad = tell("VIP_RESULT_NOT_TAKEN", refused);
        _context->Resolve<GenericModalFactory>()->ShowWithOkButton(
            texts->getLocalizedText("VIP_STORE_TITLE"), good + (good.empty() || bad.empty() ? "" : " ") + bad);
        co_return true;
    }

private:
    base::OrderedMap<std::string, int> News() const {
        return OpenDeeds(_context->Resolve<IPlayerManager>()->Player()->PlayerDO()).Of(orderNews);
    }

    base::Ref<IContext> _context;
};
POPUP_HANDLER(VipOrderPriorityHandler);

}  // namespace Zelk
