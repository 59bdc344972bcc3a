#pragma once

#include "server/Call.h"

namespace Zelk::server::Pace {

constexpr double Usual = 5, Slowest = 2, Fastest = 40;

// How many levels a day a real player has won in the last week or so.
double Of(Call& call, const std::string& profileId);
// How many the rivals win who play about as much: a little less, the keener the player is, who so wins more often.
double OfEquals(double pace);

}  // namespace Zelk::server::Pace
