/*
 * Numbers the fields of the structs in Users.h for the protocol, starting anew from 1 in each
 * struct. A number means nothing across structs: Avatar is 5 in PublicUserInfo but 3 in
 * SocialTeamInfo.
 */
#include "protocol/rpc/Users.h"

namespace Zelk::RPC {

DESCRIBE(PublicUserInfo, FIELD(1, Uid), FIELD(2, Name), FIELD(3, FbFirstName), FIELD(4, FbLastName), FIELD(5, Avatar),
         FIELD(6, Country), FIELD(7, LastUnlockedLocation), FIELD(8, HighestPassedLevel), FIELD(9, AvatarDecorations));

// The nine inherited fields come in through the base, under 100. The struct's own numbering is
// separate, so Trophies can be 1 although Uid is 1 in the base.
DESCRIBE(SocialUserInfo, BASE(PublicUserInfo, 100), FIELD(1, Trophies));

DESCRIBE(SocialTeamInfo, FIELD(1, Uid), FIELD(2, Name), FIELD(3, Avatar), FIELD(4, Country), FIELD(5, Trophies));

DESCRIBE(PlayerEventLeaderboardDto, FIELD(1, Uid), FIELD(2, Name), FIELD(3, AvatarUrl), FIELD(4, Country),
         FIELD(5, Score), FIELD(6, League), FIELD(7, AvatarDecorations));

DESCRIBE(RaceEventUserDto, FIELD(1, Uid), FIELD(2, Name), FIELD(3, AvatarUrl), FIELD(4, Country), FIELD(5, Score),
         FIELD(6, AvatarDecorations), FIELD(7, ScoreTimestamp));

DESCRIBE(StealDto, FIELD(1, ThiefUid), FIELD(2, ThiefName), FIELD(3, ThiefAvatar), FIELD(4, ThiefCountry),
         FIELD(5, StealTimeUtc), FIELD(6, AmountStolen), FIELD(7, AvatarDecorations));

DESCRIBE(UserScorePair, FIELD(1, UserId), FIELD(2, Score), FIELD(3, LevelUid));

}  // namespace Zelk::RPC
