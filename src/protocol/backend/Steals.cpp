/*
 * Ties the members of the steal messages to their keys. The user infos and BCStealData have keys
 * that begin with a small letter, while the other types use their member names unchanged.
 */
#include "protocol/backend/Steals.h"

namespace Zelk {

DESCRIBE(BCPublicUserInfo, FIELD(EmailAddress).Named("emailAddress"), FIELD(PlayerName).Named("playerName"),
         FIELD(CountryCode).Named("countryCode"), FIELD(ProfileId).Named("profileId"),
         FIELD(PictureUrl).Named("pictureUrl"), FIELD(TimeZoneOffset).Named("timeZoneOffset"));
// BASE brings in the six fields of the parent, so only the added one is listed.
DESCRIBE(BCSocialUserInfo, BASE(BCPublicUserInfo), FIELD(SummaryFriendData).Named("summaryFriendData"));
DESCRIBE(BCStealDto, FIELD(ThiefUid), FIELD(ThiefName), FIELD(ThiefAvatar), FIELD(ThiefCountry), FIELD(StealTimeUtc),
         FIELD(AmountStolen));
DESCRIBE(BCFetchStealData, FIELD(RevengeCandidates), FIELD(RevengeCandidateTrophies), FIELD(LastAttackedUid),
         FIELD(LockedFriends), FIELD(RandomTargets));
DESCRIBE(BCStealData, FIELD(TargetUid).Named("targetUid"), FIELD(Amount).Named("amount"));
DESCRIBE(BCStealResponseData, FIELD(FactualStolenAmount));

}  // namespace Zelk
