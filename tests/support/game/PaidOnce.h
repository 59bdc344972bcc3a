#pragma once

#include "support/game/Playing.h"

namespace Zelk {

// A way in which the player comes by a reward, as steps of a play script.
struct RewardFlow {
    std::string name;
    std::string setUp;  // from the start of a new game to where the reward is about to be earned: "from 14; …"
    std::string steps;  // earn it, take it, close what shows it
    // The mark in the player's record.
    std::function<bool(IContext&)> isCollected;
    // What follows a start that finds it not collected; empty: the steps again.
    std::string again = {};
    // What an interrupted flow may rightly cost, such as the life of a level that was left.
    std::vector<std::string> unchecked = {};
    // Other files of the writable folder whose every state is a moment to be killed at.
    std::vector<std::string> alsoWatched = {};
    // What the log may say of a flow that was interrupted.
    std::string allowedError = {};
};

// Proves "paid exactly once". The flow is played to its end. Then the game is started anew from each state that the
// save had on the disk meanwhile, as if it had been killed there, and the flow is finished: wallet, inventory and mark
// must come out the same each time. With MOSSGATE_LONG, also from each frame in which only the server's or another file
// changed, in a slow network.
//
//     INSTANTIATE_TEST_SUITE_P(TipJar, PaidOnce, testing::Values(RewardFlow{…}), PaidOnce::NameOf);
class PaidOnce : public Playing, public testing::WithParamInterface<RewardFlow> {
public:
    static std::string NameOf(const testing::TestParamInfo<RewardFlow>& info) { return info.param.name; }
};

inline void PrintTo(const RewardFlow& flow, std::ostream* out) { *out << flow.name; }

}  // namespace Zelk
