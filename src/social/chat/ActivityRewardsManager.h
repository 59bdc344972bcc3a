#pragma once

#include "base/Random.h"
#include "core/context/IContext.h"

namespace Zelk {

// Now and then a few coins for writing in the chat, at most five times within a day.
class ActivityRewardsManager {
public:
    ActivityRewardsManager(IContext& context, base::Random& dice) : _context(context), _dice(dice) {}

    void TryRewardRegularMessage() { Roll(0.03f, 10, 30, "regular"); }
    void TryRewardAttachmentMessage() { Roll(0.05f, 40, 90, "attachment"); }
    bool TryToGiveReward(int coins, const std::string& analyticsItem);

private:
    void Roll(float chance, int minCoins, int maxCoins, const std::string& analyticsItem);

    IContext& _context;
    base::Random& _dice;
};

}  // namespace Zelk
