#pragma once

#include "base/Record.h"
#include "player/schema/PBPlayer.h"

namespace Zelk {

// What became of each running of an event, a tournament or a question. A clock may cross the edge of one and come back,
// and then nothing may be lost, and nothing be paid twice. A running is known by its start, in Unix seconds. The one in
// hand has its state in the feature's own record; the ledger has the others:
//
//     Resting  its start lies ahead again. It is taken up once it has begun, and if it is over by then it still pays
//     Ended    it owed nothing when it was over. It goes on if the clock brings it back
//     Paid     its end has paid, and never does so again. With a state it goes on, else it never begins again
//
// Make one where it is needed and keep none: the player's record may be replaced. Nothing here saves.
class PeriodLedger {
public:
    explicit PeriodLedger(PBGame::PBPlayer& player) : _periods(player.EventPeriods) {}

    // From the feature's record into the ledger, …
    template <class T>
    void LayAside(const std::string& uid, int64_t start, PBGame::PeriodStanding standing, const T& state) {
        if (standing == PBGame::PeriodStanding::Paid) return MarkPaid(uid, start);
        const std::string bytes = base::Encode(base::TypeOf<T>(), &state);
        Write(uid, {start, standing, {bytes.begin(), bytes.end()}});
    }
    // … and back: one that has begun while it rested, or else the one that runs. Null if there is none.
    template <class T>
    std::shared_ptr<T> TakeUp(const std::string& uid, int64_t now, int64_t runningStart) {
        const std::vector<uint8_t> bytes = Take(uid, now, runningStart);
        if (bytes.empty()) return nullptr;
        auto state = std::make_shared<T>();
        base::Decode({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, base::TypeOf<T>(), state.get());
        return state;
    }

    // Its end has paid. Unless its state is laid aside afterwards, that was all of it.
    void MarkPaid(const std::string& uid, int64_t start) { Write(uid, {start, PBGame::PeriodStanding::Paid, {}}); }
    bool IsPaid(const std::string& uid, int64_t start) const { return WasPaidWithin(uid, start, 1); }
    // Another running may begin only so many seconds before or after that one.
    bool WasPaidWithin(const std::string& uid, int64_t start, int64_t seconds) const;

    // Older saves remember the last running of each event among the numbers that they keep by name.
    static void ReadOldNotes(PBGame::PBPlayer& player);

private:
    void Write(const std::string& uid, PBGame::PBEventPeriod period);
    std::vector<uint8_t> Take(const std::string& uid, int64_t now, int64_t runningStart);

    PBGame::ByUid<std::vector<PBGame::PBEventPeriod>>& _periods;  // those that were written last come last
};

}  // namespace Zelk
