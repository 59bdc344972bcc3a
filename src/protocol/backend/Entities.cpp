/*
 * Describes the entities that wait for a player, with the gifts and thefts they carry, for
 * conversion to and from JSON. The payload in Data stays raw, so its reader must pick the gift or
 * the theft record by the entity's type.
 */
#include "protocol/backend/Entities.h"

namespace Zelk {

DESCRIBE(BCEntity, FIELD(EntityId).Named("entityId"), FIELD(EntityType).Named("entityType"),
         FIELD(Version).Named("version"), FIELD(CreatedAt).Named("createdAt"), FIELD(UpdatedAt).Named("updatedAt"),
         FIELD(Data).Named("data"));
// This key has an underscore, unlike those of the entity around it.
DESCRIBE(BCGiftEntityData, FIELD(GiftType).Named("gift_type"), FIELD(Amount).Named("amount"));
DESCRIBE(BCThiefData, FIELD(ProfileId).Named("profileId"), FIELD(FriendPlatforms).Named("friendPlatforms"),
         FIELD(Name).Named("name"), FIELD(PictureUrl).Named("pictureUrl"),
         FIELD(SummaryFriendData).Named("summaryFriendData"), FIELD(ServerTime).Named("server_time"));
DESCRIBE(BCStealEntityData, FIELD(ThiefUid).Named("thiefUid"), FIELD(Amount).Named("amount"),
         FIELD(Thief).Named("thief"), FIELD(TheftId).Named("theftId"));
DESCRIBE(BCEntitiesInput, FIELD(entityType));
DESCRIBE(BCDeleteEntityInput, FIELD(entityId), FIELD(version));

}  // namespace Zelk
