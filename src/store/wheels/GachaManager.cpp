/*
 * Keeps the state of the two wheels in the player's record: which spins wait, which are reset, and
 * which spins and gift cards are still owed. Prizes come from the config table in slot order, and
 * the same table gives the wait and the price. A caller fills a wheel with GetPrizes, picks a
 * prize and hands it to Roll, which uses up a reset or starts a wait, pays, and saves once. A
 * reset outranks the wait, so time left, price and payment all look at it first.
 */
#include "store/wheels/GachaManager.h"

#include "backend/connectivity/TimeManager.h"
#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "config/tables/Store.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/events/CurrencyFlowEvent.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "logic/locks/ILockManager.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/IapPurchasedEvent.h"
#include "player/Player.h"
#include "player/wallet/Rewards.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "store/shop/StoreShelves.h"
#include "store/treasure/EndlessTreasureManager.h"

#include <cmath>

namespace Zelk {

SERVICE(GachaManager);

// The free spin has one table, so its paid flag changes nothing.
static const char* WheelUid(GachaType type, bool paid = false) {
    if (type == GachaType::FreeSpin) return "free_spin";
    return paid ? "out_of_moves_paid" : "out_of_moves";
}

// Seconds with their fraction, so a count of 1500 gives 1.5.
static double TimestampOf(base::Moment moment) { return double(moment.time_since_epoch().count()) / 1000; }

void GachaManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    context.Resolve<MessageDispatcher>()->AddListener(this, &GachaManager::OnPurchased);
}

// Creates the record on first use, so even a const getter can add an empty one to the player's
// data. It is looked up anew at each call, which keeps the manager from holding on to a replaced
// player.
PBGame::PBGacha& GachaManager::Record() const {
    auto& record = _context->Resolve<IPlayerManager>()->Player()->PlayerDO().Gacha;
    return record ? *record : record.emplace();
}

// --- The slots ---

PrizeList GachaManager::GetPrizes(GachaType type, int quantity, bool paid) const {
    auto wheel = _config->Get<GachaConfig>(WheelUid(type, paid));
    if (!wheel) wheel = _config->Get<GachaConfig>(WheelUid(type));  // a paid spin without prizes of its own
    // A missing table counts as one without options, so it ends in the same logged, empty result
    // as a table that is too short.
    const auto options = wheel ? PrizeProbability::AllOf(*wheel) : std::vector<PrizeProbability>();
    PrizeList prizes;
    if (std::ssize(options) < quantity) {
        BDebug::LogError(LogCat::Gacha, "the wheel {} has too few prizes", WheelUid(type, paid));
        return prizes;
    }
    // Slot i takes option i of the table, so the order of the config is the order on the wheel. A
    // table of ten fills eight slots with its first eight; a table of six gives an empty list, not
    // a wheel with gaps.
    for (size_t slot = 0; slot < size_t(quantity); slot++) {
        const PrizeProbability& option = options[slot];
        Prize prize{option.Type, option.GetRandomValue(base::Random::Shared()), option.WinWeight, option.TypeData,
                    option.ExtraUid};
        if (prize.Type == GachaPrizeType::Booster) prize = WithOpenBooster(std::move(prize));
        prizes.Add(std::move(prize), int(GachaPrizeType::All));
    }
    return prizes;
}

// Any booster stands in for "*", and for one that is still locked; before the first has opened, a heart does. The
// butler's gifts are in the same table, but nobody can own them.
Prize GachaManager::WithOpenBooster(Prize prize) const {
    const auto locks = _context->Resolve<ILockManager>();
    // A named booster that is open already passes through unchanged; the rest of the method is for
    // "*" and locked ones.
    if (prize.TypeData != "*" && !IsStillLocked(*locks, prize.TypeData)) return prize;
    std::vector<std::string> uids;
    for (const auto& [uid, booster] : _config->Get<BoosterConfig>()) {
        if (!uid.ends_with("_butler") && !IsStillLocked(*locks, uid)) uids.emplace_back(uid);
    }
    // The heart keeps the weight of the booster it replaces, so the odds of the other slots stay
    // as configured.
    if (uids.empty()) return {GachaPrizeType::Life, 0, prize.Weight};
    prize.TypeData = uids[size_t(base::Random::Shared().Range(0, int(uids.size())))];
    return prize;
}

// An empty result means that the config has no such booster. ClaimPrize uses this as its test and
// then pays nothing, so a placeholder text here would let unknown boosters through.
std::string GachaManager::GetPrizeNameLocalizedId(const Prize& prize) const {
    if (prize.Type == GachaPrizeType::Regular) return "RESOURCE_REGULAR_NAME";
    if (prize.Type == GachaPrizeType::Premium) return "RESOURCE_PREMIUM_NAME";
    if (prize.Type != GachaPrizeType::Booster) return "SPECIAL_GOTCHA_REWARD_NAME";
    if (const auto booster = _config->Get<BoosterConfig>(prize.TypeData)) return booster->Name;
    BDebug::LogError(LogCat::Resources, "Gotcha booster reward '{}' not found.", prize.TypeData);
    return "";
}

// --- The wait ---

double GachaManager::SecondsToSavedTime(GachaType type) const {
    // Looks only at the saved moment and not at resets, which is why Roll can use it to see
    // whether a wait is running. With 1000 saved it gives 60 at 940, and 0 at 1100 or when nothing
    // was ever saved.
    const double* freeAt = Record().FreeRollAvailableTimestamp.Find(int(type));
    return freeAt ? std::max(*freeAt - TimestampOf(base::Clock::ServerNow()), 0.0) : 0;
}

double GachaManager::GetTimeLeftUntilFreeRoll(GachaType type) {
    constexpr int tolerance = 60;
    // A reset spin is free even while the saved wait goes on underneath.
    if (Record().ResetRolls.contains(int(type))) return 0;
    const double left = SecondsToSavedTime(type);
    // The minute of tolerance allows for clocks that differ a little: with a timer of 3600 the
    // report starts above 3660. The long wait is still returned as it is.
    if (left > GetFreeRollTimer(type) + tolerance) ReportUnusualTimer(type, left);
    return left;
}

int GachaManager::GetTimeUntilFreeRollForNotification(GachaType type) const {
    // Capped before the cast, since converting a double beyond the range of int is undefined.
    // Resets are ignored here, so the reminder follows the saved wait even if a reset spin lies
    // ready.
    return int(std::min<double>(SecondsToSavedTime(type), std::numeric_limits<int>::max()));
}

int GachaManager::GetFreeRollTimer(GachaType type) const {
    const auto wheel = _config->Get<GachaConfig>(WheelUid(type));
    return wheel ? wheel->FreeRollTimer : 0;
}

// A wait longer than any spin starts: somebody has played with a clock.
void GachaManager::ReportUnusualTimer(GachaType type, double secondsLeft) {
    // One report for the life of this manager, shared by both wheels; without the flag the
    // countdown, which asks every second, would send one each time.
    if (std::exchange(_hasReportedUnusualTimer, true)) return;
    const auto text = [](base::Moment moment) { return fmt::format("{}", TimestampOf(moment)); };
    Analytics::LogEvent(BaseEvent{"unusual_gacha_timer",
                                  {{"category", "gacha_timer"},
                                   {"family", "out_of_moves"},
                                   {"item", "unusual_gacha_timer"},
                                   {"last_server_timestamp", text(_context->Resolve<TimeManager>()->LastServerTime())},
                                   {"current_running_timestamp", text(base::Clock::ServerNow())},
                                   {"device_timestamp", text(base::Clock::Now())},
                                   {"time_remaining", fmt::format("{:.0f}", secondsLeft)},
                                   {"config_free_roll_timer", std::to_string(GetFreeRollTimer(type))}}});
}

std::optional<GachaManager::Price> GachaManager::GetRollPrice(GachaType type) {
    const auto wheel = _config->Get<GachaConfig>(WheelUid(type));
    const double left = GetTimeLeftUntilFreeRoll(type);
    // No price in four cases: the free spin wheel, a spin that is free now, a missing table, or a
    // table without a price. Callers must treat the empty result as "cannot be bought".
    if (type == GachaType::FreeSpin || left <= 0 || !wheel || !wheel->SpinPriceFb) return std::nullopt;
    Price price = wheel->SpinPriceFb->Currencies;
    // The check on the timer also keeps the division below from dividing by zero.
    if (wheel->FixedPrice || wheel->FreeRollTimer <= 0) return price;
    // Scales with the share of the wait that is left, then adds one so that the price never
    // reaches 0. For 100 coins and a timer of 3600, 1800 seconds left cost 50 + 1 = 51, the full
    // wait costs 101, and the last seconds cost 1.
    for (auto& [currency, amount] : price) amount = int64_t(left * double(amount) / wheel->FreeRollTimer) + 1;
    return price;
}

static void ScheduleGachaNotification(IContext& context, LocalNotificationsScheduler& reminders) {
    const int seconds = context.Resolve<GachaManager>()->GetTimeUntilFreeRollForNotification(GachaType::OutOfMoves);
    // A spin that is free already, or within a second, needs no reminder.
    if (seconds > 1) reminders.ScheduleById("GACHA_REFILLED", "gacha", seconds, ReminderRoad::Device);
}
REMINDER(ScheduleGachaNotification, 21);

// --- A spin ---

void GachaManager::ResetRoll(GachaType type, bool isBought) {
    // The presence of the entry makes the spin free; its value says whether it was bought. A
    // second call overwrites that value, so resetting a bought spin with false would turn it into
    // an unpaid one.
    Record().ResetRolls[int(type)] = isBought;
    _context->Resolve<IPlayerManager>()->Save();
}

bool GachaManager::IsRollBought(GachaType type) const {
    // False both without a reset and with one that was not bought. Roll erases the entry, so ask
    // before rolling.
    const bool* isBought = Record().ResetRolls.Find(int(type));
    return isBought && *isBought;
}

void GachaManager::Roll(GachaType type, const Prize& prize, const PrizeOrigin& origin) {
    const auto players = _context->Resolve<IPlayerManager>();
    {
        // Holds back the saves made inside the block, so that the used spin and its prize reach
        // the save together. The block must end before ForceSave, which then writes both.
        const base::Hold oneSave = players->HoldSaves();
        const bool wasReset = Record().ResetRolls.erase(int(type)) > 0;
        // A new wait starts only for a spin that was free by time. After a reset the old moment
        // stays, so a bought spin neither lengthens nor shortens the wait: with a timer of 3600, a
        // free spin at 10000 saves 13600, and a spin bought at 11000 leaves it there.
        if (!wasReset && SecondsToSavedTime(type) <= 0) {
            Record().FreeRollAvailableTimestamp[int(type)] =
                TimestampOf(base::Clock::ServerNow()) + GetFreeRollTimer(type);
        }
        ClaimPrize(prize.Kept(), origin);
        // The card is queued in the same save as the spin, and stays until SettleGiftCard removes
        // it.
        if (prize.IsGiftCard()) Record().GiftCards.push_back({prize.ExtraUid, prize.Value});
    }
    players->ForceSave();
}

// --- The spins that purchases have brought ---

void GachaManager::OnPurchased(const IapPurchasedEvent& purchase) {
    // What a trail sells is a bargain without one.
    if (!_context->Resolve<EndlessTreasureManager>()->Sells(purchase.ProductUid)) OweSpin(purchase.ProductUid);
}

// Duplicates are kept on purpose of the count: buying one product twice owes two spins.
void GachaManager::OweSpin(const std::string& iapUid) { Record().OwedSpins.push_back(iapUid); }

// Oldest first, since new ones are added at the back. Reading does not remove it; SettleSpin does.
std::string GachaManager::NextOwedSpin() const { return Record().OwedSpins.empty() ? "" : Record().OwedSpins.front(); }

bool GachaManager::IsSpinOwed(const std::string& iapUid) const {
    return std::ranges::count(Record().OwedSpins, iapUid) > 0;
}

void GachaManager::SettleSpin(const std::string& iapUid) {
    auto& owed = Record().OwedSpins;
    // Removes one entry only, so a second spin from the same product stays owed. An unknown
    // product removes nothing.
    if (const auto spin = std::ranges::find(owed, iapUid); spin != owed.end()) owed.erase(spin);
    _context->Resolve<IPlayerManager>()->Save();
}

// --- Gift cards ---

std::optional<Prize> GachaManager::NextGiftCard() const {
    if (Record().GiftCards.empty()) return std::nullopt;
    const PBGame::PBGiftCard& card = Record().GiftCards.front();
    // Rebuilds the prize from the two fields that Roll stored: coins as its value, product as its
    // extra uid. The weight is 0 because this prize is not drawn again.
    return Prize{GachaPrizeType::Other, card.Coins, 0, "", card.ProductUid};
}

// Points into the record's own list, so a change through it changes the save data, and adding or
// erasing a card makes it invalid. Null if no card has that product; the first one if several do.
PBGame::PBGiftCard* GachaManager::GiftCard(const std::string& productUid) const {
    auto& cards = Record().GiftCards;
    const auto card = std::ranges::find(cards, productUid, &PBGame::PBGiftCard::ProductUid);
    return card == cards.end() ? nullptr : &*card;
}

void GachaManager::SettleGiftCard(const std::string& productUid) {
    auto& cards = Record().GiftCards;
    // The distance from the start of the list turns the pointer back into the iterator that erase
    // needs.
    if (const auto* card = GiftCard(productUid)) cards.erase(cards.begin() + (card - cards.data()));
    _context->Resolve<IPlayerManager>()->Save();
}

std::string GachaManager::NoteSending(const std::string& productUid) {
    // Whole seconds: a count of 1999 gives "1".
    const std::string now = std::to_string(base::Clock::ServerNow().time_since_epoch().count() / 1000);
    PBGame::PBGiftCard* card = GiftCard(productUid);
    if (!card) return now;
    // Only the first attempt sets the time. Later attempts get that same text back, so a repeated
    // sending carries an unchanged time.
    if (card->SentTime.empty()) {
        card->SentTime = now;
        _context->Resolve<IPlayerManager>()->Save();
    }
    return card->SentTime;
}

// --- Paying ---

void GachaManager::ClaimPrize(const Prize& prize, const PrizeOrigin& origin) {
    const auto earn = [&](int amount) {
        Transaction won;
        won.Earn(prize.CurrencyUid(), amount).SetAnalyticsData("wheel", origin.family, origin.item);
        _context->Resolve<Rewards>()->Grant(won.AddTag(origin.transactionTag));
    };
    const auto report = [&](const char* currency, int amount) {
        Analytics::LogEvent(CurrencyFlowEvent("wheel", origin.family, origin.item, "Earn", currency, amount));
    };

    switch (prize.Type) {
    case GachaPrizeType::Regular:
    case GachaPrizeType::Premium:
        return earn(prize.Value);
    case GachaPrizeType::Booster:
        // A booster with value 0 still counts as one. One that the config does not know pays
        // nothing, and the name lookup has logged it.
        if (!GetPrizeNameLocalizedId(prize).empty()) earn(std::max(prize.Value, 1));
        return;
    case GachaPrizeType::Life:
        // The cap is ignored, so a heart won with full lives is not lost.
        return _context->Resolve<ILivesManager>()->AddLife({.IsIgnoreCap = true,
                                                            .Category = "wheel",
                                                            .Family = origin.family,
                                                            .Item = origin.item,
                                                            .OverridenTransactionTag = origin.transactionTag});
    case GachaPrizeType::Moves:
        // Only reported: the wallet does not hold moves, so whoever called Roll has to hand them
        // out.
        return report("gacha_moves", prize.Value);
    case GachaPrizeType::NoPrize:
        return report("", 0);
    default:
        BDebug::LogError(LogCat::Gacha, "Unhandled gacha prize type: {}", base::NameOf(prize.Type));
    }
}

}  // namespace Zelk
