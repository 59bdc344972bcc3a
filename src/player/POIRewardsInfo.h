#pragma once

#include "player/schema/JournalRecords.h"

namespace Zelk {

// Likes and shares of places. Those that count lead to the next reward; during the cool-down after one, none does.
class POIRewardsInfo {
public:
    explicit POIRewardsInfo(PBGame::PBPOIRewardsData& data) : _data(data) {}

    void RegisterPOILike(bool incrementCounter) {
        _data.LikesTotalCount++;
        _data.LikesLimitCounter += incrementCounter;
    }
    void RegisterPOIShare(bool incrementCounter) {
        _data.SharesTotalCount++;
        _data.SharesLimitCounter += incrementCounter;
    }
    void RegisterPOILikeRewardReceived() { _data.LikesRewardsReceivedCount++; }
    void RegisterPOIShareRewardReceived() { _data.SharesRewardsReceivedCount++; }
    void ResetPOILikesLimitCounter() { _data.LikesLimitCounter = 0; }
    void ResetPOIShareLimitCounter() { _data.SharesLimitCounter = 0; }

    const PBGame::PBPOIRewardsData& Data() const { return _data; }
    void SetLikesCooldownEndTimestamp(int timestamp) { _data.LikesCooldownEndTimestamp = timestamp; }
    void SetSharesCooldownEndTimestamp(int timestamp) { _data.SharesCooldownEndTimestamp = timestamp; }

private:
    PBGame::PBPOIRewardsData& _data;
};

}  // namespace Zelk
