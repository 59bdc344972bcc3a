#pragma once

#include "server/population/Cast.h"

// When a made-up player plays: three sittings a day at changing times, and more on some days than on others. All of it
// is a function of the player and the time, so nothing ticks and nothing is stored.
namespace Zelk::server::Habits {

// The levels won after `from`, up to `to`. Spans add up, and a later `to` never gives fewer.
int WinsBetween(const MadeUpPlayer& player, base::Moment from, base::Moment to);

// The same for a rival in a contest that began at `from`, who plays a few levels at once, as the real player does.
// `contest` is any number that tells one contest from another.
int WinsInContest(const MadeUpPlayer& player, uint64_t contest, base::Moment from, base::Moment to);

// `now` itself while they are playing.
base::Moment LastActive(const MadeUpPlayer& player, base::Moment now);
inline bool IsPlaying(const MadeUpPlayer& player, base::Moment now) { return LastActive(player, now) == now; }

}  // namespace Zelk::server::Habits
