/*
 * Lists the fields of the sign-in, save and time messages. A field goes by its member's name
 * unless Named gives another, so the spelling and case of the members matter here: renaming one
 * changes the message as well.
 */
#include "protocol/backend/Accounts.h"

namespace Zelk {

DESCRIBE(PlayerProgress, FIELD(MaxLevel));
DESCRIBE(BCAuthExtraData, FIELD(Profile), FIELD(PlayerProgress));
DESCRIBE(BCAuthInput, FIELD(appId), FIELD(secretKey), FIELD(appVersion), FIELD(authenticationType), FIELD(externalId),
         FIELD(authenticationToken), FIELD(forceCreate), FIELD(countryCode), FIELD(languageCode), FIELD(serverId),
         FIELD(extraJson));
DESCRIBE(BCGlobalPropertiesDataEntry, FIELD(Name).Named("name"), FIELD(Description).Named("description"),
         FIELD(Value).Named("value"));
DESCRIBE(BCAdminGift, FIELD(Id), FIELD(Name), FIELD(Amount));
DESCRIBE(BCSaveGameDataResponse, FIELD(GameData), FIELD(AdminGifts), FIELD(AdminGiftList), FIELD(VipCoins),
         FIELD(VipClaimedLocations), FIELD(VantorBucketId));
// BASE brings in the fields of the save response, so a sign-in carries GameData, the gifts and
// VipCoins too.
DESCRIBE(BCAuthData, BASE(BCSaveGameDataResponse), FIELD(ServerId), FIELD(profileId), FIELD(sessionId),
         FIELD(server_time), FIELD(createdAt), FIELD(countryCode), FIELD(playerName), FIELD(pictureUrl),
         FIELD(LookNumber), FIELD(StoredMaxLevel), FIELD(newUser), FIELD(summaryFriendData), FIELD(GlobalProperties),
         FIELD(TeamData), FIELD(RaceEventData), FIELD(GameEventData));
DESCRIBE(BCPlayerProgressEntity, FIELD(PlayerProgress), FIELD(GameData));
// Named gives the spelling that BCAuthData uses as the member's own name.
DESCRIBE(BCTimeData, FIELD(ServerTime).Named("server_time"));

}  // namespace Zelk
