#pragma once

#include "base/Clock.h"
#include "base/Object.h"
#include "core/context/IContext.h"
#include "player/wallet/IWalletTransactionObserver.h"

#include <deque>
#include <filesystem>
#include <map>
#include <set>
#include <string>

namespace Zelk {

namespace PBGame {
struct PBPlayer;
}

// Keeps the player's books while a test plays, over restarts and kills. In each frame, what he has follows from what he
// had and from the transactions since; nothing is charged without goods, no prize comes twice, and what was booked is
// there after a restart. What does not add up fails the test.
//
//     Ledger ledger;                           // before the game starts
//     ledger.Killed(); Launch();     // the next start may lack the last tenths of a second
class Ledger : public base::Object, public IWalletTransactionObserver {
public:
    Ledger();
    ~Ledger() override;

    void Open(IContext& context);  // by the game, whenever a save becomes the player's
    // What has changed in this frame is the test's own doing.
    void TakeAsGiven();
    void Killed();
    // Orders that the store has taken money for, and the player has no goods.
    std::vector<std::string> UnpaidOrders() const;
    // What the server's copy of the save says otherwise; empty if both agree.
    std::string DifferenceToServer(const std::filesystem::path& database) const;

    std::set<std::string> paidBy;  // the events that have paid a prize

private:
    using Amounts = std::map<std::string, int64_t>;
    struct Page {
        double since;
        Amounts amounts;
    };
    struct Charge {
        std::string text;
        double until;  // its goods must have come by then
    };

    void TransactionMade(const Transaction& transaction) override;
    bool IgnoreVisualTransactions() const override { return true; }

    bool IsSaved(const Amounts& amounts, const Amounts& saved) const;
    void GoBackTo(const Amounts& saved);
    void NotePrize(const Transaction& transaction);
    void Check();
    void CheckCharges();
    Amounts Count() const;
    const PBGame::PBPlayer& Record() const;
    int64_t StarsOfTheRoad() const;
    int ExtraMoves() const;

    base::Ref<IContext> _context;  // none while no player is there
    std::string _userId;
    Amounts _expected;
    std::deque<Page> _pages;  // what the player had, from when on; the newest last
    Amounts _used;            // without a transaction
    int64_t _starsOfTheRoad = 0;
    std::map<std::pair<std::string, base::Moment>, double> _prizes;  // when each was paid
    std::vector<Charge> _charges;
    std::set<std::string> _orders;
    int _extraMoves = 0;
    bool _hasGoods = false, _wasKilled = false;
};

}  // namespace Zelk
