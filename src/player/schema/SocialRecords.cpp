/*
 * Ties the members of the social and steal records to the numbers that mark them in the player's
 * save, so a number must keep its member once saves exist.
 */
#include "player/schema/SocialRecords.h"

namespace Zelk::PBGame {

DESCRIBE(GiftSentData, FIELD(1, TimeSent));

DESCRIBE(LifeAskData, FIELD(1, TimeSent));

// The last number taken is 24. A seen rank and its visualized twin lie three apart for players (7
// and 10, 14 and 17) but two apart for teams (21 and 23).
DESCRIBE(SocialData, FIELD(1, GiftSentDict).Pairs(), FIELD(2, LivesAskDict).Pairs(), FIELD(3, AskedGiftAmount),
         FIELD(4, SentGiftAmount), FIELD(5, GiftAskDict).Pairs(), FIELD(6, LastSeenInboxEvent),
         FIELD(7, LastSeenRankWorld), FIELD(8, LastSeenRankCountry), FIELD(9, LastSeenRankFriends),
         FIELD(10, LastVisualizedRankWorld), FIELD(11, LastVisualizedRankCountry), FIELD(12, LastVisualizedRankFriends),
         FIELD(13, LastUsedSocialGifts), FIELD(14, LastSeenRankWeeklyWorld), FIELD(15, LastSeenRankWeeklyCountry),
         FIELD(16, LastSeenRankWeeklyFriends), FIELD(17, LastVisualizedRankWeeklyWorld),
         FIELD(18, LastVisualizedRankWeeklyCountry), FIELD(19, LastVisualizedRankWeeklyFriends),
         FIELD(20, LastSeenWeeklyEventDate), FIELD(21, LastSeenTeamsWorld), FIELD(22, LastSeenTeamsCountry),
         FIELD(23, LastVisualizedTeamsWorld), FIELD(24, LastVisualizedTeamsCountry));

// Fields 3 and 6 have the same type.
DESCRIBE(PBStealState, FIELD(1, HatsCollected), FIELD(2, Activated), FIELD(3, LastStealNewsHashes),
         FIELD(4, LastWonAmount), FIELD(5, StealDialogueShown), FIELD(6, LastStealNewsHashesApplied));

}  // namespace Zelk::PBGame
