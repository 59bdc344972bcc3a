/*
 * Groups small commands that mostly send an id or two and read back a flag, an amount or a list.
 * Records without reply members, such as ParticipateInLottery, leave only what CommandBase holds
 * to tell how they went.
 */
#pragma once

#include "protocol/rpc/CommandBase.h"
#include "protocol/rpc/Users.h"

// The commands of links, lotteries, friends' results, steals and VIP coins.
namespace Zelk::RPC {

ENUM(SocialUseLinkStatus, SocialUseLinkStatusSuccess, SocialUseLinkStatusAlreadyUsed)

struct SocialUseLink : CommandBase {
    DESCRIBED;
    base::Text LinkUrl;
    // The reply.
    SocialUseLinkStatus Status{};
};

struct ParticipateInLottery : CommandBase {
    DESCRIBED;
    base::Text EventId;
};

struct GetLotteryParticipation : CommandBase {
    DESCRIBED;
    base::Text EventId;
    // The reply.
    bool HasParticipated = false;
};

struct CompleteGameLevel : CommandBase {
    DESCRIBED;
    base::Text LevelUid;
    int Score = 0;
};

struct GetFriendLevelResults : CommandBase {
    DESCRIBED;
    std::vector<std::string> LevelIds;
    // The reply.
    std::vector<UserScorePair> UserScorePairs;
    // The profiles are held by shared pointers, so an entry may be null, and copies of the record
    // share the same profiles.
    std::vector<std::shared_ptr<PublicUserInfo>> PublicUserProfiles;
};

struct Steal : CommandBase {
    DESCRIBED;
    base::Text TargetUid;
    int Amount = 0;
    // The reply.
    int FactualStolenAmount = 0;
};

struct FetchRecentSteals : CommandBase {
    DESCRIBED;
    // The reply.
    std::vector<StealDto> StealEvents;
};

struct FetchStealData : CommandBase {
    DESCRIBED;
    // The reply.
    std::vector<StealDto> RevengeCandidates;
    // A separate list of plain numbers with no id in it; the type does nothing to keep its length
    // equal to that of RevengeCandidates.
    std::vector<int> RevengeCandidateTrophies;
    base::Text LastAttackedUid;
    std::vector<std::string> LockedFriends;
    std::vector<SocialUserInfo> RandomTargets;
};

struct ExchangeItemForVIPCoins : CommandBase {
    DESCRIBED;
    base::Text ItemUid;
};

struct ClaimVIPCoinsForLocation : CommandBase {
    DESCRIBED;
    base::Text LocationUid;
};

struct ClaimVIPCoinsForWonder : CommandBase {
    DESCRIBED;
    // A list, unlike the single LocationUid above, so one command can name several.
    std::vector<std::string> WondersUid;
};

}  // namespace Zelk::RPC
