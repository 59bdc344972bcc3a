#include "support/game/Ledger.h"

#include "base/Days.h"
#include "base/Frame.h"
#include "base/Record.h"
#include "config/ProtobufSerializer.h"
#include "config/tables/Map.h"
#include "core/context/GameHooks.h"
#include "core/formats/Base64.h"
#include "engine/assets/Folders.h"
#include "events/core/GameEventManager.h"
#include "events/team/TeamEventManager.h"
#include "level/LevelHand.h"
#include "level/LevelsOrderingManager.h"
#include "player/IAccountManager.h"
#include "player/IEpisodes.h"
#include "player/IPlayerManager.h"
#include "player/InventoryIds.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/WalletCurrencies.h"
#include "server/Call.h"
#include "server/Server.h"
#include "services/store/VantorPurchase.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

Ledger* open = nullptr;

// A save is taken within a tenth of a second, and written in the next frames.
constexpr double longestUnsaved = 0.2;
// Some goods come after an animation.
constexpr double longestDelivery = 10;

std::string ToString(const std::map<std::string, int64_t>& amounts) {
    std::string text;
    for (const auto& [id, amount] : amounts) {
        if (amount != 0) text += fmt::format("{} {}, ", amount, id);
    }
    return text;
}

// Levels use boosters up, and minutes of something endless begin to run as soon as they come.
bool IsUsedUp(const std::string& id) {
    return !WalletCurrencies::IsCurrency(id) && std::ranges::count(WalletResources::ResourcesUids, id) == 0 &&
           id != InventoryItems::Star;
}

std::map<std::string, int64_t> AmountsIn(const CurrencyDictionary& wallets, const PBGame::PBInventory& inventory) {
    std::map<std::string, int64_t> amounts;
    for (const auto& [id, amount] : wallets) amounts[id] = amount;
    for (const auto* things : {&inventory.Boosters, &inventory.PlayerItems}) {
        for (const auto& [id, count] : *things) amounts[id] = count;
    }
    std::erase_if(amounts, [](const auto& line) { return line.second == 0; });
    return amounts;
}

// False if one of the changes does not pass the test.
template <class Test>
bool ForEachChange(const std::map<std::string, int64_t>& before, const std::map<std::string, int64_t>& now, Test test) {
    std::map<std::string, int64_t> changes = now;
    for (const auto& [id, amount] : before) changes[id] -= amount;
    return std::ranges::all_of(changes,
                               [&](const auto& one) { return one.second == 0 || test(one.first, one.second); });
}

// What costs something and brings nothing that lies in the wallet or the inventory.
bool IsPaidForSomethingElse(const Transaction& transaction) {
    static const std::set<std::string> others{"money_stolen", "create_team", "vip_shop", "oom_paid"};
    return others.contains(transaction.Family) || others.contains(transaction.Item);
}

base::Moment LastMonday(base::Moment now) {
    const auto today = std::chrono::floor<std::chrono::days>(now);
    return today - (std::chrono::weekday(today) - std::chrono::Monday);
}

// When the chance of a prize began that comes once in it; nothing for what may come at any time.
std::optional<base::Moment> OccurrenceOf(const Transaction& payment, IContext& context) {
    static const std::set<std::string> onlyOnce{"quest", "travel_journal", "passport", "collection"};
    // A visiting city may be built again at its next visit.
    static const std::set<std::string> onceADay{"vip_basket", "buildings"};
    const base::Moment now = base::Clock::Now();
    if (payment.Category == "daily_trivia") return base::LatestLocal(std::chrono::hours(22), now);
    if (onlyOnce.contains(payment.Category)) return base::Moment();
    if (onceADay.contains(payment.Category)) return std::chrono::floor<std::chrono::days>(now);
    if (payment.Category != "game_events") return std::nullopt;
    // Races and rounds of the royale may be won again in the same occurrence, but not in the same hour.
    const std::string uid = payment.Family.starts_with("collection_") ? "dailycollect" : payment.Family;
    if (const auto* event = context.Resolve<GameEventManager>()->FindGameEventByUid(uid))
        return event->GetLastStartTime();
    if (const auto* event = context.Resolve<TeamEventManager>()->FindGameEventByUid(uid))
        return event->GetLastStartTime();
    if (uid == "weekly_leaderboard") return LastMonday(now);
    return std::chrono::floor<std::chrono::hours>(now);
}

std::string WithoutPlace(std::string item) {
    if (item == "consolation_prize") return "";
    for (const std::string_view league : {"silver_top_", "golden_top_", "fire_top_"}) {
        if (item.starts_with(league)) item.erase(0, league.size());
    }
    item.erase(item.find_last_not_of("0123456789") + 1);
    return item;
}

// Whatever the place, the league or the question, an end pays once.
std::string NameOf(const Transaction& payment) {
    if (payment.Category == "daily_trivia") return payment.Category;
    const bool isForPlace = payment.Category == "game_events" && !payment.Item.starts_with("milestone");
    const std::string item = isForPlace ? WithoutPlace(payment.Item) : payment.Item;
    // A jigsaw's last piece and the whole picture have one name, but not one tag.
    return fmt::format("{} {} {} {}", payment.Category, payment.Family, item, payment.Tag);
}

}  // namespace

static void OpenLedger(IContext& context) {
    if (open) open->Open(context);
}
GAME_HOOK(PlayerServicesMade, Player, OpenLedger);

Ledger::Ledger() {
    open = this;
    base::Frame::CleanUp.Add(this, &Ledger::Check);
}
Ledger::~Ledger() { open = nullptr; }

// --- The start of the game, and each time that another save becomes the player's ---

void Ledger::Open(IContext& context) {
    _context = &context;
    context.Resolve<IWalletManager>()->SubscribeToTransactions(this);
    const std::string userId = context.Resolve<IAccountManager>()->UserId();
    if (std::exchange(_userId, userId) != userId) {
        _prizes.clear();
        _orders.clear();
        _pages.clear();  // his books begin at the end of this frame
    } else if (!_pages.empty()) {
        GoBackTo(Count());
        TakeAsGiven();
    }
    _wasKilled = false;
}

// Only a kill costs anything, and then no more than the last moment. A level that did not take place gives back what it
// has used, and a heart that is due comes in the next frame.
bool Ledger::IsSaved(const Amounts& amounts, const Amounts& saved) const {
    const bool isHeartDue = base::Clock::ServerNow() >= base::Moment(std::chrono::seconds(Record().NextLifeTimestamp));
    return ForEachChange(amounts, saved, [&](const std::string& id, int64_t change) {
        if (id == WalletCurrencies::LifeCurrency && isHeartDue) return true;
        const auto used = _used.find(id);
        return used != _used.end() && change > 0 && change <= used->second;
    });
}

void Ledger::GoBackTo(const Amounts& saved) {
    if (!_wasKilled) {
        EXPECT_TRUE(IsSaved(_expected, saved))
            << "not saved: had " << ToString(_expected) << "\nhas " << ToString(saved);
        return;
    }
    const double end = _pages.back().since;
    while (!IsSaved(_pages.back().amounts, saved)) {
        // A page that was still the newest a moment before the kill was on the disk.
        if (_pages.size() == 1 || _pages.back().since < end - longestUnsaved) {
            ADD_FAILURE() << "gone after the kill: had " << ToString(_expected) << "\nhas " << ToString(saved);
            return;
        }
        _pages.pop_back();
    }
    std::erase_if(_prizes, [this](const auto& prize) { return prize.second > _pages.back().since; });
}

void Ledger::Killed() {
    _context = nullptr;
    _wasKilled = true;
    _charges.clear();
}

// --- Each frame ---

// The wallets in memory are ahead of the record.
Ledger::Amounts Ledger::Count() const {
    return AmountsIn(_context->Resolve<IWalletManager>()->Balance().GetCurrenciesDelta(), *Record().Inventory);
}

// The levels bring a star each, and the scenes cost them: both without a transaction.
int64_t Ledger::StarsOfTheRoad() const {
    int64_t stars = std::ranges::count_if(Record().LevelStates, [](const auto& level) {
        return level->Stage > 0 && level->SourceUid.View().starts_with(LevelsOrderingManager::MainLevelPrefix);
    });
    const auto tasks = _context->Resolve<IEpisodeTaskManager>();
    for (const auto& [scene, progress] : Record().EpisodeScenesProgress) {
        for (const auto& task : tasks->GetOrCreateConfigsOf(scene)) {
            if (std::ranges::count(progress.CompletedTasks, task->Uid) > 0) stars -= task->StarCost;
        }
    }
    return stars;
}

const PBGame::PBPlayer& Ledger::Record() const { return _context->Resolve<IPlayerManager>()->Player()->PlayerDO(); }

void Ledger::TakeAsGiven() {
    if (!_context) return;
    _expected = Count();
    _starsOfTheRoad = StarsOfTheRoad();
    _pages.push_back({base::Clock::RealTime(), _expected});
}

void Ledger::Check() {
    if (!_context) return;
    if (_pages.empty()) return TakeAsGiven();
    const Amounts now = Count();
    if (_expected != now) {
        const int64_t stars = StarsOfTheRoad();
        _expected[InventoryItems::Star] += stars - std::exchange(_starsOfTheRoad, stars);
    }
    ForEachChange(_expected, now, [this](const std::string& id, int64_t change) {
        const bool isUse = IsUsedUp(id) && (_used[id] -= change) >= 0;
        EXPECT_TRUE(isUse) << change << " " << id << " without a transaction";
        return true;
    });
    _expected = now;
    if (_pages.back().amounts != now) _pages.push_back({base::Clock::RealTime(), now});
    if (_pages.size() > 100) _pages.pop_front();
    CheckCharges();
    for (const StoreOrder& order : _context->Resolve<VantorPurchase>()->getVolatileInventory())
        _orders.insert(order.orderId);
}

void Ledger::TransactionMade(const Transaction& transaction) {
    if (!_context) return;
    for (const auto& [id, change] : transaction.ToDelta().CurrenciesDelta)
        _expected[WalletResources::IsStarCurrency(id) ? InventoryItems::Star : id] += change;
    const auto& [spent, earned, bought] = transaction.Balance;
    const bool isPaying = earned.ContainsIncome() || bought.ContainsIncome();
    _hasGoods |= isPaying;
    if (isPaying) return NotePrize(transaction);
    const bool isCharge = spent.Amount("regular") > 0 || spent.Amount("premium") > 0 || spent.Amount("vip") > 0;
    if (isCharge && transaction.Tag != "Debug" && !IsPaidForSomethingElse(transaction))
        _charges.push_back({transaction.ToString(), base::Clock::RealTime() + longestDelivery});
}

void Ledger::NotePrize(const Transaction& payment) {
    if (payment.Category == "game_events") paidBy.insert(payment.Family);
    const auto occurrence = OccurrenceOf(payment, *_context);
    if (!occurrence) return;
    const std::string name = NameOf(payment);
    const bool isNew = _prizes.try_emplace({name, *occurrence}, base::Clock::RealTime()).second;
    EXPECT_TRUE(isNew) << name << " comes a second time";
}

int Ledger::ExtraMoves() const {
    const GameController* game = LevelHand::Game();
    return game ? game->ExtraMovesAdded() : 0;
}

void Ledger::CheckCharges() {
    const int extraMoves = ExtraMoves();
    const bool hasMoreMoves = extraMoves > std::exchange(_extraMoves, extraMoves);
    if (std::exchange(_hasGoods, false) || hasMoreMoves) _charges.clear();
    for (const Charge& charge : _charges)
        EXPECT_LT(base::Clock::RealTime(), charge.until) << "charged for nothing: " << charge.text;
}

std::vector<std::string> Ledger::UnpaidOrders() const {
    const auto& paid = Record().PaidOrders;
    std::vector<std::string> unpaid;
    for (const std::string& order : _orders) {
        const auto times = std::ranges::count(paid, order);
        EXPECT_LE(times, 1) << "order " << order << " was paid twice";
        if (times == 0) unpaid.push_back(order);
    }
    return unpaid;
}

std::string Ledger::DifferenceToServer(const std::filesystem::path& database) const {
    std::string difference;
    server::Server({database, engine::Folders::Data()}).Do(base::Clock::Now(), [&](server::Call& call) {
        const auto row = call.db.First("SELECT data FROM saves");
        const auto packed = row ? FromBase64(row->Text(0)) : std::nullopt;
        if (!packed) return void(difference = "the server has no save");
        PBGame::PBPlayer player;
        base::Decode(ProtobufSerializer::Decompress(*packed), player);
        const Wallets wallets(std::make_shared<PBGame::PBWallet>(*player.Wallet));
        const Amounts here = Count();
        ForEachChange(here, AmountsIn(wallets.GetCurrenciesDelta(), *player.Inventory),
                      [&](const std::string& id, int64_t change) {
                          difference += fmt::format("{} {} here, {} more there; ", here.contains(id) ? here.at(id) : 0,
                                                    id, change);
                          return true;
                      });
    });
    return difference;
}

}  // namespace Zelk
