/*
 * Compares in each frame what the player owns with what the last frame and the transactions since
 * lead one to expect. Transactions move the expected lines as they happen, and Look then holds
 * them against a fresh count and takes that count as the new start. The books outlive the single
 * game: a different wallet manager is the sign of a restart, upon which stricter rules apply and
 * the new wallet is subscribed to. The same count also serves to compare the running game with the
 * save on the server.
 */
#include "support/game/PlayerBooks.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "base/Record.h"
#include "config/ProtobufSerializer.h"
#include "core/formats/Base64.h"
#include "engine/assets/Folders.h"
#include "events/core/GameEventManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/WalletCurrencies.h"
#include "server/Call.h"
#include "server/Server.h"

#include <gtest/gtest.h>

namespace Zelk {

PlayerBooks::PlayerBooks(const std::optional<Launcher>& launcher) : _launcher(launcher) {
    base::Frame::CleanUp.Add(this, &PlayerBooks::Look);
}

// Reads a stored record into the same kind of lines as Count does for the running game, so that
// the two can be compared id by id.
PlayerBooks::Lines PlayerBooks::CountIn(const PBGame::PBPlayer& record) {
    Lines lines;
    const Wallets wallets(std::make_shared<PBGame::PBWallet>(*record.Wallet));
    for (const auto& [id, amount] : wallets.GetCurrenciesDelta()) lines[id] = amount;
    for (const auto& [id, count] : record.Inventory->Boosters) lines[id] = count;
    for (const auto& [id, count] : record.Inventory->PlayerItems) lines[id] = count;
    std::erase_if(lines, [](const auto& line) { return line.second == 0; });
    return lines;
}

// The wallets in memory are ahead of the record.
PlayerBooks::Lines PlayerBooks::Count() const {
    // Needs a running game with a player, and a Look that has already set _wallet.
    Lines lines;
    for (const auto& [id, amount] : _wallet->Balance().GetCurrenciesDelta()) lines[id] = amount;
    const auto& inventory = *Services().Resolve<IPlayerManager>()->Player()->PlayerDO().Inventory;
    for (const auto& [id, count] : inventory.Boosters) lines[id] = count;
    for (const auto& [id, count] : inventory.PlayerItems) lines[id] = count;
    std::erase_if(lines, [](const auto& line) { return line.second == 0; });
    return lines;
}

void PlayerBooks::Look() {
    // Between a shutdown and the next start there is nothing to count. _lines stays as it was, and
    // so the first look at the new game compares with the last one at the old.
    if (!_launcher || !_launcher->HasGame() || !_launcher->Game().HasPlayerServices()) return;
    const auto wallet = Services().Resolve<IWalletManager>();
    if (!Services().Resolve<IPlayerManager>()->Player()) return;
    const bool isNewGame = _wallet != wallet;
    if (isNewGame) (_wallet = wallet)->SubscribeToTransactions(this);
    const Lines now = Count();
    if (_lines) {
        // Only the ids matter here: the union also holds those that are gone from the new count,
        // which would otherwise vanish unnoticed.
        Lines all = now;
        all.insert(_lines->begin(), _lines->end());
        for (const auto& [id, unused] : all) {
            const int64_t before = _lines->contains(id) ? _lines->at(id) : 0;
            const int64_t after = now.contains(id) ? now.at(id) : 0;
            const bool isMoney = WalletCurrencies::IsCurrency(id) && id != WalletCurrencies::LifeCurrency;
            if (after == before) continue;
            // After a restart, any change but that of lives is a failure. Within a game, money
            // must match exactly, while the rest may fall but not rise: boosters going from 3 to 2
            // pass, from 3 to 4 fail. Coins going from 100 to 90 pass only if a transaction of -10
            // has already brought the expected line to 90.
            if (isNewGame ? id == WalletCurrencies::LifeCurrency : !isMoney && after < before) continue;
            if (id == "star" && !isNewGame) continue;  // a level brings it without a transaction
            ADD_FAILURE() << (isNewGame ? "a restart made " : "without a transaction, ") << before << " " << id
                          << " became " << after;
        }
    }
    // Taken over even after a failure, so that one discrepancy is reported once and not in each
    // later frame.
    _lines = now;
}

void PlayerBooks::TransactionMade(const Transaction& transaction) {
    // Before the first look there are no lines to move; the first count will contain the change.
    if (_lines) {
        for (const auto& [id, change] : transaction.ToDelta().CurrenciesDelta) (*_lines)[id] += change;
    }
    if (transaction.Category != "game_events") return;
    paidBy.insert(transaction.Family);
    const std::string prize = transaction.Item + " " + transaction.ToDelta().CurrenciesDelta.ToString();
    // The set is not cleared on a restart, so a prize that is paid again after one is found too.
    // Item and amounts are part of the key, as one event may pay several different prizes in one
    // occurrence.
    const bool isNew = _paid.insert(OccurrenceOf(transaction.Family) + " " + prize).second;
    EXPECT_TRUE(isNew) << transaction.Family << " has paid " << transaction.Item << " twice";
}

// Races and rounds of the royale may be won again in the same occurrence, but not in the same hour.
std::string PlayerBooks::OccurrenceOf(const std::string& family) const {
    const bool isCollection = family.starts_with("collection_");
    // Collections share the start time of one event, but the family in the result keeps them
    // apart. Where no event is found, the full hour stands in: 14:05 and 14:50 give the same
    // occurrence, 15:10 another.
    const auto* event =
        Services().Resolve<GameEventManager>()->FindGameEventByUid(isCollection ? "dailycollect" : family);
    const base::Moment since =
        event ? event->GetLastStartTime() : base::Moment(std::chrono::floor<std::chrono::hours>(base::Clock::Now()));
    return fmt::format("{} {}", family, since.time_since_epoch().count());
}

std::string PlayerBooks::DifferenceToServer(const std::filesystem::path& database) const {
    std::string difference;
    server::Server({database, engine::Folders::Data()}).Do(base::Clock::Now(), [&](server::Call& call) {
        // Takes the first save it gets without asking whose it is, so the database should hold
        // that of this player only.
        const auto row = call.db.First("SELECT data FROM saves");
        const auto packed = row ? FromBase64(row->Text(0)) : std::nullopt;
        if (!packed) return void(difference = "the server has no save");
        PBGame::PBPlayer player;
        base::Decode(ProtobufSerializer::Decompress(*packed), player);
        const Lines there = CountIn(player), here = Count();
        for (const auto& [id, amount] : here) {
            const auto found = there.find(id);
            // Lines of zero are left out of both counts, so an id that is missing there stands for
            // 0.
            const int64_t other = found == there.end() ? 0 : found->second;
            if (other != amount) difference += fmt::format(" {} {} here, {} there;", amount, id, other);
        }
    });
    return difference;
}

}  // namespace Zelk
