/*
 * Estimates how many levels a day a player wins. Each sign-in may add a note of the levels won so
 * far, and Of divides what was won since a suitable note by the days in between. A reset of
 * progress drops the notes, since the count then starts again.
 */
#include "server/accounts/Pace.h"

#include "server/Handlers.h"
#include "server/accounts/Saves.h"

#include <algorithm>
#include <cmath>

namespace Zelk::server {

// What the save had won at some moments, at most one a day. Times are Unix seconds.
SERVER_TABLES("pace", R"(
    CREATE TABLE won_levels (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, noted_at INTEGER NOT NULL,
        count INTEGER NOT NULL, PRIMARY KEY (profile_id, noted_at));
)");
GOES_ALONG(won_levels, profile_id);
IS_TAKEN_BACK(won_levels, noted_at, std::chrono::seconds(1));

namespace {

constexpr int64_t day = 24 * 60 * 60;
constexpr int notesKept = 60;

void NoteWonLevels(Call& call, const std::string& profileId) {
    const int64_t now = call.Seconds();
    // A note dated after now, as a clock set back may leave, does not count as today's.
    if (call.db.First("SELECT 1 FROM won_levels WHERE profile_id = ? AND noted_at BETWEEN ? AND ?", profileId,
                      now - day, now))
        return;
    if (const auto won = Saves::LevelsWonBy(call, profileId))
        call.db.Run("INSERT OR REPLACE INTO won_levels (profile_id, noted_at, count) VALUES (?, ?, ?)", profileId, now,
                    won->count);
    // The offset of 60 finds the 61st newest note, which goes with all older ones. With fewer
    // notes the subquery is null, the comparison is never true and nothing is deleted.
    call.db.Run("DELETE FROM won_levels WHERE profile_id = ?1 AND noted_at <= (SELECT noted_at FROM won_levels "
                "WHERE profile_id = ?1 ORDER BY noted_at DESC LIMIT 1 OFFSET ?2)",
                profileId, notesKept);
}

void ForgetWonLevels(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM won_levels WHERE profile_id = ?", profileId);
}

}  // namespace

SERVER_HOOK(SignedIn, NoteWonLevels);
SERVER_HOOK(ProgressReset, ForgetWonLevels);

double Pace::Of(Call& call, const std::string& profileId) {
    const auto won = Saves::LevelsWonBy(call, profileId);
    if (!won) return Usual;
    // The latest note that is a week old, or else the first; whoever is new has begun with nothing.
    const auto note = call.db.First(R"(SELECT noted_at, count FROM won_levels WHERE profile_id = ?1 AND noted_at <= ?2
                                       ORDER BY noted_at > ?3, abs(noted_at - ?3) LIMIT 1)",
                                    profileId, call.Seconds() - day, call.Seconds() - 7 * day);
    const int64_t from = note ? note->Long(0) : won->since.time_since_epoch() / std::chrono::seconds(1);
    // At least one day is counted, so ten wins in the first hour give 10 and not 240. With 100
    // levels noted seven days ago and 142 now, the pace is 42 / 7 = 6. A count that has fallen
    // gives a negative pace, which the clamp lifts to Slowest.
    const double days = double(std::max(call.Seconds() - from, day)) / double(day);
    return std::clamp((won->count - (note ? note->Int(1) : 0)) / days, Slowest, Fastest);
}

// Draws the pace towards Usual: 10 becomes about 9.0, and 2 about 2.3.
double Pace::OfEquals(double pace) { return Usual * std::pow(pace / Usual, 0.85); }

}  // namespace Zelk::server
