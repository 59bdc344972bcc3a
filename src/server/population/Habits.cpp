/*
 * Works out when a made-up player plays and wins. TurnOf rolls the one sitting of a turn, and the
 * win count it starts from, out of the player's seed and the turn's number. WinsUpTo moves between
 * the counts of two neighbouring turns, and WinsBetween subtracts two such totals.
 */
#include "server/population/Habits.h"

#include <algorithm>
#include <cmath>

namespace Zelk::server::Habits {

namespace {

using std::chrono::minutes;

// Time is cut into turns, each of which holds one sitting.
constexpr minutes turnLength(8 * 60);
constexpr int turnsPerDay = 3, shortestSitting = 15, longestSitting = 50;  // minutes
constexpr int mostEagerWins = 3, quickestLevel = 3, slowestLevel = 12;     // minutes

base::Random DiceOf(const MadeUpPlayer& player, uint64_t occasion) {
    return base::Random(base::Random(occasion).Next() + (player.seed << 32));
}

struct Turn {
    base::Moment start, end;  // of its sitting
    double winsBefore;        // since 1970
};

Turn TurnOf(const MadeUpPlayer& player, int64_t number) {
    base::Random dice = DiceOf(player, uint64_t(number));
    // The latest start leaves room for the longest sitting, so it ends within its turn. LastActive
    // depends on this when it looks back one turn at most.
    const base::Moment start =
        base::Moment(turnLength * number) + minutes(dice.Range(0, int(turnLength.count()) - longestSitting));
    const base::Moment end = start + minutes(dice.Range(shortestSitting, longestSitting));
    // Each turn's count strays from the steady one by less than half a turn, so it is never below the one before.
    return {start, end, (double(number) + dice.Range(-0.45f, 0.45f)) * player.pace / turnsPerDay};
}

int64_t TurnAt(base::Moment time) { return time.time_since_epoch() / turnLength; }

int64_t WinsUpTo(const MadeUpPlayer& player, base::Moment time) {
    const Turn turn = TurnOf(player, TurnAt(time)), next = TurnOf(player, TurnAt(time) + 1);
    // Wins come only during the sitting. From 100.2 to 101.4, halfway through gives 100.8, counted
    // as 100; from the end on it is 101.
    const double played = double((time - turn.start).count()) / double((turn.end - turn.start).count());
    return int64_t(std::floor(std::lerp(turn.winsBefore, next.winsBefore, std::clamp(played, 0.0, 1.0))));
}

}  // namespace

int WinsBetween(const MadeUpPlayer& player, base::Moment from, base::Moment to) {
    return to <= from ? 0 : int(WinsUpTo(player, to) - WinsUpTo(player, from));
}

int WinsInContest(const MadeUpPlayer& player, uint64_t contest, base::Moment from, base::Moment to) {
    // The complement keeps contest 5 from rolling the same dice as turn 5.
    base::Random dice = DiceOf(player, ~contest);
    int eagerWins = 0;
    base::Moment won = from;
    for (int eager = dice.Range(1, mostEagerWins + 1); eager > 0; eager--) {
        won += std::chrono::seconds(dice.Range(quickestLevel * 60, slowestLevel * 60));
        if (won <= to) eagerWins++;
    }
    // The larger, not the sum: the eager wins count until the usual ones overtake them.
    return std::max(eagerWins, WinsBetween(player, from, to));
}

base::Moment LastActive(const MadeUpPlayer& player, base::Moment now) {
    const Turn turn = TurnOf(player, TurnAt(now));
    return now < turn.start ? TurnOf(player, TurnAt(now) - 1).end : std::min(now, turn.end);
}

}  // namespace Zelk::server::Habits
