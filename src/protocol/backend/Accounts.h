#pragma once

#include "protocol/backend/Competitions.h"
#include "protocol/backend/Endpoint.h"
#include "protocol/backend/Entities.h"
#include "protocol/backend/Races.h"
#include "protocol/backend/Teams.h"
#include "protocol/json/RawJson.h"

namespace Zelk {

struct PlayerProgress {
    DESCRIBED;
    int MaxLevel = 0;
};

struct BCAuthExtraData {
    DESCRIBED;
    RawJson Profile;
    Zelk::PlayerProgress PlayerProgress;
};

struct BCAuthInput {
    DESCRIBED;
    std::string appId, secretKey, appVersion;
    std::string authenticationType = "Universal";
    std::string externalId, authenticationToken;  // the user id and its password
    bool forceCreate = true;
    std::string countryCode, languageCode;
    std::string serverId;                      // of the one that this player's state is from; perhaps empty
    std::optional<BCAuthExtraData> extraJson;  // none: only a new session is wanted
};

struct BCGlobalPropertiesDataEntry {
    DESCRIBED;
    std::string Name;  // of the table that it overrides
    std::string Description;
    std::string Value;  // JSON
};

struct BCAdminGift {
    DESCRIBED;
    std::string Id, Name;
    int Amount = 0;
};

// What the server knows better than the device. It comes with each sign-in and each save.
struct BCSaveGameDataResponse {
    DESCRIBED;
    base::Text GameData;                            // only if the stored save is further ahead
    base::OrderedMap<std::string, int> AdminGifts;  // running totals …
    std::vector<BCAdminGift> AdminGiftList;         // … and what they are made of
    int VipCoins = 0;
    std::vector<std::string> VipClaimedLocations;
    base::Text VantorBucketId;
};

struct BCAuthData : BCSaveGameDataResponse {
    DESCRIBED;
    std::string ServerId;  // of this server's file. Without a session, that is all: the player's state is from another
    std::string profileId, sessionId;
    int64_t server_time = 0, createdAt = 0;
    base::Text countryCode, playerName, pictureUrl;
    std::optional<int> LookNumber;  // of that name and picture; older servers do not count
    int StoredMaxLevel = 0;         // how far the server's save is; a device that is further sends its own
    std::string newUser;            // "true" or "false"
    std::optional<BCSummaryFriendData> summaryFriendData;
    base::OrderedMap<std::string, BCGlobalPropertiesDataEntry> GlobalProperties;
    std::vector<BCTeamData> TeamData;
    std::vector<BCUserRaceData> RaceEventData;
    std::vector<BCUserGameEventData> GameEventData;
};

struct BCPlayerProgressEntity {
    DESCRIBED;
    Zelk::PlayerProgress PlayerProgress;
    std::string GameData;  // Base64
};

struct BCTimeData {
    DESCRIBED;
    int64_t ServerTime = 0;  // Unix milliseconds
};

namespace Backend {

inline constexpr Endpoint<BCAuthInput, BCAuthData> Authenticate{"AuthenticateAdvanced", EndpointInfo::Operation,
                                                                EndpointInfo::Unchecked};
inline constexpr Endpoint<BCNothing, BCTimeData> ReadServerTime{"ReadServerTime", EndpointInfo::Operation,
                                                                EndpointInfo::Unchecked};
inline constexpr Endpoint<BCPlayerProgressEntity, BCSaveGameDataResponse> SaveGame{
    "SaveGameProgress", EndpointInfo::Script, EndpointInfo::Checked};
// From the profile as JSON to the steals that wait for the player.
inline constexpr Endpoint<RawJson, std::vector<BCEntity>> UpdatePublicProfile{
    "UpdateUserProfile", EndpointInfo::PlainScript, EndpointInfo::Checked, "stealEntities"};
inline constexpr Endpoint<BCNothing> ResetProgression{"ResetProgress", EndpointInfo::PlainScript,
                                                      EndpointInfo::Checked};
inline constexpr Endpoint<BCNothing> DeleteAccount{"DeleteUser", EndpointInfo::Operation, EndpointInfo::Checked};
// Ends the sessions that this device has had. The player's other devices stay signed in.
inline constexpr Endpoint<BCNothing> SignOut{"Logout", EndpointInfo::Operation, EndpointInfo::Checked};
inline constexpr Endpoint<BCNothing> InvalidateSession{"/debug/InvalidateSession", EndpointInfo::Script,
                                                       EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
