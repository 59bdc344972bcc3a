/*
 * Checks the competition tables against the event table and then within themselves. Events with
 * leagues must name a competition row by their own Uid, and competition rows must name an event in
 * turn, so a link broken at either end shows. After the references come the values of each
 * competition row, among them the sizes of the league zones, which have to be whole places.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Events.h"
#include "config/tables/GameEventGameplayType.h"

#include <cmath>

namespace Zelk {

static void CheckCompetitions(TablesCheck& check) {
    check.Each<GameEventConfig>([](const GameEventConfig& event, RowCheck& row) {
        const auto type = GameEventGameplayType(event.GameplayType);
        // This goes by the order of the enum: a type placed after SideMap counts as one with
        // leagues and then needs a competition row.
        const bool hasLeagues = type == GameEventGameplayType::Competition || type >= GameEventGameplayType::SideMap;
        if (hasLeagues) row.Names(Named::RowOf<CompetitionGameEventConfig>, event.Uid, "");
    });
    check.Refers<CompetitionGameEventConfig>({{"Uid", Named::RowOf<GameEventConfig>},
                                              {"StartNarrativeId", Named::RowOf<NarrativeDialogConfig>},
                                              {"StoneLeagueRewards", Named::Reward},
                                              {"BronzeLeagueRewards", Named::Reward},
                                              {"SilverLeagueRewards", Named::Reward},
                                              {"GoldenLeagueRewards", Named::Reward},
                                              {"FireLeagueRewards", Named::Reward},
                                              {"QualificationReward", Named::Reward},
                                              {"FailureReward", Named::Reward},
                                              {"FailureRewards", Named::Reward}});
    check.Each<CompetitionGameEventConfig>([](const CompetitionGameEventConfig& competition, RowCheck& row) {
        row.NeedSet({"CompetitionLeaderboardConfig", "FailureReward"});
        // A side map may leave these two empty; the checks below still hold for it.
        if (competition.SpecialType != "SideMap") row.NeedSet({"QualificationReward", "LeagueRatios"});
        row.NeedPositive({"QualificationTarget"});
        row.Need(competition.FailureRewards.size() == 3, "FailureRewards", "needs three");
        for (const auto& [league, zones] : competition.LeagueRatios) {
            // The fields are floats, so whole numbers have to be demanded: 10 and 0 pass, 0.25
            // fails because its floor is 0, and -1 fails the first test.
            const auto isCount = [](float places) { return places >= 0 && places == std::floor(places); };
            row.Need(isCount(zones.PromotionRatio) && isCount(zones.DemotionRatio), "LeagueRatios." + league,
                     "counts places, not shares");
        }
    });
}
CONTENT_RULE(CheckCompetitions);

}  // namespace Zelk
