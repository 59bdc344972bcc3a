/*
 * Declares the two steps of a steal. FetchStealData needs no input and brings candidates for
 * revenge and random targets; Steal then sends a target's uid with an amount, and its reply states
 * an amount of its own.
 */
#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/backend/Summaries.h"

namespace Zelk {

struct BCPublicUserInfo {
    DESCRIBED;
    std::string EmailAddress, PlayerName, CountryCode, ProfileId, PictureUrl;
    int TimeZoneOffset = 0;
};

struct BCSocialUserInfo : BCPublicUserInfo {
    DESCRIBED;
    std::optional<Zelk::SummaryFriendData> SummaryFriendData;

    // 0 stands both for a missing summary and for a summary without trophies.
    int Trophies() const { return SummaryFriendData ? SummaryFriendData->Trophies.value_or(0) : 0; }
};

struct BCStealDto {
    DESCRIBED;
    std::string ThiefUid, ThiefName, ThiefAvatar, ThiefCountry;
    int StealTimeUtc = 0;  // Unix seconds
    int AmountStolen = 0;
};

struct BCFetchStealData {
    DESCRIBED;
    std::vector<BCStealDto> RevengeCandidates;
    // Matched by position: entry 2 belongs to RevengeCandidates[2], so sorting or filtering one
    // list means doing the same to the other.
    std::vector<int> RevengeCandidateTrophies;  // one for each candidate
    std::string LastAttackedUid;
    std::vector<std::string> LockedFriends;
    std::vector<BCSocialUserInfo> RandomTargets;
};

struct BCStealData {
    DESCRIBED;
    std::string TargetUid;
    int Amount = 0;
};

// Kept apart from the Amount that was asked for, as the two may differ.
struct BCStealResponseData {
    DESCRIBED;
    int FactualStolenAmount = 0;
};

namespace Backend {

inline constexpr Endpoint<BCNothing, BCFetchStealData> FetchStealData{"FetchStealData", EndpointInfo::Script,
                                                                      EndpointInfo::Unchecked};
inline constexpr Endpoint<BCStealData, BCStealResponseData> Steal{"Steal", EndpointInfo::Script,
                                                                  EndpointInfo::Unchecked, "response.data"};

}  // namespace Backend

}  // namespace Zelk
