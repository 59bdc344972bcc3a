/*
 * Joins the booster table, the inventory and the booster manager into one view for each uid, in
 * the order of the uids given.
 */
#include "level/BoosterLook.h"

#include "config/tables/Boosters.h"

namespace Zelk {

std::vector<BoosterViewData> LookUpBoosters(const std::vector<std::string>& uids, const IConfig& config,
                                            const Inventory& inventory, IBoosterManager& boosters) {
    using State = BoosterViewData::State;
    std::vector<BoosterViewData> found;
    for (const auto& uid : uids) {
        auto row = config.Get<BoosterConfig>(uid);
        if (!row) continue;
        const int amount = inventory.GetBoosterAmount(uid);
        // Infinite goes before the amount: with 0 in stock and an infinite one active, the state
        // is Infinite and not Empty. Locked is not given here.
        const State state = boosters.IsInfiniteBoosterActive(uid) ? State::Infinite
                            : amount > 0                          ? State::NonEmpty
                                                                  : State::Empty;
        found.push_back({uid, row->Thumbnail, amount, state, inventory.IsEquippedAutoBooster(uid)});
    }
    return found;
}

}  // namespace Zelk
