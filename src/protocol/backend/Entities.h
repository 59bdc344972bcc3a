#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/backend/Summaries.h"
#include "protocol/json/RawJson.h"

namespace Zelk {

ENUM(BCEntityTypes, Gift, Steal);

// Something that waits on the server for the player, who deletes it once it is applied.
struct BCEntity {
    DESCRIBED;
    std::string EntityId, EntityType;
    int Version = 0;
    int64_t CreatedAt = 0, UpdatedAt = 0;  // Unix milliseconds; no two of a player are created in the same
    RawJson Data;                          // a BCGiftEntityData or a BCStealEntityData
};

struct BCGiftEntityData {
    DESCRIBED;
    std::string GiftType;
    int Amount = 0;
};

struct BCThiefData {
    DESCRIBED;
    std::string ProfileId;
    std::vector<std::string> FriendPlatforms;
    std::string Name, PictureUrl;
    std::optional<BCSummaryFriendData> SummaryFriendData;
    int64_t ServerTime = 0;
};

struct BCStealEntityData {
    DESCRIBED;
    std::string ThiefUid;
    int Amount = 0;
    BCThiefData Thief;
    std::string TheftId;  // the same if a server that was put back to a copy lets it happen again
};

struct BCEntitiesInput {
    DESCRIBED;
    BCEntityTypes entityType = BCEntityTypes::Gift;
};

struct BCDeleteEntityInput {
    DESCRIBED;
    std::string entityId;
    int version = -1;  // whichever it has
};

namespace Backend {

inline constexpr Endpoint<BCEntitiesInput, std::vector<BCEntity>> GetEntities{
    "GetEntitiesByType", EndpointInfo::Operation, EndpointInfo::Unchecked, "entities"};
inline constexpr Endpoint<BCDeleteEntityInput> DeleteEntity{"DeleteEntity", EndpointInfo::Operation,
                                                            EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
