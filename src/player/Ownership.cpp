#include "player/Ownership.h"

#include "base/Record.h"
#include "player/schema/PBPlayer.h"
#include "player/wallet/CurrencyDictionary.h"
#include "player/wallet/WalletCurrencies.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk {

// Of what is open on a device, these hold things that may come back.
static constexpr std::string_view thingsAtStake[] = {"booster_on_board:", "unused_payment:"};

Belongings BelongingsOf(const PBGame::PBPlayer& player) {
    Belongings owned;
    const auto add = [&owned](std::string_view name, int64_t amount, const char* kind = "") {
        int64_t& sum = owned[kind + std::string(name)];
        sum = AddAmounts(sum, amount);
    };

    for (const auto& level : player.LevelStates) add("levels", level && level->Stage > 0);
    add("levels", std::ssize(player.RemovedLevelStatesIdsList));
    for (const auto& [scene, progress] : player.EpisodeScenesProgress)
        add(scene, std::ssize(progress.CompletedTasks), "buildings:");
    for (const auto& [set, cards] : player.CollectionCards) {
        for (const auto& card : cards) add(card.Id.View(), card.Amount, "card:");
    }
    add("wild", player.WildCardTokenAmount, "card:");
    for (const auto& stamp : player.PassportGameEventRecords)
        add(stamp.GameEventUid.View(), std::ssize(stamp.PassedTimestamps), "stamps:");
    add("orders", std::ssize(player.PaidOrders));

    if (player.Wallet) {
        for (const auto& [uid, total] : player.Wallet->WalletCurrency) {
            // Hearts refill by themselves, and the other is the server's.
            if (uid == WalletCurrencies::LifeCurrency || uid == WalletCurrencies::VipCurrency) continue;
            add(uid, SubtractAmounts(AddAmounts(total.Earned, total.Bought), total.Spent));
        }
        for (const auto& [uid, total] : player.Wallet->WalletResource)
            add(uid, SubtractAmounts(AddAmounts(total.Earned, total.Exchanged), total.Spent));
    }
    if (player.Inventory) {
        for (const auto& [uid, count] : player.Inventory->Boosters) add(uid, count);
        for (const auto& [uid, count] : player.Inventory->PlayerItems) add(uid, count);
        for (const auto& [uid, end] : player.Inventory->InfiniteBoostersTimeStamps) add(uid, end, "endless:");
    }
    add(WalletCurrencies::LifeCurrency, player.InfiniteLifeEndTimestamp, "endless:");
    if (player.Gacha) {
        add("wheel", std::ssize(player.Gacha->OwedSpins));
        add("gift cards", std::ssize(player.Gacha->GiftCards));
    }
    if (player.GameEventPersistentState) {
        for (const auto& [name, amount] : player.GameEventPersistentState->ValuesTable) {
            for (const std::string_view kind : thingsAtStake) {
                const size_t place = name.find(kind);
                if (place != name.npos) add(std::string_view(name).substr(place + kind.size()), amount);
            }
        }
    }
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
    constexpr std::string_view ofLevel[] = {"unfinished_level", "untold_level_losses"};
    auto& numbers = NumbersOf(player);
    for (const auto& [name, number] : base::OrderedMap(numbers)) {
        const auto isNamed = [&](std::string_view deed) { return name.starts_with(from + std::string(deed)); };
        if (std::ranges::none_of(ofLevel, isNamed) && std::ranges::none_of(thingsAtStake, isNamed)) continue;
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
