/*
 * Declares the questions about a race event and their common answer. Joining, fetching, scoring
 * and leaving each send the event's uid with a periodVersion, and each gets a BCUserRaceData back,
 * so one handler can take all four replies. That answer carries the player's own standing and the
 * list of opponents.
 */
#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/backend/Periods.h"

namespace Zelk {

struct BCOpponentData {
    DESCRIBED;
    std::string uid;
    int score = 0;
    // A double, so it can hold parts of a second.
    double scoreTimestamp = 0;
    std::string avatarUrl, name, country;
    std::string profileId;  // who it is outside of the race
};

// The player's race. Its times are Unix seconds.
struct BCUserRaceData {
    DESCRIBED;
    std::string uid;  // of the event
    bool joined = false;
    int ownScore = 0;
    double ownScoreTimestamp = 0;
    // Whole seconds, unlike the score times.
    int joinedTimestamp = 0;
    std::vector<BCOpponentData> opponents;
    int raceStatus = 0;
    std::string raceId;
    std::optional<TScheduledTime> CurrentPeriod;
    bool IsFinal = false;
};

// Fetching and leaving share this, as neither needs more than the event and its running.
struct BCRaceInput {
    DESCRIBED;
    std::string eventUid;
    int periodVersion = 0;
};

// The only input with a stage.
struct BCJoinRaceInput {
    DESCRIBED;
    std::string eventUid, stageId;
    float levelSortOrder = 0;
    int periodVersion = 0;
};

// Carries a level order as joining does, but a score in place of the stage.
struct BCRaceScoreInput {
    DESCRIBED;
    std::string eventUid;
    int score = 0;
    float levelSortOrder = 0;
    int periodVersion = 0;
};

namespace Backend {

inline constexpr Endpoint<BCJoinRaceInput, BCUserRaceData> JoinRaceEvent{"/race_event/JoinRaceEvent",
                                                                         EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCRaceInput, BCUserRaceData> FetchRaceEvent{"/race_event/FetchRaceEvent",
                                                                      EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCRaceScoreInput, BCUserRaceData> SubmitRaceEventScore{
    "/race_event/SubmitRaceEventScore", EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCRaceInput, BCUserRaceData> LeaveRaceEvent{"/race_event/LeaveRaceEvent",
                                                                      EndpointInfo::Script, EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
