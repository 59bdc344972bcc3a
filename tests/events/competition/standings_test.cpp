/*
 * Checks how standings are built from a group of players, without starting a game. Group makes
 * players with falling scores, CompetitionStandings sorts them and adds zones, borders and prizes,
 * and Picture turns the result into a short string. A whole leaderboard can so be compared at a
 * glance.
 */
#include "config/tables/Events.h"
#include "events/competition/CompetitionStandings.h"

#include <gmock/gmock.h>

namespace Zelk {

class Standings : public testing::Test {
protected:
    static CompetitionRewardsContainer MakeRewards() {
        CompetitionGameEventConfig config;
        config.QualificationReward = config.FailureReward = "regular:1";
        // The second place has an entry that is worth nothing, and there is none for a third. Both
        // cases must fall back to the consolation of 5.
        config.SilverLeagueRewards = {"regular:100,hat:1", "regular:0"};
        config.FailureRewards = {"regular:5"};
        return CompetitionRewardsContainer(config);
    }
    // Scores 100, 90, 80 …
    static std::vector<PlayerEventLeaderboardItem> Group(int count, int own) {
        // The own index counts from 0 by rank, and -1 means that the player has no row. The order
        // is reversed at the end, so the standings have to sort it themselves.
        std::vector<PlayerEventLeaderboardItem> players(size_t(count), PlayerEventLeaderboardItem{});
        for (int i = 0; i < count; i++) players[size_t(i)].Score = 100 - 10 * i;
        if (own >= 0) players[size_t(own)].Type = PlayerItemType::OwnSubmitted;
        std::ranges::reverse(players);
        return players;
    }
    // Players are ^ . v by their mark, the own row is O and the run R; borders are P, D and F.
    static std::string Picture(const CompetitionStandings& standings) {
        std::string picture;
        for (const EventLeaderboardItem& item : standings.Items()) {
            const auto* player = std::get_if<PlayerEventLeaderboardItem>(&item);
            if (!player) {
                // The position in this string is the index of the item's kind in the variant, so
                // 1, 3 and 4 give the borders. A change in the order of kinds needs the same
                // change here.
                picture += " F PD"[item.index()];
            } else if (player->IsOwn()) {
                picture += player->Type == PlayerItemType::OwnSubmitted ? 'O' : 'R';
            } else {
                // The value of the attribute picks the mark: 0 stays, 1 rises, 2 falls.
                picture += ".^v"[int(player->ChangeAttribute)];
            }
        }
        return picture + (standings.IsInPromotionZone() ? " up" : "") + (standings.IsInDemotionZone() ? " down" : "");
    }

    const CompetitionRewardsContainer rewards = MakeRewards();
};

// The two numbers after the league are the places that rise and fall. With 2 and 2, seven players
// and the own row fifth, this gives ^^P..ODvv. Silver has no fall, and someone without a row
// counts as falling while the event runs. The last number is a score: 81 passes the 80 of the
// first row below the border and rises, while an equal 80 does not.
TEST_F(Standings, ZonesFollowLeagueAndTime) {
    const League silver = League::Silver, golden = League::Golden, fire = League::Fire;
    const struct {
        StandingsRules rules;
        int players, own;
        const char* picture;
    } cases[] = {
        {{rewards, golden, 2, 2}, 7, 1, "^OP...Dvv up"},
        {{rewards, golden, 2, 2}, 7, 4, "^^P..ODvv"},
        {{rewards, golden, 2, 2}, 7, 5, "^^P...DOv down"},
        {{rewards, golden, 2, 2}, 7, -1, "^^P...Dvv down"},
        {{rewards, silver, 2, 2}, 5, 4, "^^P..O"},
        {{rewards, silver, 10, 0}, 3, 2, "^^PO up"},
        {{rewards, fire, 2, 9}, 11, 8, "..F......ODvv"},  // nobody falls from the first nine places
        {{rewards, golden, 2, 2, false}, 4, 0, "O..."},
        // After the end only one who has seen it coming is demoted.
        {{rewards, golden, 2, 2, true, true, false}, 6, 5, "^^P...O"},
        {{rewards, golden, 2, 2, true, true, true}, 6, 4, "....DOv down"},
        {{rewards, golden, 2, 2, true, true, true}, 6, 0, "O^P.... up"},
        {{rewards, golden, 5, 2, true, true}, 3, 2, "^^OP up"},
        {{rewards, golden, 2, 2, true, true, false, 81}, 4, -1, "^^P.. up"},
        {{rewards, golden, 2, 2, true, true, false, 80}, 4, -1, "^^P.."},
    };
    for (const auto& one : cases) EXPECT_EQ(Picture({Group(one.players, one.own), one.rules}), one.picture);
}

TEST_F(Standings, TheRunSharesThePlaceOfTheRowThatItWouldPass) {
    // One place rises. The group has 100, 90 and the own 80.
    const StandingsRules rules{rewards, League::Silver, 1};
    for (const auto& [score, picture, place] :
         {std::tuple(101, "R^P.O", 1), std::tuple(90, "^P.RO", 3), std::tuple(0, "^P.OR", 4)}) {
        // Built anew for each score, as adding the run changes the standings. A run of 90 does not
        // pass the equal row, so it stands before the own 80 and shares its place 3; a run of 0
        // passes nobody and gets 4.
        CompetitionStandings standings(Group(3, 2), rules);
        standings.AddUnsubmitted({.Score = score}, rules, false);
        EXPECT_EQ(Picture(standings), picture);
        const int index = IndexOf(standings.Items(), PlayerItemType::OwnUnsubmitted);
        EXPECT_EQ(std::get<PlayerEventLeaderboardItem>(standings.Items()[size_t(index)]).Place, place);
    }
}

TEST_F(Standings, APlaceWithoutAPrizeGetsTheConsolation) {
    const CompetitionStandings standings(Group(3, 0), {rewards});
    EXPECT_EQ(PhysicalPrizeIn(standings.Players()[0].RewardDictionary), "hat");
    EXPECT_EQ(*standings.Players()[1].RewardDictionary.Find("regular"), 5);
    EXPECT_EQ(*standings.Players()[2].RewardDictionary.Find("regular"), 5);
    // Only one consolation is configured, so Golden has none.
    EXPECT_FALSE(rewards.HasFailureReward(League::Golden));
}

}  // namespace Zelk
