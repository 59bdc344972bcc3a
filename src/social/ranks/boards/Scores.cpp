/*
 * Holds the rows of one leaderboard and moves the player's own row as their score changes. Take
 * rebuilds the rows from a backend board through Add, which skips duplicates and notes the own
 * position and trophies. RaiseOwnScore and BeforeClimbing shift the own row with MoveOwnRow.
 * SeenRank::Of picks the two saved places that belong to a board.
 */
#include "social/ranks/boards/Scores.h"

#include <algorithm>

#include "player/ILocationManager.h"
#include "player/schema/SocialRecords.h"
#include "protocol/backend/Leaderboards.h"

namespace Zelk {

bool LeaderboardFilterTypes::IsGroupCategory(LeaderboardFilter category) {
    return category == LeaderboardFilter::TeamsWorld || category == LeaderboardFilter::TeamsCountry;
}

bool LeaderboardFilterTypes::IsCountryCategory(LeaderboardFilter category) {
    return category == LeaderboardFilter::PlayersCountry || category == LeaderboardFilter::TeamsCountry;
}

std::string LeaderboardFilterTypes::CategoryToAnalyticsItem(LeaderboardFilter category, int position) {
    // The position is padded to two digits but not cut, so 5 becomes "05" and 100 stays "100".
    return fmt::format("{}_top_{:02}", IsCountryCategory(category) ? "country" : "world", position);
}

// The pointer leads into the list of rows and must not be kept across a Take, which clears it.
const Score* FilteredScoresData::Find(std::string_view uid) const {
    const auto score = std::ranges::find(_scores, uid, &Score::Uid);
    return score == _scores.end() ? nullptr : &*score;
}

int FilteredScoresData::OwnIndex() const {
    const auto own = std::ranges::find_if(_scores, &Score::IsOwnPlayer);
    return own == _scores.end() ? -1 : int(own - _scores.begin());
}

void FilteredScoresData::Add(Score score) {
    // The first row with a given uid wins. Both Take methods rely on this: they offer the own row
    // at the end, and it is dropped here if the board already has it.
    if (Find(score.Uid)) return;
    if (score.IsOwnPlayer) {
        UserPosition = score.Position;
        UserTrophies = score.Trophies;
    }
    _scores.push_back(std::move(score));
}

void FilteredScoresData::Take(const BCPlayerLeaderboardData& board, Score own) {
    _scores.clear();
    for (const BCPlayerLeaderboardEntry& entry : board.Leaderboard) {
        const BCSummaryFriendData summary = entry.SummaryFriendData.value_or(BCSummaryFriendData());
        const bool isOwn = entry.PlayerId == own.Uid;
        Add({.Uid = entry.PlayerId,
             .Name = entry.Name,
             .Country = summary.Country.Or("US"),
             .Trophies = isOwn ? std::max(entry.Score, own.Trophies) : entry.Score,
             .Avatar = entry.PictureUrl,
             .Position = entry.Rank,
             .LastLocation = summary.LastUnlockedLocationId.Or(LocationConstants::MainProgression),
             .LastLevel = summary.HighestPassedLevelId.Or("level1"),
             .IsOwnPlayer = isOwn});
    }
    // One past the number of rows received, so 51 after 50 rows. It matters only if the backend's
    // rows lack the player.
    own.Position = int(board.Leaderboard.size()) + 1;
    // A board without rows stays empty instead of showing the player alone, so HasData still says
    // no.
    if (!_scores.empty() && own.Trophies >= 1) Add(std::move(own));
}

void FilteredScoresData::Take(const BCGroupLeaderboardData& board, const Score* ownTeam) {
    _scores.clear();
    for (const BCGroupLeaderboardEntry& entry : board.Leaderboard) {
        const BCGroupSummaryData summary = entry.GroupSummaryData.value_or(BCGroupSummaryData());
        Add({.Uid = entry.GroupId,
             .Name = entry.GroupName,
             .Country = summary.Country,
             .Trophies = entry.Score,
             .Avatar = summary.Icon,
             .Position = entry.Rank,
             .IsOwnPlayer = ownTeam && entry.GroupId == ownTeam->Uid});
    }
    // Unlike a player, a team is appended even if it has no trophies yet.
    if (_scores.empty() || !ownTeam) return;
    Score last = *ownTeam;
    last.Position = int(board.Leaderboard.size()) + 1;
    Add(std::move(last));
}

// The positions stay where they are in the list, and the rows change places.
void FilteredScoresData::MoveOwnRow(int to) {
    // Needs an own row and a valid target index. Going one step at a time keeps the order of the
    // rows that are passed. With A at 1, B at 2 and the own row at 50, a move to index 0 gives the
    // own row 1, A 2 and B 50.
    for (int at = OwnIndex(); at != to;) {
        const int next = at + (to > at ? 1 : -1);
        std::swap(_scores[at], _scores[next]);
        std::swap(_scores[at].Position, _scores[next].Position);
        at = next;
    }
    UserPosition = _scores[to].Position;
}

void FilteredScoresData::RaiseOwnScore(int trophies, const std::string& lastLocation, const std::string& lastLevel) {
    const int index = OwnIndex();
    if (index < 0) return;
    Score& own = _scores[index];
    // The fields are set before the move, because `own` refers to a slot in the list and
    // MoveOwnRow puts another row into it.
    UserTrophies = own.Trophies = trophies;
    own.LastLocation = lastLocation;
    own.LastLevel = lastLevel;
    // Rows with equal trophies stay ahead, as only those with strictly fewer are passed. The min
    // below keeps the own row from sinking, also when nobody has fewer and the search ends past
    // the last row.
    const auto passed = std::ranges::find_if(_scores, [&](const Score& score) { return score.Trophies < trophies; });
    MoveOwnRow(std::min(index, int(passed - _scores.begin())));
}

void FilteredScoresData::SetOwnAvatar(const std::string& avatar) {
    if (const int index = OwnIndex(); index >= 0) _scores[index].Avatar = avatar;
}

FilteredScoresData FilteredScoresData::BeforeClimbing(int places) const {
    FilteredScoresData before = *this;
    const int index = OwnIndex();
    // The clamp turns a loss into no move and stops at the last row. From index 2 of 5 rows, 7
    // places become 2, which leads to index 4.
    if (index >= 0) before.MoveOwnRow(index + std::clamp(places, 0, int(_scores.size()) - 1 - index));
    return before;
}

SeenRank SeenRank::Of(PBGame::SocialData& social, LeaderboardFilter category) {
    switch (category) {
    case LeaderboardFilter::PlayersWeekly:
        return {social.LastSeenRankWeeklyWorld, social.LastVisualizedRankWeeklyWorld};
    case LeaderboardFilter::PlayersWorld:
        return {social.LastSeenRankWorld, social.LastVisualizedRankWorld};
    case LeaderboardFilter::PlayersCountry:
        return {social.LastSeenRankCountry, social.LastVisualizedRankCountry};
    case LeaderboardFilter::TeamsWorld:
        return {social.LastSeenTeamsWorld, social.LastVisualizedTeamsWorld};
    case LeaderboardFilter::TeamsCountry:
        // The pair for this board is returned after the switch, so that the function ends in a
        // return on every path.
        break;
    }
    return {social.LastSeenTeamsCountry, social.LastVisualizedTeamsCountry};
}

}  // namespace Zelk
