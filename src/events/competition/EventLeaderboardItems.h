#pragma once

#include "base/Enum.h"
#include "core/formats/RewardsUtility.h"

#include <variant>

namespace Zelk {

struct BCLeaderboardUserData;
namespace RPC {
struct PlayerEventLeaderboardDto;
}

// Friend: a team mate. OwnUnsubmitted shows where the player would stand with the score that is not safe yet.
ENUM(PlayerItemType, Stranger, Friend, OwnSubmitted = 3, OwnUnsubmitted = 4);
// Where a row goes when the period ends: a league up, a league down, or nowhere.
ENUM(PlayerItemChangeAttribute, Same, Up, Down);

PlayerItemChangeAttribute FromScoreComparison(int newScore, int oldScore);
inline PlayerItemChangeAttribute FromPlaceComparison(int newPlace, int oldPlace) {
    return FromScoreComparison(oldPlace, newPlace);
}
// The id of the line below the name; empty for other people.
const char* GetAdditionalText(PlayerItemType type);

struct PlayerEventLeaderboardItem {
    static constexpr int NoPlace = -1;

    std::string Uid, Name, AvatarUrl, Country;
    int Score = 0;
    int Place = NoPlace;  // from 1
    PlayerItemType Type = PlayerItemType::Stranger;
    PlayerItemChangeAttribute ChangeAttribute = PlayerItemChangeAttribute::Same;
    RewardDict RewardDictionary = {};               // of its place, or else the league's consolation
    std::optional<std::string> ScoreOverride = {};  // instead of the score, once it is ready to submit

    static PlayerEventLeaderboardItem Of(const BCLeaderboardUserData& entry);
    static PlayerEventLeaderboardItem Of(const RPC::PlayerEventLeaderboardDto& user);
    bool IsOwn() const { return Type == PlayerItemType::OwnSubmitted || Type == PlayerItemType::OwnUnsubmitted; }
};

struct ZoneBorderItem {
    int Score = 0;            // of the row below it; 0 at the end of the list
    int NumberOfPlayers = 0;  // in its zone
};
struct FireLeagueTopBorderItem : ZoneBorderItem {};
struct PromotionZoneBorderItem : ZoneBorderItem {};
struct DemotionZoneBorderItem : ZoneBorderItem {};
struct DotsEventLeaderboardItem {};  // places are left out here

// One row of a leaderboard. Its index() is that of the template which shows it.
using EventLeaderboardItem = std::variant<PlayerEventLeaderboardItem, FireLeagueTopBorderItem, DotsEventLeaderboardItem,
                                          PromotionZoneBorderItem, DemotionZoneBorderItem>;
using EventLeaderboardItems = std::vector<EventLeaderboardItem>;

std::vector<PlayerEventLeaderboardItem> PlayersIn(const EventLeaderboardItems& items);
// Of the first player row of that type; -1 if there is none.
int IndexOf(const EventLeaderboardItems& items, PlayerItemType type);
// Of the first player row with less; -1 if there is none.
int IndexOfFirstBelow(const EventLeaderboardItems& items, int score);

}  // namespace Zelk
