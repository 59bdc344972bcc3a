/*
 * Declares the records and endpoints of the competition calls. One call reads a single event,
 * another all of them, and two deal with the leaderboard of an event and league. Submitting a
 * score answers with the same record as asking for the board, so one reader can serve both. All
 * four are scripts that the client does not refuse while nobody is signed in.
 */
#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/backend/Periods.h"
#include "protocol/backend/Summaries.h"

namespace Zelk {

// Where the player stands in one competition.
struct BCUserGameEventData {
    DESCRIBED;
    std::string EventId, League;
    std::vector<TScheduledTime> Schedule;
    std::optional<TScheduledTime> CurrentPeriod;
};

struct BCGameEventUpdateData {
    DESCRIBED;
    std::optional<BCUserGameEventData> GameEventData;
};

struct GetCompEventRemoteData {
    DESCRIBED;
    std::vector<BCUserGameEventData> GameDtos;
};

struct BCLeaderboardUserData {
    DESCRIBED;
    std::string UserId;  // the profile id
    int Score = 0;
    std::string UserName, AvatarUrl;
    std::optional<BCSummaryFriendData> SummaryFriendData;
    int Rank = 0;
};

struct BCCompEventLeaderboardData {
    DESCRIBED;
    int FireLeagueTotalCount = 0;
    // Optional, so that a reply without a list can be told from one whose list is empty.
    std::optional<std::vector<BCLeaderboardUserData>> UserDataList;
    std::optional<TScheduledTime> CurrentPeriod;
    int UpdatedLeaderboardVersion = 0;
    std::string UpdatedLeaderboardId;
    bool IsFinal = false;
};

struct GetSingleEventInput {
    DESCRIBED;
    std::string eventId;
};

struct GetCompLeaderboardInput {
    DESCRIBED;
    std::string eventId, league;
    // An input that nobody has filled in carries -1, which differs from the 0 at which
    // UpdatedLeaderboardVersion starts.
    int64_t localLeaderboardVersion = -1;
    base::Text localLeaderboardId;
    int periodVersion = 0;
};

struct SubmitCompEventScoreInput {
    DESCRIBED;
    std::string eventId, league;
    int score = 0, localLeaderboardVersion = -1;
    base::Text localLeaderboardId;
    int periodVersion = 0;
};

namespace Backend {

inline constexpr Endpoint<GetSingleEventInput, BCGameEventUpdateData> GetSingleEventRemoteData{
    "/comp_event/GetSingleEventRemoteData", EndpointInfo::Script, EndpointInfo::Unchecked};
// The constant shares its name with its result type. From here on the bare name means the constant
// inside Backend, hence the Zelk:: before the type.
inline constexpr Endpoint<BCNothing, Zelk::GetCompEventRemoteData> GetCompEventRemoteData{
    "/comp_event/GetCompEventRemoteData", EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<GetCompLeaderboardInput, BCCompEventLeaderboardData> GetCompEventLeaderboard{
    "/comp_event/GetCompEventLeaderboard", EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<SubmitCompEventScoreInput, BCCompEventLeaderboardData> SubmitCompEventScore{
    "/comp_event/SubmitCompEventScore", EndpointInfo::Script, EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
