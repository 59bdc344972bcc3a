#pragma once

#include "app/Launcher.h"
#include "player/wallet/IWalletTransactionObserver.h"

#include <map>
#include <set>

namespace Zelk {

namespace PBGame {
struct PBPlayer;
}

class IWalletManager;

// Keeps books of all that the player owns, over restarts. In each frame, whatever has become more must have come with a
// transaction, and so must each coin that is gone; after a restart the save must hold what was there before; and no
// event pays a prize twice. What does not add up fails the test.
class PlayerBooks : public base::Object, public IWalletTransactionObserver {
public:
    using Lines = std::map<std::string, int64_t>;  // amounts by currency, booster or item

    explicit PlayerBooks(const std::optional<Launcher>& launcher);

    // What the server's copy of the save says otherwise; empty if both agree.
    std::string DifferenceToServer(const std::filesystem::path& database) const;

    std::set<std::string> paidBy;  // the events that have paid a prize

    void TransactionMade(const Transaction& transaction) override;
    bool IgnoreVisualTransactions() const override { return true; }

private:
    void Look();
    Lines Count() const;
    static Lines CountIn(const PBGame::PBPlayer& record);
    std::string OccurrenceOf(const std::string& family) const;
    IContext& Services() const { return _launcher->Game().WidestContext(); }

    const std::optional<Launcher>& _launcher;
    base::Ref<IWalletManager> _wallet;
    std::optional<Lines> _lines;
    std::set<std::string> _paid;
};

}  // namespace Zelk
