/*
 * Reads a competition's reward texts once, at construction, and then answers by league and place
 * index. The league's value picks the list and the place index picks the entry in it. GetEndReward
 * joins both kinds of prize: it takes the place's own reward if that is valid and falls back to
 * the league's consolation. The two free functions at the end separate physical prizes from the
 * rest of a reward.
 */
#include "events/competition/CompetitionRewardsContainer.h"

#include "config/tables/Events.h"
#include "core/log/BDebug.h"

namespace Zelk {

// A text that cannot be parsed becomes an empty reward, so one bad entry does not stop the others
// from loading.
static RewardDict ParsedReward(const std::string& text) {
    return RewardsUtility::RewardStringToDict(text).value_or(RewardDict());
}

CompetitionRewardsContainer::CompetitionRewardsContainer(const CompetitionGameEventConfig& config) {
    // The order has to match the values of League, which index _rewards.
    const std::array places{&config.SilverLeagueRewards, &config.GoldenLeagueRewards, &config.FireLeagueRewards};
    for (size_t league = 0; league < places.size(); league++) {
        // Unreadable texts are stored too, as empty rewards. If the second of three fails, the
        // third keeps index 2 and no place slides up to another's prize.
        for (const std::string& text : *places[league]) _rewards[league].push_back(ParsedReward(text));
    }

    if (config.QualificationReward.empty() && config.SpecialType != "SideMap")
        BDebug::LogError(LogCat::Events, "Qualification reward not found for {}", config.Uid);
    _qualificationRewards = ParsedReward(config.QualificationReward);

    // The single text only switches the consolations on; their amounts stand in the list.
    if (config.FailureReward.empty()) {
        BDebug::LogError(LogCat::Events, "Failure reward not found {}", config.Uid);
        return;
    }
    // Stops at the shorter of the two. With two texts the third league keeps an empty consolation,
    // and surplus texts are ignored.
    for (size_t league = 0; league < std::min(_failureRewards.size(), config.FailureRewards.size()); league++)
        _failureRewards[league] = ParsedReward(config.FailureRewards[league]);
}

bool CompetitionRewardsContainer::HasRewardForPlace(League league, int placeIndex) const {
    // The range is checked first, because the lookup after it does not check its index.
    return placeIndex >= 0 && placeIndex < GetPlaceCountForLeague(league) &&
           RewardsUtility::IsRewardValid(_rewards[size_t(league)][size_t(placeIndex)]);
}

RewardDict CompetitionRewardsContainer::GetRewardForPlace(League league, int placeIndex) const {
    if (placeIndex >= 0 && placeIndex < GetPlaceCountForLeague(league))
        return _rewards[size_t(league)][size_t(placeIndex)];
    BDebug::LogError(LogCat::Events, "Rewards for place {} of {} league are not found", placeIndex,
                     base::ToText(league));
    return {};
}

// With ten paid places, index 9 gets its own reward, while 10 and -1 get the consolation without
// an error in the log. The reference points into this container and holds only as long as it does.
const RewardDict& CompetitionRewardsContainer::GetEndReward(League league, int placeIndex) const {
    return HasRewardForPlace(league, placeIndex) ? _rewards[size_t(league)][size_t(placeIndex)]
                                                 : GetFailureReward(league);
}

std::string PhysicalPrizeIn(const RewardDict& reward) {
    std::string prize;
    for (const auto& [uid, amount] : reward) {
        if (amount > 0 && RewardsUtility::IsSpecialReward(uid)) prize = uid;
    }
    return prize;
}

RewardDict WithoutPhysicalPrizes(const RewardDict& reward) {
    RewardDict rest;
    for (const auto& [uid, amount] : reward) {
        // Dropped whatever the amount, while PhysicalPrizeIn passes over entries with an amount of
        // 0.
        if (!RewardsUtility::IsSpecialReward(uid)) rest[uid] = amount;
    }
    return rest;
}

}  // namespace Zelk
