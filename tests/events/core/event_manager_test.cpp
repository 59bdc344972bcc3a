#include "core/device/Connectivity.h"
#include "events/core/EventsFixture.h"
#include "events/core/family/GameEventResourceManager.h"
#include "logic/actions/SimpleActionController.h"
#include "support/ExpectedErrors.h"

namespace Zelk {

using GameEvents = EventsFixture;

TEST_F(GameEvents, LaunchOnlyOnlineAndFromTheirLevelOn) {
    StartFrom(19);
    EXPECT_TRUE(Collection().IsActive());
    EXPECT_FALSE(Completion().IsLaunched());

    Connectivity::Reachable = false;
    Pass(std::chrono::days(7));
    EXPECT_FALSE(Collection().IsLaunched()) << "it expires offline, but does not begin anew";
    EXPECT_FALSE(Events().CanLabelsBeGatheredAtLevel("level19"));
    Connectivity::Reachable = true;
    Events().ProcessEventStates();
    EXPECT_TRUE(Collection().IsActive());
}

TEST_F(GameEvents, AnOccurrenceThatWasSleptThroughIsNotContinued) {
    StartFrom(19);
    for (const int score : {10, Collection().TotalScore()}) {
        Collection().AddScore(score, false);
        Pass(std::chrono::days(28));
        EXPECT_TRUE(Collection().IsActive());
        EXPECT_EQ(Collection().CurrentScore(), 0);
    }
}

TEST_F(GameEvents, TakeTurnsAndKeepTheirPicturesOnlyWhileTheyRun) {
    StartFrom(52);
    const std::string first = Completion().Uid();
    EXPECT_TRUE(Events().Resources().AllAssetsAvailable(first));
    Pass(std::chrono::days(5));
    const std::string second = Completion().Uid();
    ASSERT_NE(second, first);
    Events().Resources().TryReload("", ScreenType::EpisodeScreen);
    EXPECT_FALSE(Events().Resources().AllAssetsAvailable(first));
    EXPECT_TRUE(WaitUntil([&] { return Events().GetOfferedEvent(second); }));
}

TEST_F(GameEvents, AWindowOutlivesANewTable) {
    StartFrom(19);
    Collection().AddScore(10, false);
    Service<SimpleActionController>()->ExecuteAction("OpenGameEventModal", {});
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::DailyCollectInfo); }));
    const base::Ref<CollectionGameEvent> former = &Collection();
    ConfigUpdate update;
    update.Add(typeid(GameEventConfig));
    Service<IConfig>()->OnConfigUpdated(update);
    EXPECT_FALSE(former);
    EXPECT_EQ(Collection().CurrentScore(), 10);
    Wait(1.5);
    ASSERT_TRUE(Tap("Content/Play"));
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 5));
}

TEST_F(GameEvents, ABadRowIsRefusedWhole) {
    StartFrom(52);
    const std::function<void(GameEventConfig&)> damages[] = {
        [](auto& row) { row.EventScoreGoal = 5; }, [](auto& row) { row.DurationInDays = 0; },
        [](auto& row) { row.SchedulingType = "Sometimes"; }, [](auto& row) { row.MilestoneConfigs.clear(); }};
    for (const auto& damage : damages) {
        const auto row = std::make_shared<GameEventConfig>(Completion().EventConfig());
        damage(*row);
        EXPECT_THROW(CompletionGameEvent(row, Events()), base::BadData);
    }
}

TEST_F(GameEvents, AStatusFromANewerGameReleasesTheEvent) {
    StartFrom(19);
    GameEventStateProxy(Service<IPlayerManager>()->Player()->PlayerDO()).GetEventState("dailycollect")->Status = 12;
    Events().ProcessEventStates();
    EXPECT_EQ(Collection().Status(), GameEventStatus::Missing);
    EXPECT_TRUE(WaitUntil([&] { return Collection().IsActive(); }, 10)) << "and it begins anew a moment later";
}

}  // namespace Zelk
