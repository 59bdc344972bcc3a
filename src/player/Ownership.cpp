#include "player/Ownership.h"

#include "base/Record.h"
#include "core/device/Preferences.h"
#include "player/PeriodLedger.h"
#include "player/schema/PBPlayer.h"
#include "player/wallet/WalletCurrencies.h"

#include <algorithm>

namespace Zelk {

using PBGame::PBPlayer;
using TeamEventState = PBGame::PBTeamCoopEventState;

static void MoveServersState(PBPlayer& from, PBPlayer& to) {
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

// What a running has paid for one team, it does not pay again for another one.
static void KeepPayments(PBPlayer& player, const PBPlayer& aside) {
    constexpr auto collected = PBGame::MilestoneState::Collected;
    for (const auto& [uid, former] : aside.TeamEventStates) {
        const bool hasPaid = former && (former->ContributionRewardCollected || former->TeamVsTeamRewardCollected ||
                                        std::ranges::count(former->MilestoneStates, collected) > 0);
        if (!hasPaid) continue;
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
        for (size_t i = 0; i < former->MilestoneStates.size(); i++) {
            if (former->MilestoneStates[i] == collected) state->MilestoneStates[i] = collected;
        }
        state->PrevShownMilestoneStates = state->MilestoneStates;
    }
}

static PBPlayer& Read(const PBGame::PBServerState& other, PBPlayer& state) {
    base::Decode({reinterpret_cast<const char*>(other.State.data()), other.State.size()}, state);
    return state;
}

static auto FindStateAt(std::vector<PBGame::PBServerState>& others, const base::Text& serverId) {
    return std::ranges::find(others, serverId, &PBGame::PBServerState::ServerId);
}

void TurnToServer(PBPlayer& player, const std::string& serverId) {
    constexpr size_t mostServers = 10;
    if (serverId.empty() || player.ServerId.View() == serverId) return;
    const base::Text former = std::exchange(player.ServerId, serverId);
    if (former.IsEmpty()) return;

    PBPlayer aside, next;
    aside.SaveTime = player.SaveTime;
    MoveServersState(player, aside);
    auto& others = player.StatesOfOtherServers;
    if (const auto known = FindStateAt(others, player.ServerId); known != others.end()) {
        MoveServersState(Read(*known, next), player);
        others.erase(known);
    }
    KeepPayments(player, aside);
    const std::string state = base::Encode(aside);
    others.push_back({former, {state.begin(), state.end()}});
    if (others.size() > mostServers) others.erase(others.begin());
}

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

// The sign-in to each server, and which save and which team it has.
void TurnToServer(Preferences& preferences, const std::string& serverId) {
    constexpr const char* current = "Server/Id";
    constexpr const char* ofServer[] = {"BC/ProfileId", "Save/Last", "Save/Deeds", "Save/Untouched", "Save/Unanswered", "Server/User", "Server/Team"};
    const std::string former = preferences.GetString(current);
    if (serverId.empty() || former == serverId) return;
    preferences.SetString(current, serverId);
    const auto move = [&](const std::string& from, const std::string& to) {
        if (preferences.HasKey(from)) preferences.SetString(to, preferences.GetString(from));
        preferences.DeleteKey(from);
    };
    for (const std::string key : ofServer) {
        if (former.empty()) continue;
        move(key, key + " " + former);
        move(key + " " + serverId, key);
    }
}

}  // namespace Zelk
