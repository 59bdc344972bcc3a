/*
 * Holds plain records for what the backend sends about tournaments, rewards and level
 * leaderboards, with neither endpoints nor methods. The records nest: an entry holds its
 * timetable, an event list its events, and the leaderboards response a map of lists. Numbers start
 * at zero and flags at false, which is what remains when a reply lacks the key.
 */
#pragma once

#include "protocol/backend/Leaderboards.h"

// What the backend can tell of tournaments, their events and rewards, and of single levels. The game asks for none yet.
namespace Zelk {

struct BCEventEntityData {
    DESCRIBED;
    std::string leaderboardId;
    int versionId = 0;
};

struct BCEventEntity {
    DESCRIBED;
    BCEventEntityData eventData;
    int64_t createdAt = 0;
    std::string eventId, fromPlayerId, toPlayerId, eventType, evId;
};

struct BCEventData {
    DESCRIBED;
    std::vector<BCEventEntity> incoming_events;
};

struct BCTournamentTimeTable {
    DESCRIBED;
    double tRegistrationStart = 0, tRegistrationEnd = 0, tPlayStart = 0, tPlayEnd = 0;
    std::string tState;
};

struct BCTournamentDataEntry {
    DESCRIBED;
    bool enrollment = false, success = false;
    int versionId = 0;
    double server_time = 0;
    BCTournamentTimeTable tournamentTimetable;
};

struct BCRewardEntity {
    DESCRIBED;
    // Stays raw JSON under each key, unlike the eventData of BCEventEntity, which has a fixed
    // form.
    base::OrderedMap<std::string, RawJson> eventData;
    int64_t createdAt = 0, updatedAt = 0, tClaimedAt = 0;
    int tRank = 0, score = 0;
    BCRewards rewards;
    std::string data, tCode;
};

struct BCLevelLeaderboardItemData {
    DESCRIBED;
    std::string playerId, name, pictureUrl;
    int score = 0, rank = 0;
    std::optional<BCSummaryFriendData> summaryFriendData;
};

struct BCLevelLeaderboardData {
    DESCRIBED;
    std::vector<BCLevelLeaderboardItemData> leaderboard;
};

struct BCLevelLeaderboardsDataResponse {
    DESCRIBED;
    base::OrderedMap<std::string, BCLevelLeaderboardData> leaderboards;
};

}  // namespace Zelk
