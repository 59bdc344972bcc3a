/*
 * Numbers the members of the social records, from 1 for what is sent and from 100 for what comes
 * back, with the three VIP coin commands as the exception.
 */
#include "protocol/rpc/Social.h"

namespace Zelk::RPC {

DESCRIBE(SocialUseLink, BASE(CommandBase, 108), FIELD(1, LinkUrl), FIELD(100, Status));

DESCRIBE(ParticipateInLottery, BASE(CommandBase, 114), FIELD(1, EventId));

DESCRIBE(GetLotteryParticipation, BASE(CommandBase, 115), FIELD(1, EventId), FIELD(100, HasParticipated));

DESCRIBE(CompleteGameLevel, BASE(CommandBase, 116), FIELD(1, LevelUid), FIELD(2, Score));

DESCRIBE(GetFriendLevelResults, BASE(CommandBase, 117), FIELD(1, LevelIds), FIELD(100, UserScorePairs),
         FIELD(101, PublicUserProfiles));

DESCRIBE(Steal, BASE(CommandBase, 120), FIELD(1, TargetUid), FIELD(2, Amount), FIELD(100, FactualStolenAmount));

DESCRIBE(FetchRecentSteals, BASE(CommandBase, 121), FIELD(100, StealEvents));

DESCRIBE(FetchStealData, BASE(CommandBase, 122), FIELD(100, RevengeCandidates), FIELD(101, RevengeCandidateTrophies),
         FIELD(102, LastAttackedUid), FIELD(103, LockedFriends), FIELD(104, RandomTargets));

// The number is 100 although the member is filled from a script argument, so a field's number does
// not by itself tell its direction. The two claim commands below do the same.
DESCRIBE(ExchangeItemForVIPCoins, BASE(CommandBase, 124), FIELD(100, ItemUid));

DESCRIBE(ClaimVIPCoinsForLocation, BASE(CommandBase, 125), FIELD(100, LocationUid));

DESCRIBE(ClaimVIPCoinsForWonder, BASE(CommandBase, 126), FIELD(100, WondersUid));

}  // namespace Zelk::RPC
