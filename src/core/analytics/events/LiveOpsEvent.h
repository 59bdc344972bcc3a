#pragma once

#include <string>

namespace Zelk {

// What a timed event tells the publisher at its milestones: joined, left, reward claimed …
struct LiveOpsEvent {
    std::string category, gameEventUid, vantorBucketId;
    std::string eventId, startTime, endTime;
    int humans = 0, bots = 0, score = 0, rank = 0;

    void Log() const;
};

}  // namespace Zelk
