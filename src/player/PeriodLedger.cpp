/*
 * Keeps a short list of runnings for each event, with one entry per start. Write adds to it and
 * sees that a paid running stays paid, and Take hands a state out once. ReadOldNotes brings older
 * notes into the same lists.
 */
#include "player/PeriodLedger.h"

#include <algorithm>

namespace Zelk {

using PBGame::PBEventPeriod;
using PBGame::PeriodStanding;

// Of each event. A clock seldom jumps over more, and what has lost its state does not begin again.
static constexpr ptrdiff_t mostWithState = 4, mostRemembered = 40;

// The bound is exclusive: with 3600, a start 3599 seconds away counts and one 3600 away does not.
// So 1 means an exact match.
bool PeriodLedger::WasPaidWithin(const std::string& uid, int64_t start, int64_t seconds) const {
    const auto* periods = _periods.Find(uid);
    return periods && std::ranges::any_of(*periods, [&](const PBEventPeriod& period) {
               return period.Standing == PeriodStanding::Paid && std::abs(period.Start - start) < seconds;
           });
}

void PeriodLedger::Write(const std::string& uid, PBEventPeriod period) {
    auto& periods = _periods[uid];
    // Asked before the older entry is erased, so a state laid aside as Ended after MarkPaid is
    // still Paid.
    if (IsPaid(uid, period.Start)) period.Standing = PeriodStanding::Paid;
    std::erase_if(periods, [&](const PBEventPeriod& older) { return older.Start == period.Start; });
    periods.push_back(std::move(period));

    if (std::ssize(periods) > mostRemembered) periods.erase(periods.begin());
    ptrdiff_t withState = std::ranges::count_if(periods, [](const auto& one) { return !one.State.empty(); });
    // From the oldest on, states beyond four are dropped. Even a resting one becomes Paid then, as
    // it could not begin again without its state.
    for (PBEventPeriod& oldest : periods) {
        if (withState <= mostWithState) break;
        if (oldest.State.empty()) continue;
        oldest = {oldest.Start, PeriodStanding::Paid, {}};
        withState--;
    }
}

std::vector<uint8_t> PeriodLedger::Take(const std::string& uid, int64_t now, int64_t runningStart) {
    auto* periods = _periods.Find(uid);
    if (!periods) return {};
    PBEventPeriod* next = nullptr;
    for (PBEventPeriod& period : *periods) {
        const bool hasBegun = period.Standing == PeriodStanding::Resting && period.Start <= now;
        if (period.State.empty() || !(hasBegun || period.Start == runningStart)) continue;
        // The earliest start wins. At 1000, with a resting one from 700 and the running one from
        // 900, this call gives 700 and the next gives 900.
        if (!next || period.Start < next->Start) next = &period;
    }
    if (!next) return {};
    std::vector<uint8_t> state = std::exchange(next->State, {});
    // A paid entry stays behind without its state, to tell later calls that it has paid.
    if (next->Standing != PeriodStanding::Paid) periods->erase(periods->begin() + (next - periods->data()));
    return state;
}

void PeriodLedger::ReadOldNotes(PBGame::PBPlayer& player) {
    auto& numbers = player.GameEventPersistentState->ValuesTable;
    PeriodLedger ledger(player);
    const auto take = [&](const std::string& key) {
        const int* number = numbers.Find(key);
        const int value = number ? *number : 0;
        numbers.erase(key);
        return value;
    };
    constexpr std::string_view ofCompetition = "Last_Period_", ofTeam = "_teamcoop_last_finalized_timestamp",
                               ofMilestones = "_last_start";
    // A copy, since `take` erases from the table during the loop.
    for (const auto& [key, number] : base::OrderedMap(numbers)) {
        if (key.starts_with(ofCompetition)) {
            // These notes are in minutes, so 100 becomes 6000 seconds; those of team events are in
            // seconds already.
            ledger.MarkPaid(key.substr(ofCompetition.size()), take(key) * int64_t(60));
        } else if (key.ends_with(ofTeam)) {
            ledger.MarkPaid(key.substr(0, key.size() - ofTeam.size()), take(key));
        } else if (key.ends_with(ofMilestones)) {
            const std::string uid = key.substr(0, key.size() - ofMilestones.size());
            const int64_t start = take(key) * int64_t(60);
            PBGame::PBGameEventState state;
            state.EventLaunchUnixUtcTime = double(start);
            state.CurrentScore = take(uid + "_last_score");
            state.Status = take(uid + "_last_status");
            ledger.LayAside(uid, start, PeriodStanding::Ended, state);
        }
    }
}

}  // namespace Zelk
