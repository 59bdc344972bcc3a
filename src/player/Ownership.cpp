#include "player/Ownership.h"

#include "base/Record.h"
#include "player/schema/PBPlayer.h"
#include "player/wallet/WalletCurrencies.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk {

Belongings BelongingsOf(const PBGame::PBPlayer& player) {
    Belongings owned;
    const auto add = [&owned](const char* kind, std::string_view name, int64_t amount) {
        if (amount != 0) owned[std::string(kind) + ":" + std::string(name)] += amount;
    };

    for (const auto& level : player.LevelStates) add("level", "", level && level->Stage > 0);
    add("level", "", std::ssize(player.RemovedLevelStatesIdsList));

    if (player.Wallet) {
        for (const auto& [uid, total] : player.Wallet->WalletCurrency) {
            // Hearts refill by themselves, and the other is the server's.
            if (uid == WalletCurrencies::LifeCurrency || uid == WalletCurrencies::VipCurrency) continue;
            add("currency", uid, total.Earned + total.Bought - total.Spent);
        }
        for (const auto& [uid, total] : player.Wallet->WalletResource)
            add("resource", uid, total.Earned + total.Exchanged - total.Spent);
    }
    if (player.Inventory) {
        for (const auto& [uid, count] : player.Inventory->Boosters) add("booster", uid, count);
        for (const auto& [uid, count] : player.Inventory->PlayerItems) add("item", uid, count);
        for (const auto& [uid, end] : player.Inventory->InfiniteBoostersTimeStamps) add("endless", uid, end);
    }
    add("endless", WalletCurrencies::LifeCurrency, player.InfiniteLifeEndTimestamp);
    add("order", "", std::ssize(player.PaidOrders));
    if (player.Gacha) {
        add("spin", "", std::ssize(player.Gacha->OwedSpins));
        add("giftcard", "", std::ssize(player.Gacha->GiftCards));
    }

    for (const auto& [scene, progress] : player.EpisodeScenesProgress)
        add("building", scene, std::ssize(progress.CompletedTasks));
    for (const auto& [set, cards] : player.CollectionCards) {
        for (const auto& card : cards) add("card", card.Id.View(), card.Amount);
    }
    add("card", "wild", player.WildCardTokenAmount);
    for (const auto& stamp : player.PassportGameEventRecords)
        add("stamp", stamp.GameEventUid.View(), std::ssize(stamp.PassedTimestamps));
    return owned;
}

Belongings BelongingsOf(std::string_view save) {
    PBGame::PBPlayer player;
    base::Decode(save, player);
    return BelongingsOf(player);
}

bool HasMore(const Belongings& belongings, const Belongings& than) {
    return std::ranges::any_of(belongings, [&](const auto& owned) {
        const int64_t* other = than.Find(owned.first);
        return owned.second > (other ? *other : 0);
    });
}

static base::OrderedMap<std::string, int>& NumbersOf(PBGame::PBPlayer& player) {
    return player.GameEventPersistentState->ValuesTable;
}

// From under one place's name to under another's.
static void MoveOpenDeeds(PBGame::PBPlayer& player, const std::string& from, const std::string& to) {
    constexpr const char* openOnDevice[] = {"unfinished_level", "untold_level_losses",
                                            "unused_payment:", "booster_on_board:"};
    auto& numbers = NumbersOf(player);
    for (const auto& [name, number] : base::OrderedMap(numbers)) {
        if (std::ranges::none_of(openOnDevice, [&](const char* deed) { return name.starts_with(from + deed); }))
            continue;
        numbers.erase(name);
        numbers[to + name.substr(from.size())] = number;
    }
}

void HandOver(PBGame::PBPlayer& player, int device) {
    constexpr const char* deviceInHand = "device";
    const auto place = [](int of) { return fmt::format("device{}:", of); };
    const int* former = NumbersOf(player).Find(deviceInHand);
    if (former && *former != device) {
        MoveOpenDeeds(player, "", place(*former));
        MoveOpenDeeds(player, place(device), "");
    }
    NumbersOf(player)[deviceInHand] = device;
}

int& SavesOfDevice(PBGame::PBPlayer& player, int device) {
    return NumbersOf(player)[fmt::format("device{}_saves", device)];
}

}  // namespace Zelk
