/*
 * Builds the strip of cards around the player's own. Both methods first take the player's row out,
 * so that cutting to ten others cannot drop it, and put it back afterwards. BeforeLevel keeps the
 * given order and scores, while AfterLevel rescales strangers around the new score, sorts and
 * renumbers.
 */
#include "social/ranks/strips/LeaderboardResultFilter.h"

#include <algorithm>

#include "core/log/BDebug.h"

namespace Zelk {
namespace {

constexpr float easyEnemyScoreMultiplierMin = 0.8f, easyEnemyScoreMultiplierMax = 0.9f;
constexpr float enemyScoreMultiplierMin = 1.01f, enemyScoreMultiplierMax = 1.3f;

void SortBestFirst(LeaderboardResultFilter::Items& items) {
    std::ranges::stable_sort(items, [](const LeaderboardItem& a, const LeaderboardItem& b) {
        // Equal scores are ordered by their earlier rank.
        return a.Score != b.Score ? a.Score > b.Score : a.Rank < b.Rank;
    });
}

std::optional<LeaderboardItem> TakeOutPlayer(LeaderboardResultFilter::Items& items,
                                             const LeaderboardResultFilter& filter) {
    const auto row = std::ranges::find(items, filter.ownUid, &LeaderboardItem::Uid);
    if (row == items.end()) {
        BDebug::LogError(LogCat::Match3, "Local player index was not found");
        return {};
    }
    // Copied before the erase, which makes the iterator invalid.
    LeaderboardItem player = *row;
    player.Name = filter.ownName;
    items.erase(row);
    return player;
}

}  // namespace

LeaderboardResultFilter::Items LeaderboardResultFilter::BeforeLevel(Items leaderboard) const {
    const auto player = TakeOutPlayer(leaderboard, *this);
    // Without the player the list goes back uncut, whereas AfterLevel returns an empty one.
    if (!player) return leaderboard;
    leaderboard.resize(std::min(leaderboard.size(), FilteredCount));
    leaderboard.insert(leaderboard.begin(), *player);
    return leaderboard;
}

LeaderboardResultFilter::Items LeaderboardResultFilter::AfterLevel(Items leaderboard, int ownScore,
                                                                   base::Random& random) const {
    auto player = TakeOutPlayer(leaderboard, *this);
    if (!player) return {};
    player->Score = ownScore;
    SortBestFirst(leaderboard);
    leaderboard.resize(std::min(leaderboard.size(), FilteredCount));

    // Read before the loop, which overwrites the scores it is taken from.
    const float top = leaderboard.empty() ? 0 : float(leaderboard.front().Score);
    const float range = random.Range(easyEnemyScoreMultiplierMin, easyEnemyScoreMultiplierMax);
    const int pushed = areStrangersLocked ? 0 : random.Range(0, int(FilteredCount));
    for (int i = 0; i < int(leaderboard.size()); i++) {
        LeaderboardItem& other = leaderboard[size_t(i)];
        if (friends.contains(other.Uid)) continue;
        if (i < pushed) {
            other.Score = int(random.Range(enemyScoreMultiplierMin, enemyScoreMultiplierMax) * float(ownScore));
        } else {
            // Keeps the proportions among the others. With an own score of 1000, a top of 500 and
            // a range of 0.8, a score of 250 becomes 400 and the top one 800. The range stays
            // below 1, so nobody scaled this way passes the player.
            other.Score = top > 0 ? int(range * float(ownScore) / top * float(other.Score)) : 0;
        }
    }
    leaderboard.push_back(*player);
    SortBestFirst(leaderboard);
    for (size_t i = 0; i < leaderboard.size(); i++) leaderboard[i].Rank = int(i) + 1;
    return leaderboard;
}

}  // namespace Zelk
