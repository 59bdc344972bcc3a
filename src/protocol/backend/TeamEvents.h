/*
 * Declares the messages of two kinds of team event, co-op and team against team. Fetching and
 * scoring answer with BCTeamEventData in both kinds, and both send a score as BCTeamScoreInput.
 * The status question and the nudge have small replies of their own and go as PlainScript, unlike
 * the other four endpoints.
 */
#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/backend/Periods.h"
#include "protocol/backend/Summaries.h"

namespace Zelk {

ENUM(TeamNudgeError, NoError, NudgedRecently);

// The nudge time sits beside the score, so both reach the game with the member's row.
struct EventExtraData {
    DESCRIBED;
    int Score = 0;
    double LastNudgedTimestamp = 0;  // Unix seconds

    bool operator==(const EventExtraData&) const = default;
};

// The last two members bear the names of their types, so the types need the Zelk:: in front. Both
// are optional, and equality tells an absent one from one at its defaults.
struct BCTeamEventMembersData {
    DESCRIBED;
    std::string PlayerId;
    int Score = 0;
    std::string PictureUrl, PlayerName;
    std::optional<Zelk::SummaryFriendData> SummaryFriendData;
    std::optional<Zelk::EventExtraData> EventExtraData;

    bool operator==(const BCTeamEventMembersData&) const = default;
};

// One row for a whole team, with no list of its members.
struct BCTeamVsTeamData {
    DESCRIBED;
    std::string TeamUid, TeamName;
    int TeamScore = 0;
    std::optional<BCGroupSummaryData> GroupSummaryData;

    bool operator==(const BCTeamVsTeamData&) const = default;
};

// The standings of a team event. DbManager can keep it under the event's uid.
struct BCTeamEventData {
    DESCRIBED;
    // Serves as the key in storage, and equality leaves it out, so a stored copy can be compared
    // with a fresh one that lacks it.
    std::string EventUid;
    std::string LocalLeaderboardId;
    int LocalLeaderboardVersion = 0;
    // Optional, so that a missing total is not taken for a score of 0.
    std::optional<int> TeamScore;
    std::vector<BCTeamEventMembersData> Members;
    std::vector<BCTeamVsTeamData> Teams;  // in a co-op event only the own one
    std::string OwnTeamUid;  // the one in which the player has scored, even if he has left it since the end
    std::optional<TScheduledTime> CurrentPeriod;
    bool IsFinal = false;

    // Returns a reference into this object, which must outlive its use.
    const std::string& PrimaryKey() const { return EventUid; }
    // Whatever the event's uid and the order of the lists.
    bool operator==(const BCTeamEventData& other) const;
};

struct BCTeamEventStatus {
    DESCRIBED;
    int TeamEventStatus = 0;  // 1: it may launch
};

// ErrorCode stays at NoError unless a reason is given.
struct BCTeamNudgeResponseData {
    DESCRIBED;
    int NudgeStatus = 0;
    TeamNudgeError ErrorCode = TeamNudgeError::NoError;
};

// Holds two versions that are not to be mixed up: that of the local leaderboard and that of the
// event's running.
struct BCTeamCoopInput {
    DESCRIBED;
    std::string eventId;
    int localLeaderboardVersion = 0;
    int periodVersion = 0;
};

// Asks as the co-op input does, but also names the local leaderboard.
struct BCTeamVsTeamInput {
    DESCRIBED;
    std::string eventId;
    int localLeaderboardVersion = 0;
    base::Text localLeaderboardId;
    int periodVersion = 0;
};

struct BCTeamScoreInput {
    DESCRIBED;
    std::string eventId;
    // Not the gain since the last time: a member at 30 who wins 5 more sends 35.
    int score = 0;  // the member's total
    int periodVersion = 0;
};

struct BCTeamEventInput {
    DESCRIBED;
    std::string eventId;
};

struct BCNudgeInput {
    DESCRIBED;
    std::string eventId, playerId;
};

namespace Backend {

inline constexpr Endpoint<BCTeamCoopInput, BCTeamEventData> FetchTeamCoopEvent{
    "/team_coop/GetLeaderboard", EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCTeamScoreInput, BCTeamEventData> SubmitTeamCoopEventScore{
    "/team_coop/SubmitScore", EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCTeamVsTeamInput, BCTeamEventData> FetchTeamVsTeamEvent{
    "/team_vs_team/GetLeaderboard", EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCTeamScoreInput, BCTeamEventData> SubmitTeamVsTeamEventScore{
    "/team_vs_team/SubmitScore", EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCTeamEventInput, BCTeamEventStatus> FetchTeamVsTeamStatus{
    "/team_vs_team/GetEventStatus", EndpointInfo::PlainScript, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCNudgeInput, BCTeamNudgeResponseData> NudgeTeamMember{
    "/team_vs_team/NudgePlayer", EndpointInfo::PlainScript, EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
