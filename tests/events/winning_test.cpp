/*
 * Compares all running scores before and after one won level, on three days with different events.
 * Scores gathers them into one map by name, the test plays the win, and each number must have
 * grown. Where a level hook tells what it has shown for the win, the growth must match it exactly.
 */
#include "events/AllEventsFixture.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "social/stealing/StealingManager.h"

namespace Zelk {

// A player who takes part in all that runs on a day, and wins a level of the road.
class WinningALevel : public AllEventsFixture {
protected:
    // All that a win must raise now, by what it is called.
    std::map<std::string, int> Scores() {
        std::map<std::string, int> all;
        all["wins in a row"] = Service<IPlayerManager>()->Player()->PlayerDO().Stats->ButlerStreak;
        all["week"] = Service<WeeklyLeaderboardManager>()->WeeklyTrophiesScore();
        all["Vizo"] = Service<StealingManager>()->ScoreCollected();
        // Events that the player has not joined, or whose time is up, are left out, since a win
        // does not raise them and the test would fail.
        for (const auto& royale : Service<RoyaleEventManager>()->GetEvents(&RoyaleEvent::IsRoundOpen))
            if (royale->Joined() && !royale->HasRunOutOfTime()) all[royale->Uid()] = royale->CurrentStep();
        for (const auto& race : Service<RaceEventManager>()->GetEvents(&RaceEvent::IsEventActive))
            if (race->Joined()) all[race->Uid()] = race->CurrentScore();
        for (const auto& event : Service<TeamEventManager>()->GetEvents(&TeamEvent::CanSendScore))
            all[event->Uid()] = event->CurrentOwnScore();
        // Side maps have rounds of their own and gain nothing from a level of the road.
        for (const auto& event : Events().GetEvents(&GameEventBase::IsActive))
            if (!IsSideMap(event->GameplayType())) all[event->Uid()] = event->CurrentScore();
        return all;
    }
};

TEST_F(WinningALevel, CountsForAllThatRunsAsItsWindowSays) {
    const struct {
        const char *date, *race;
        int level;
        size_t scores;
    } days[] = {{"2026-05-05T12:00", "worldrace", 61, 9},
                {"2026-05-08T12:00", "foodcarnival", 63, 8},
                {"2026-05-10T12:00", "discorush", 64, 8}};
    for (const auto& day : days) {
        SCOPED_TRACE(day.date);
        Play(std::string("date ") + day.date);
        StartFrom(day.level);
        Play(std::string("wait 1; team join Mossy Boots; royale join; race ") + day.race + " join; wait 3");
        ledger.TakeAsGiven();
        const auto before = Scores();
        // The number is fixed for each day, because an event that failed to start would be missing
        // from the map and its score never checked.
        EXPECT_EQ(before.size(), day.scores);
        // The fixed seed makes the same board come up on each run.
        Play(fmt::format("seed 3; level {}; board; play 3; moves 4; done; play 1; until Go/Next", day.level));

        const auto after = Scores();
        // An entry that has vanished since makes "at" throw, so an event cannot drop out
        // unnoticed.
        for (const auto& [name, score] : before) EXPECT_GT(after.at(name), score) << name;
        for (const auto& hook : LevelService<GameEventMatch3ManagersCollection>()->Managers()) {
            const auto shown = hook->WinScore();
            if (!shown) continue;
            // A hook without a uid is taken to belong to the day's race.
            const std::string uid = hook->ActiveGameEventUid().empty() ? day.race : hook->ActiveGameEventUid();
            EXPECT_EQ(after.at(uid) - before.at(uid), shown->score) << uid;
        }
    }
}

}  // namespace Zelk
