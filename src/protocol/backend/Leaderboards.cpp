/*
 * Describes the leaderboard records for conversion and defines when two boards are equal. Equality
 * runs from the board down: the lists are compared without regard to order, their elements by the
 * operators in the header, and rewards again without regard to order.
 */
#include "protocol/backend/Leaderboards.h"

#include <algorithm>

namespace Zelk {

// Fields are numbered only in the records that make up the two boards which can be stored. Those
// that merely travel in calls have no numbers.
DESCRIBE(BCRank, FIELD(1, RankAbs).Named("rankAbs"), FIELD(2, RankRemainder).Named("rankRemainder"),
         FIELD(3, RankUpTo).Named("rankUpTo"));
DESCRIBE(BCRewards, FIELD(1, custom));
DESCRIBE(BCPayoutRule, FIELD(1, Reward).Named("reward"), FIELD(2, Rank).Named("rank"));
DESCRIBE(BCPlayerLeaderboardEntry, FIELD(1, PlayerId).Named("playerId"), FIELD(2, Rank).Named("rank"),
         FIELD(3, Name).Named("name"), FIELD(4, Score).Named("score"), FIELD(5, PictureUrl).Named("pictureUrl"),
         FIELD(6, SummaryFriendData).Named("summaryFriendData"));
DESCRIBE(BCGroupLeaderboardEntry, FIELD(1, GroupId).Named("groupId"), FIELD(2, Rank).Named("rank"),
         FIELD(3, GroupName).Named("groupName"), FIELD(4, Score).Named("score"),
         FIELD(5, GroupSummaryData).Named("groupSummaryData"));
// CurrentPeriod and IsFinal have no number, unlike the fields before them.
DESCRIBE(BCPlayerLeaderboardData, FIELD(1, Leaderboard).Named("leaderboard"),
         FIELD(2, PayoutRules).Named("payoutRules"), FIELD(3, PeriodNotFound).Named("periodNotFound"),
         FIELD(4, Category).Marked("stored only"), FIELD(CurrentPeriod).Named("currentPeriod"),
         FIELD(IsFinal).Named("isFinal"));
DESCRIBE(BCGroupLeaderboardData, FIELD(1, Leaderboard).Named("leaderboard"), FIELD(2, PayoutRules).Named("payoutRules"),
         FIELD(3, PeriodNotFound).Named("periodNotFound"), FIELD(4, Category).Marked("stored only"));
DESCRIBE(BCLeaderboardsData, FIELD(PlayerLeaderboards).Named("playerLeaderboards"),
         FIELD(GroupLeaderboards).Named("groupLeaderboards"));
DESCRIBE(RotatingLeaderboardPeriodParams, FIELD(endTimeOfLastJoinedPeriod), FIELD(tournamentCodeOfLastJoinedPeriod));
DESCRIBE(GetLeaderboardsInput, FIELD(playerLeaderboardIds), FIELD(groupLeaderboardIds), FIELD(debugMode),
         FIELD(joinedPeriodsParams));
DESCRIBE(BCLeaderboardConfigInput, FIELD(leaderboardIds));
DESCRIBE(BCPostScoreInput, FIELD(leaderboardId), FIELD(score), FIELD(data));
DESCRIBE(BCPostDynamicScoreInput, FIELD(leaderboardId), FIELD(score), FIELD(data), FIELD(leaderboardType),
         FIELD(rotationType), FIELD(rotationResetTime), FIELD(retainedCount));
DESCRIBE(BCUserData, FIELD(UserId).Named("userId"), FIELD(UserName).Named("userName"),
         FIELD(PictureUrl).Named("pictureUrl"), FIELD(SummaryFriendData).Named("summaryFriendData"));
DESCRIBE(BCFetchUserAvatarsData, FIELD(UserExportDataList).Named("userExportDataList"));
DESCRIBE(BCAvatarsInput, FIELD(leaderboardIdSource));

namespace {

// Duplicates count: entries A, B equal B, A, but A, A, B do not equal A, B, B. Lists of different
// length are never equal. The cost can grow with the square of the length when the order differs.
template <class Board>
bool IsSameBoard(const Board& a, const Board& b) {
    return a.PeriodNotFound == b.PeriodNotFound && std::ranges::is_permutation(a.Leaderboard, b.Leaderboard) &&
           std::ranges::is_permutation(a.PayoutRules, b.PayoutRules);
}

}  // namespace

// The sizes must be compared first, because this form of is_permutation takes the second range to
// be as long as the first and would read past the end of a shorter one.
bool BCRewards::operator==(const BCRewards& other) const {
    return custom.size() == other.custom.size() &&
           std::is_permutation(custom.begin(), custom.end(), other.custom.begin());
}

// CurrentPeriod and IsFinal take no part, so boards that differ in these alone are equal.
bool BCPlayerLeaderboardData::operator==(const BCPlayerLeaderboardData& other) const {
    return IsSameBoard(*this, other);
}

bool BCGroupLeaderboardData::operator==(const BCGroupLeaderboardData& other) const { return IsSameBoard(*this, other); }

}  // namespace Zelk
