/*
 * Declares the records and endpoints for reading leaderboards, posting scores and fetching
 * avatars. Boards of players and of groups have the same shape, with entries, payout rules and a
 * category as their key, so one template in the source file compares both. Their parts carry
 * equality operators for that comparison, and a new member of an entry or rule joins it by itself,
 * while one of a board does not. Reading works without a signed-in player on the client's side,
 * but posting a score is refused there.
 */
#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/backend/Periods.h"
#include "protocol/backend/Summaries.h"
#include "protocol/json/RawJson.h"

namespace Zelk {

// The ranks that a rule pays: the one of RankAbs, or else all up to RankUpTo that no earlier rule pays.
struct BCRank {
    DESCRIBED;
    // If the first rule has RankAbs 1 and the second RankUpTo 3, the first pays rank 1 and the
    // second ranks 2 and 3.
    int RankAbs = 0, RankRemainder = 0, RankUpTo = 0;

    bool operator==(const BCRank&) const = default;
};

struct BCRewards {
    DESCRIBED;
    base::OrderedMap<std::string, int> custom;  // amounts by name

    const base::OrderedMap<std::string, int>& GetRewards() const { return custom; }
    bool operator==(const BCRewards& other) const;
};

struct BCPayoutRule {
    DESCRIBED;
    std::optional<BCRewards> Reward;
    std::optional<BCRank> Rank;

    // Compares the reward through BCRewards' own operator, so the order of the amounts does not
    // matter here either. A missing reward differs from an empty one.
    bool operator==(const BCPayoutRule&) const = default;
};

struct BCPlayerLeaderboardEntry {
    DESCRIBED;
    std::string PlayerId;
    int Rank = 0;
    std::string Name;
    int Score = 0;
    std::string PictureUrl;
    std::optional<BCSummaryFriendData> SummaryFriendData;

    // Takes in every member, so a new name or picture makes the entry, and with it the board, a
    // different one.
    bool operator==(const BCPlayerLeaderboardEntry&) const = default;
};

struct BCGroupLeaderboardEntry {
    DESCRIBED;
    std::string GroupId;
    int Rank = 0;
    std::string GroupName;
    int Score = 0;
    std::optional<BCGroupSummaryData> GroupSummaryData;

    bool operator==(const BCGroupLeaderboardEntry&) const = default;
};

// DbManager can keep these two under their category. Neither that nor the order of the lists makes two differ.
struct BCPlayerLeaderboardData {
    DESCRIBED;
    std::vector<BCPlayerLeaderboardEntry> Leaderboard;
    std::vector<BCPayoutRule> PayoutRules;
    bool PeriodNotFound = false;
    std::string Category;
    std::optional<TScheduledTime> CurrentPeriod;  // of the weekly tournament
    bool IsFinal = false;

    // The reference points into the record, so it must not outlive it.
    const std::string& PrimaryKey() const { return Category; }
    bool operator==(const BCPlayerLeaderboardData& other) const;
};

struct BCGroupLeaderboardData {
    DESCRIBED;
    std::vector<BCGroupLeaderboardEntry> Leaderboard;
    std::vector<BCPayoutRule> PayoutRules;
    bool PeriodNotFound = false;
    std::string Category;

    const std::string& PrimaryKey() const { return Category; }
    bool operator==(const BCGroupLeaderboardData& other) const;
};

struct BCLeaderboardsData {
    DESCRIBED;
    // An id can be present without a board, so look into the optional before using it.
    base::OrderedMap<std::string, std::optional<BCPlayerLeaderboardData>> PlayerLeaderboards;
    base::OrderedMap<std::string, std::optional<BCGroupLeaderboardData>> GroupLeaderboards;
};

struct RotatingLeaderboardPeriodParams {
    DESCRIBED;
    int64_t endTimeOfLastJoinedPeriod = 0;
    base::Text tournamentCodeOfLastJoinedPeriod;
};

struct GetLeaderboardsInput {
    DESCRIBED;
    std::vector<std::string> playerLeaderboardIds, groupLeaderboardIds;
    bool debugMode = false;
    base::OrderedMap<std::string, RotatingLeaderboardPeriodParams> joinedPeriodsParams;
};

struct BCLeaderboardConfigInput {
    DESCRIBED;
    std::vector<std::string> leaderboardIds;
};

struct BCPostScoreInput {
    DESCRIBED;
    std::string leaderboardId;
    int64_t score = 0;
    RawJson data;
};

struct BCPostDynamicScoreInput {
    DESCRIBED;
    std::string leaderboardId;
    int64_t score = 0;
    RawJson data;
    std::string leaderboardType, rotationType;
    // Absent is not the same as 0, which would be a time.
    std::optional<int64_t> rotationResetTime;
    int retainedCount = 0;
};

struct BCUserData {
    DESCRIBED;
    std::string UserId;  // the profile id
    std::string UserName, PictureUrl;
    // The member has the name of its type, so the type needs its Zelk:: to keep one name from
    // meaning two things within the class. It is SummaryFriendData here, not the
    // BCSummaryFriendData of the leaderboard entries.
    std::optional<Zelk::SummaryFriendData> SummaryFriendData;
};

struct BCFetchUserAvatarsData {
    DESCRIBED;
    // A reply without the list leaves this unset, which differs from an empty list.
    std::optional<std::vector<BCUserData>> UserExportDataList;
};

struct BCAvatarsInput {
    DESCRIBED;
    std::string leaderboardIdSource;
};

using BCLeaderboardConfigs = base::OrderedMap<std::string, BrainCloudLeaderboardConfig>;  // by id

namespace Backend {

inline constexpr Endpoint<GetLeaderboardsInput, BCLeaderboardsData> GetLeaderboards{
    "/leaderboard/GetLeaderboardsScore", EndpointInfo::Script, EndpointInfo::Unchecked};
// A plain script, because its response is a map by id: an entry called "status" would otherwise be
// read as the script's verdict.
inline constexpr Endpoint<BCLeaderboardConfigInput, BCLeaderboardConfigs> GetLeaderboardConfig{
    "GetLeaderboardConfig", EndpointInfo::PlainScript, EndpointInfo::Unchecked};
// Gives no result, so the envelope's status alone tells whether the score was accepted.
inline constexpr Endpoint<BCPostScoreInput> PostScoreToLeaderboard{"PostScoreToLeaderboard", EndpointInfo::Operation,
                                                                   EndpointInfo::Checked};
inline constexpr Endpoint<BCPostDynamicScoreInput> PostScoreToDynamicLeaderboardUtc{
    "PostScoreToDynamicLeaderboardUTC", EndpointInfo::Operation, EndpointInfo::Checked};
// Unlike the posts above it is a script, so "success" inside the data must be true as well.
inline constexpr Endpoint<BCAvatarsInput, BCFetchUserAvatarsData> FetchUserAvatars{
    "/avatars/FetchUserAvatars", EndpointInfo::Script, EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
