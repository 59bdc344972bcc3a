#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "player/wallet/Transaction.h"

#include <functional>

namespace Zelk {

class IPlayerManager;
class IWalletManager;

// Notes in the player's record that a reward is collected. False if it says so already: then nothing is paid.
using RewardMark = std::function<bool()>;

// The mark of a reward that has a flag of its own in the record.
inline RewardMark Once(bool& collected) {
    return [&collected] { return !std::exchange(collected, true); };
}

// What there is to show of a reward. It is the player's already, so the show can be dropped at any moment.
struct Granted {
    bool paid = false;
    Transaction transaction;  // all of the reward, with the tag by which its flight is played
    base::Async<bool> saved;

    explicit operator bool() const { return paid; }
};

// Pays, marks and saves in one step. No animation, clip event or closing window ever pays.
//
//     if (const Granted prize = _rewards->Grant(jar.Reward, TransactionTag::TipJar, Once(jar.Collected))) Show(prize);
class Rewards : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Whatever else belongs into the same save goes into the mark. No mark: the caller knows that it is due.
    Granted Grant(Transaction reward, const RewardMark& mark = {});
    Granted Grant(const base::OrderedMap<std::string, int>& amounts, std::string tag, const RewardMark& mark = {});

private:
    base::Ref<IContext> _context;
    base::Ref<IWalletManager> _wallet;
    base::Ref<IPlayerManager> _playerManager;
};

// For what a reward may name and no wallet holds, such as minutes of endless lives. It hears of each earned or bought
// amount before the wallet does, and gives those that are its own.
//
//     REGISTER(RewardKind, "endless lives", {GiveEndlessLives});
struct RewardKind {
    void (*give)(IContext& context, const std::string& id, int64_t amount);
};

}  // namespace Zelk
