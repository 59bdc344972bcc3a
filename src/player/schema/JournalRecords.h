/*
 * Holds how far the player has come in passport events, points of interest and quests. An
 * objective names its quest by uid and not by pointer, so the quest has to be looked up and may
 * not be found. The records do no checking of their own; counters and states are kept in step by
 * the code that writes them.
 */
#pragma once

#include "base/Describe.h"
#include "base/Text.h"

// The travel journal, points of interest and quests.
namespace Zelk::PBGame {

struct PBPassportGameEventRecord {
    DESCRIBED;
    // Counting the list keeps the total from drifting away from it: times 100 and 250 give 2, an
    // empty list gives 0.
    int TotalPassedTimes() const { return int(PassedTimestamps.size()); }
    base::Text GameEventUid;
    std::vector<int> PassedTimestamps;  // one for each completion
    int MaxVisitedStarIndex = 0;
    int MaxSeenProgressIndex = 0;  // a count, in spite of its name
    bool IsFullProgressRewardCollected = false;
    base::OrderedMap<std::string, int> MilestoneCompletion;
};

struct POIEntityState {
    DESCRIBED;
    base::Text Uid;
    bool Unlocked = false;
    bool Visited = false;
};

struct PBPOIRewardsData {
    DESCRIBED;
    int LikesTotalCount = 0;
    int LikesLimitCounter = 0;
    int SharesTotalCount = 0;
    int SharesLimitCounter = 0;
    int LikesRewardsReceivedCount = 0;
    int SharesRewardsReceivedCount = 0;
    int LikesCooldownEndTimestamp = 0;
    int SharesCooldownEndTimestamp = 0;
};

struct PBObjectiveProgress {
    DESCRIBED;
    base::Text Uid;
    base::Text ParentUid;  // the quest
    int State = 0;         // an ObjectiveState
    // A float counts whole numbers exactly only up to 16,777,216; beyond that, adding 1 can leave
    // it unchanged.
    float Accumulator = 0;
    double CreatedAt = 0;
    float AccumulatorVisited = 0;
    std::vector<std::string> ActionsExecuted;
    int PreviousState = 0;
    bool StateVisited = false;
    // The default 0 leaves a new objective without a limit.
    int Duration = 0;  // seconds; below 1 there is no limit
};

struct PBQuestProgress {
    DESCRIBED;
    base::Text Uid;
    double CreatedAt = 0;
    std::vector<std::string> ActionsExecuted;
    int PreviousState = 0;
    float AccumulatorVisited = 0;
};

struct PBPassport {
    DESCRIBED;
    std::vector<std::string> QuestsCompleted;
    std::vector<PBObjectiveProgress> ObjectivesInProgress;
};

}  // namespace Zelk::PBGame
