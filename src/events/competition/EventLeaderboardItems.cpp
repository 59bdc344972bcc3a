/*
 * Turns the two kinds of server entries into player rows and searches lists in which players stand
 * among borders and dots. The searches pass over rows that are not players, yet the index they
 * return counts every row. It therefore fits the list that was searched, not the shorter one from
 * PlayersIn.
 */
#include "events/competition/EventLeaderboardItems.h"

#include "protocol/backend/Competitions.h"
#include "protocol/rpc/Users.h"

#include <algorithm>

namespace Zelk {

// FromPlaceComparison swaps its arguments before it calls this, since a smaller place is better:
// from place 5 to place 2 it compares 5 with 2 and gets Up.
PlayerItemChangeAttribute FromScoreComparison(int newScore, int oldScore) {
    if (newScore == oldScore) return PlayerItemChangeAttribute::Same;
    return newScore > oldScore ? PlayerItemChangeAttribute::Up : PlayerItemChangeAttribute::Down;
}

const char* GetAdditionalText(PlayerItemType type) {
    if (type == PlayerItemType::OwnSubmitted) return "SUBMITTED_ADD_TEXT_LOC";
    return type == PlayerItemType::OwnUnsubmitted ? "UNSUBMITTED_ADD_TEXT_LOC" : "";
}

PlayerEventLeaderboardItem PlayerEventLeaderboardItem::Of(const BCLeaderboardUserData& entry) {
    // Both a missing summary and a summary without a country end in "US".
    const std::string country = entry.SummaryFriendData ? entry.SummaryFriendData->Country.value_or("US") : "US";
    return {entry.UserId, entry.UserName, entry.AvatarUrl, country, entry.Score, entry.Rank};
}

PlayerEventLeaderboardItem PlayerEventLeaderboardItem::Of(const RPC::PlayerEventLeaderboardDto& user) {
    // Place is not given here, so it stays NoPlace until someone numbers the rows.
    return {user.Uid.value_or(""), user.Name.value_or(""), user.AvatarUrl.value_or(""), user.Country.value_or(""),
            user.Score};
}

std::vector<PlayerEventLeaderboardItem> PlayersIn(const EventLeaderboardItems& items) {
    std::vector<PlayerEventLeaderboardItem> players;
    for (const EventLeaderboardItem& item : items) {
        if (const auto* player = std::get_if<PlayerEventLeaderboardItem>(&item)) players.push_back(*player);
    }
    return players;
}

// With a border, a player of 50, another border and a player of 30, a search for less than 40
// gives 3, although that player is the second one.
static int IndexOfPlayerWho(const EventLeaderboardItems& items, const auto& fits) {
    const auto found = std::ranges::find_if(items, [&](const EventLeaderboardItem& item) {
        const auto* player = std::get_if<PlayerEventLeaderboardItem>(&item);
        return player && fits(*player);
    });
    return found == items.end() ? -1 : int(found - items.begin());
}

int IndexOf(const EventLeaderboardItems& items, PlayerItemType type) {
    return IndexOfPlayerWho(items, [type](const auto& player) { return player.Type == type; });
}

int IndexOfFirstBelow(const EventLeaderboardItems& items, int score) {
    // The comparison is strict, so players with an equal score are passed over.
    return IndexOfPlayerWho(items, [score](const auto& player) { return player.Score < score; });
}

}  // namespace Zelk
