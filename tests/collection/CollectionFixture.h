#pragma once

#include "collection/CollectionManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"
#include "support/game/Playing.h"

namespace Zelk {

// From level 22 on a player has seen the intro, and has four common cards of each open set.
class CollectionFixture : public Playing {
protected:
    CollectionManager& Cards() { return *Service<CollectionManager>(); }
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }
    int Owned(int set) { return Cards().GetProgress("collection_set_" + std::to_string(set)).current; }
    void Give(const std::string& uid, int amount) { Service<Rewards>()->Grant({{uid, amount}}, TransactionTag::Debug); }
    bool Opens(ModalsType type) {
        return WaitUntil([&] { return IsModalOpen(type); }, 10);
    }
    bool Closes(ModalsType type) {
        return WaitUntil([&] { return !IsModalOpen(type); }, 10);
    }
};

}  // namespace Zelk
