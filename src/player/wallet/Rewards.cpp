/*
 * Pays a reward in a fixed order: mark, reward kinds, wallet, save.
 */
#include "player/wallet/Rewards.h"

#include "core/context/Services.h"
#include "player/IPlayerManager.h"
#include "player/wallet/IWalletManager.h"

namespace Zelk {

SERVICE(Rewards).After("IWalletManager");

void Rewards::InitializeByContext(IContext& context) {
    _context = &context;
    _wallet = context.Resolve<IWalletManager>();
    _playerManager = context.Resolve<IPlayerManager>();
}

Granted Rewards::Grant(Transaction reward, const RewardMark& mark) {
    {
        // Held until the block closes, so that the mark and the amounts are not saved apart.
        const base::Hold oneSave = _playerManager->HoldSaves();
        // Runs before anything is given: a refusal returns with paid false and no save forced.
        if (mark && !mark()) return {};
        for (const auto* amounts : {&reward.Balance.EarnedDictionary, &reward.Balance.BoughtDictionary}) {
            for (const auto& [id, amount] : *amounts) {
                // Each kind is offered every amount and picks its own by id.
                for (const auto& kind : base::Registry<RewardKind>::All()) kind.entry.give(*_context, id, amount);
            }
        }
        _wallet->MakeTransaction(reward);
    }
    // Stands outside the block because the hold must be gone before the save is forced.
    return {true, std::move(reward), _playerManager->ForceSave()};
}

Granted Rewards::Grant(const base::OrderedMap<std::string, int>& amounts, std::string tag, const RewardMark& mark) {
    return Grant(Transaction().Earn(amounts).AddTag(std::move(tag)), mark);
}

}  // namespace Zelk
