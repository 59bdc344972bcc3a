/*
 * Counts what a save holds for its player, so that HasMore can compare two saves, and swaps the
 * part of one device or server for that of another. A device's entries stay in ValuesTable and
 * only change their names, while a server's fields are encoded into StatesOfOtherServers. Both
 * swaps lay the old part aside before they bring in the new one, since the two use the same
 * places. KeepLaterStates merges the laid-aside states of two saves by their SaveTime.
 */
#include "player/Ownership.h"

#include "base/Record.h"
#include "core/device/Preferences.h"
#include "player/PeriodLedger.h"
#include "player/schema/PBPlayer.h"
#include "player/wallet/CurrencyDictionary.h"
#include "player/wallet/WalletCurrencies.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk {

using PBGame::PBPlayer;

// Of what is open on a device, these hold things that may come back.
static constexpr std::string_view thingsAtStake[] = {"booster_on_board:", "unused_payment:"};

// Each thing has one sum under its kind and name. Wallet entries, boosters and items have no kind,
// so equal names among them add up.
Belongings BelongingsOf(const PBGame::PBPlayer& player) {
    Belongings owned;
    const auto add = [&owned](std::string_view name, int64_t amount, const char* kind = "") {
        int64_t& sum = owned[kind + std::string(name)];
        sum = AddAmounts(sum, amount);
    };
    // Time that came back to a gift for its waiting is nothing that was won.
    const auto addEndless = [&](const std::string& name, int64_t end) {
        // An end of 5000 with 600 waited counts as 4400; without such a number the whole end
        // counts.
        const auto& state = player.GameEventPersistentState;
        const int* waited = state ? state->ValuesTable.Find("waited:" + name) : nullptr;
        add(name, end - (waited ? *waited : 0), "endless:");
    };

    // The comparison gives 1 or 0, so a level still at stage 0 and a null entry add nothing.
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
        for (const auto& [uid, end] : player.Inventory->InfiniteBoostersTimeStamps) addEndless(uid, end);
    }
    addEndless(WalletCurrencies::LifeCurrency, player.InfiniteLifeEndTimestamp);
    if (player.Gacha) {
        add("wheel", std::ssize(player.Gacha->OwedSpins));
        add("gift cards", std::ssize(player.Gacha->GiftCards));
    }
    if (player.GameEventPersistentState) {
        for (const auto& [name, amount] : player.GameEventPersistentState->ValuesTable) {
            for (const std::string_view kind : thingsAtStake) {
                // The kind may stand anywhere in the name, because HandOver puts a device in front
                // of it. "booster_on_board:x" and "device2:booster_on_board:x" both add to "x", so
                // laying one aside leaves the sums as they were.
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
    // An absent name counts as 0. Two saves can each have more than the other: 3 of a and no b
    // against 2 of a and 5 of b is true both ways.
    return std::ranges::any_of(belongings, [&](const auto& owned) {
        const int64_t* other = than.Find(owned.first);
        return owned.second > (other ? *other : 0);
    });
}

static base::OrderedMap<std::string, int>& NumbersOf(PBGame::PBPlayer& player) {
    if (!player.GameEventPersistentState) player.GameEventPersistentState.emplace();
    return player.GameEventPersistentState->ValuesTable;
}

// From under one place's name to under another's.
static void MoveOpenDeeds(PBGame::PBPlayer& player, const std::string& from, const std::string& to) {
    constexpr std::string_view ofLevel[] = {"unfinished_level", "untold_level_losses"};
    auto& numbers = NumbersOf(player);
    // Goes through a copy, because the loop erases and adds entries in the table itself.
    for (const auto& [name, number] : base::OrderedMap(numbers)) {
        // With an empty `from` the name must begin with the deed itself, so what other devices
        // have laid aside does not match and stays.
        const auto isNamed = [&](std::string_view deed) { return name.starts_with(from + std::string(deed)); };
        if (std::ranges::none_of(ofLevel, isNamed) && std::ranges::none_of(thingsAtStake, isNamed)) continue;
        numbers.erase(name);
        numbers[to + name.substr(from.size())] = number;
    }
}

// From device 2 to device 5, "unused_payment:x" becomes "device2:unused_payment:x", and then
// "device5:unused_payment:y" becomes "unused_payment:y". If no device is noted yet, the open
// entries stay and so pass to this one.
void HandOver(PBGame::PBPlayer& player, int device) {
    constexpr const char* deviceInHand = "device";
    const auto place = [](int of) { return fmt::format("device{}:", of); };
    const int* former = NumbersOf(player).Find(deviceInHand);
    if (former && *former != device) {
        // This goes first, or the returning entries would be laid aside together with the former
        // device's. `former` points into the table that changes here, so it is not read again
        // afterwards.
        MoveOpenDeeds(player, "", place(*former));
        MoveOpenDeeds(player, place(device), "");
    }
    NumbersOf(player)[deviceInHand] = device;
}

int& SavesOfDevice(PBGame::PBPlayer& player, int device) {
    return NumbersOf(player)[fmt::format("device{}_saves", device)];
}

int& DeedsOf(PBGame::PBPlayer& player) { return NumbersOf(player)["deeds"]; }

// Moves rather than copies: `from` is left with empty fields, and `to` loses what it had in them.
// TurnToServer uses it to empty the player's record and then to fill it.
static void MoveServersState(PBPlayer& from, PBPlayer& to) {
    // A race is won at its own server, with what became of its runnings.
    for (const auto& [uid, race] : from.RaceEventStates)
        to.EventPeriods[uid] = std::exchange(from.EventPeriods[uid], {});
    // Only now may RaceEventStates go, since the loop above takes its uids from there.
    const auto move = [&](auto... fields) { ((to.*fields = std::exchange(from.*fields, {})), ...); };
    move(&PBPlayer::RaceEventStates, &PBPlayer::TeamEventStates, &PBPlayer::AdminGifts, &PBPlayer::AdminGiftIds,
         &PBPlayer::LastAppliedGiftEntity, &PBPlayer::LastSeenMessageTimestamp, &PBPlayer::NotValidatedVIPWonders);

    for (PBPlayer* player : {&from, &to}) {
        if (!player->Wallet) player->Wallet.emplace();
        if (!player->GameEventPersistentState) player->GameEventPersistentState.emplace();
    }
    const auto moveEntries = [](auto& entries, auto& others, std::initializer_list<std::string_view> names) {
        for (const auto& [name, entry] : std::remove_reference_t<decltype(entries)>(entries)) {
            if (std::ranges::none_of(names, [&](std::string_view start) { return name.starts_with(start); })) continue;
            others[name] = entry;
            entries.erase(name);
        }
    };
    moveEntries(from.Wallet->WalletCurrency, to.Wallet->WalletCurrency, {WalletCurrencies::VipCurrency});
    moveEntries(from.GameEventPersistentState->ValuesTable, to.GameEventPersistentState->ValuesTable,
                {"vip_order:", "team_founding:", "leaving_team"});
}

// Other players fill a team's chests too, so each of them pays for one team only.
static void KeepPaymentsOfTeamEvents(PBPlayer& player, const PBPlayer& aside) {
    constexpr auto collected = PBGame::MilestoneState::Collected;
    for (const auto& [uid, former] : aside.TeamEventStates) {
        const bool hasPaid = former && (former->ContributionRewardCollected || former->TeamVsTeamRewardCollected ||
                                        std::ranges::count(former->MilestoneStates, collected) > 0);
        if (!hasPaid) continue;
        // An event that this server has no state of gets a minimal one, just to carry the marks.
        auto& state = player.TeamEventStates[uid];
        if (!state) {
            state = std::make_shared<PBGame::PBTeamCoopEventState>();
            state->Uid = uid;
            state->CurrentStartTimestamp = former->CurrentStartTimestamp;
            state->LocalLeaderboardVersion = -1;
            state->PrevShownOwnLeaderboardIndex = state->PrevShownOwnTeamLeaderboardIndex = -1;
            state->WaitingToBeNotified = true;
        }
        if (state->CurrentStartTimestamp != former->CurrentStartTimestamp) continue;
        state->ContributionRewardCollected |= former->ContributionRewardCollected;
        state->TeamVsTeamRewardCollected |= former->TeamVsTeamRewardCollected;
        state->MilestoneStates.resize(former->MilestoneStates.size());
        // Marks are only added: Collected, open, open and open, Collected, open give Collected,
        // Collected, open. The resize makes sure that each index exists.
        for (size_t i = 0; i < former->MilestoneStates.size(); i++) {
            if (former->MilestoneStates[i] == collected) state->MilestoneStates[i] = collected;
        }
        state->PrevShownMilestoneStates = state->MilestoneStates;
    }
    // The ledger may know of a payment that `aside` does not show. MoveServersState takes along
    // only the periods of races, so those of other events stay with the player on whichever server
    // he is.
    for (const auto& [uid, state] : player.TeamEventStates) {
        if (!state || !PeriodLedger(player).IsPaid(uid, state->CurrentStartTimestamp)) continue;
        state->ContributionRewardCollected = state->TeamVsTeamRewardCollected = true;
        std::ranges::fill(state->MilestoneStates, collected);
    }
}

static PBPlayer& Read(const PBGame::PBServerState& other, PBPlayer& state) {
    base::Decode({reinterpret_cast<const char*>(other.State.data()), other.State.size()}, state);
    return state;
}

static auto FindStateAt(std::vector<PBGame::PBServerState>& others, const base::Text& serverId) {
    return std::ranges::find(others, serverId, &PBGame::PBServerState::ServerId);
}

// From a to a known b, the state of a goes into the list and that of b comes out. If b is unknown,
// the nameless state is taken up instead, and if there is none, the server's fields start empty.
void TurnToServer(PBPlayer& player, const std::string& serverId) {
    constexpr size_t mostServers = 10;
    if (serverId.empty() || player.ServerId.View() == serverId) return;
    const base::Text former = std::exchange(player.ServerId, serverId);
    auto& others = player.StatesOfOtherServers;
    const bool isKnown = FindStateAt(others, player.ServerId) != others.end();
    const base::Text place = isKnown ? player.ServerId : base::Text(namelessServer);
    // A nameless state in hand and an unknown id mean the same server under its first id, so
    // nothing but ServerId changes.
    if (former.IsEmpty() || former == place) return;

    PBPlayer aside, next;
    aside.SaveTime = player.SaveTime;
    MoveServersState(player, aside);
    if (const auto known = FindStateAt(others, place); known != others.end()) {
        // The entry is decoded into `next` before it is erased. It must go, as the state in hand
        // will move on and leave it outdated.
        MoveServersState(Read(*known, next), player);
        others.erase(known);
    }
    KeepPaymentsOfTeamEvents(player, aside);
    const std::string state = base::Encode(aside);
    others.push_back({former, {state.begin(), state.end()}});
    // New entries go to the end, and an eleventh pushes out the first.
    if (others.size() > mostServers) others.erase(others.begin());
}

// The server in hand is skipped, since its state lies in the fields of `player` itself. Unknown
// servers are appended. Where both have a state, the later SaveTime wins, and at equal times
// `player` keeps its own.
void KeepLaterStates(PBPlayer& player, const PBPlayer& former) {
    for (const PBGame::PBServerState& other : former.StatesOfOtherServers) {
        if (other.ServerId == player.ServerId) continue;
        const auto known = FindStateAt(player.StatesOfOtherServers, other.ServerId);
        PBPlayer own, others;
        if (known == player.StatesOfOtherServers.end()) {
            player.StatesOfOtherServers.push_back(other);
        } else if (Read(*known, own).SaveTime < Read(other, others).SaveTime) {
            *known = other;
        }
    }
}

// The sign-in there, and which save and which team it has.
void TurnToServer(Preferences& preferences, const std::string& serverId) {
    constexpr const char* current = "Server/Id";
    const std::string former = preferences.GetString(current);
    if (serverId.empty() || former == serverId) return;
    preferences.SetString(current, serverId);
    // A user laid aside under this id marks the server as known. Without one, the nameless entries
    // are taken up, as in the record.
    const std::string place = preferences.HasKey("Server/User " + serverId) ? serverId : namelessServer;
    if (former.empty() || former == place) return;
    for (const std::string name : {"BC/ProfileId", "BC/SessionId", "Server/User", "Server/Team", "Save/Last",
                                   "Save/Belongings", "Save/Untouched", "Save/Unanswered"}) {
        // From a to b, "Server/Team" becomes "Server/Team a", which frees the name, and then
        // "Server/Team b" becomes "Server/Team".
        preferences.Rename(name, name + " " + former);
        preferences.Rename(name + " " + place, name);
    }
}

}  // namespace Zelk
