/*
 * Runs the event manager inside a started game and watches how events begin, end, are replaced and
 * keep their scores. Most tests put the player at a level with StartFrom, move the clock with Pass
 * or a Play script, and read the events again through Collection(), Completion() and Events().
 * Scores and statuses live in the player's stored state, while the event objects are built from
 * config rows and can be replaced under an open window. The last test needs no event at all and
 * checks two view components on scene objects of its own.
 */
#include "backend/rpc/RpcCommandManager.h"
#include "core/device/Connectivity.h"
#include "events/core/EventsFixture.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/core/views/EventFigures.h"
#include "logic/actions/SimpleActionController.h"
#include "player/IAccountManager.h"
#include "protocol/rpc/Social.h"
#include "support/ExpectedErrors.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

using GameEvents = EventsFixture;

TEST_F(GameEvents, LaunchOnlyOnlineAndFromTheirLevelOn) {
    // Level 19 is enough for the collection event but not for the completion event; the tests that
    // need the latter start from 52.
    StartFrom(19);
    EXPECT_TRUE(Collection().IsActive());
    EXPECT_FALSE(Completion().IsLaunched());

    Connectivity::Reachable = false;
    // The connection is cut before the week passes, so the running occurrence comes to its end
    // offline and nothing may take its place.
    Pass(std::chrono::days(7));
    EXPECT_FALSE(Collection().IsLaunched()) << "it expires offline, but does not begin anew";
    EXPECT_FALSE(Events().CanLabelsBeGatheredAtLevel("level19"));
    Connectivity::Reachable = true;
    // Processing the states by hand lets the next line check the new launch at once, without
    // waiting.
    Events().ProcessEventStates();
    EXPECT_TRUE(Collection().IsActive());
}

// Nor use up their invitation: each day begins with what can be done.
TEST_F(GameEvents, InviteNobodyWhoIsOffline) {
    StartFrom(61);
    for (int day = 0; day < 7; day++) {
        // The first restart falls on the new day with popups off, so nothing is shown and no
        // invitation is spent. Only the second restart, offline, may open a window.
        Play("popups off; days 1; restart; wait 3; offline; popups on; restart");
        ASSERT_TRUE(WaitUntil([&] { return Service<IModalsManager>()->CurrentActiveModal(); }, 10));
        EXPECT_TRUE(IsModalOpen(ModalsType::AnimalRewardModal) || IsModalOpen(ModalsType::DailyTrivia))
            << base::ToText(Service<IModalsManager>()->CurrentActiveModal()->Type()) << " on day " << day;
        Play("online");
    }
    Play("restart; wait 5");
    // Back online, the window that opens must be neither of the two that served as a fallback
    // offline.
    EXPECT_FALSE(IsModalOpen(ModalsType::AnimalRewardModal) || IsModalOpen(ModalsType::DailyTrivia));
}

TEST_F(GameEvents, ARestartTakesNobodyALevelFurther) {
    // StartFrom names the level to be played next: 22 means that "level21" is the highest one
    // passed.
    StartFrom(22);
    // The first round checks the state as it was set up, the second the state after a restart. A
    // restart that counted as a win would show there as "level22".
    for (int start = 0; start < 2; start++) {
        EXPECT_EQ(Service<IAccountManager>()->Profile().HighestPassedLevelId(), "level21");
        EXPECT_FALSE(Events().FindGameEventByUid("cookingfair")->AvailableForHighestPassedLevel());
        Play("restart; wait 1");
    }
}

TEST_F(GameEvents, AnOccurrenceThatWasSleptThroughIsNotContinued) {
    StartFrom(19);
    // One score is partial and one complete, as both kinds of leftover must be dropped. The list
    // is built before the first round, so TotalScore() is read from the first occurrence. 28 days
    // are four whole weeks, so the clock lands on the same weekday.
    for (const int score : {10, Collection().TotalScore()}) {
        Collection().AddScore(score, false);
        Pass(std::chrono::days(28));
        EXPECT_TRUE(Collection().IsActive());
        EXPECT_EQ(Collection().CurrentScore(), 0);
    }
}

TEST_F(GameEvents, ADateBeforeTheirBeginningEndsThemWithoutAPrize) {
    StartFrom(52);
    CompletionGameEvent& event = Completion();
    event.AddScore(10, false);
    // The event has 10 points, so an ordinary end could have a result to tell. Going back six days
    // puts the clock before its beginning, which must end it silently.
    Pass(-std::chrono::days(6));
    EXPECT_FALSE(event.WaitingToShowResult());
}

TEST_F(GameEvents, TakeTurnsAndKeepTheirPicturesOnlyWhileTheyRun) {
    StartFrom(52);
    // The id is copied, because Completion() stands for another event five days later.
    const std::string first = Completion().Uid();
    EXPECT_TRUE(Events().Resources().AllAssetsAvailable(first));
    Pass(std::chrono::days(5));
    const std::string second = Completion().Uid();
    ASSERT_NE(second, first);
    // The pictures of the event whose turn is over are checked only after a reload, which is what
    // lets go of them.
    Events().Resources().TryReload("", ScreenType::EpisodeScreen);
    EXPECT_FALSE(Events().Resources().AllAssetsAvailable(first));
    EXPECT_TRUE(WaitUntil([&] { return Events().GetOfferedEvent(second); }));
}

TEST_F(GameEvents, AWindowOutlivesANewTable) {
    StartFrom(19);
    Collection().AddScore(10, false);
    Service<SimpleActionController>()->ExecuteAction("OpenGameEventModal", {});
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::DailyCollectInfo); }));
    // A base::Ref turns false when its object is gone, which proves that the update replaced the
    // event and did not change it in place.
    const base::Ref<CollectionGameEvent> former = &Collection();
    ConfigUpdate update;
    update.Add(typeid(GameEventConfig));
    Service<IConfig>()->OnConfigUpdated(update);
    EXPECT_FALSE(former);
    // The new object starts with the old one's 10 points, so they must be kept outside the event
    // object.
    EXPECT_EQ(Collection().CurrentScore(), 10);
    Wait(1.5);
    ASSERT_TRUE(Tap("Content/Play"));
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 5));
}

TEST_F(GameEvents, ABadRowIsRefusedWhole) {
    StartFrom(52);
    // Each entry spoils one field of an otherwise good row, so a row that is let through points to
    // the check of that field.
    const std::function<void(GameEventConfig&)> damages[] = {
        [](auto& row) { row.EventScoreGoal = 5; }, [](auto& row) { row.DurationInDays = 0; },
        [](auto& row) { row.SchedulingType = "Sometimes"; }, [](auto& row) { row.MilestoneConfigs.clear(); }};
    for (const auto& damage : damages) {
        // A fresh copy is made each time, so that the damages do not add up and the running event
        // keeps its own row.
        const auto row = std::make_shared<GameEventConfig>(Completion().EventConfig());
        damage(*row);
        EXPECT_THROW(CompletionGameEvent(row, Events()), base::BadData);
    }
}

TEST_F(GameEvents, AStatusFromANewerGameReleasesTheEvent) {
    StartFrom(19);
    GameEventStateProxy(Service<IPlayerManager>()->Player()->PlayerDO()).GetEventState("dailycollect")->Status = 12;
    Events().ProcessEventStates();
    // This has to be read before any waiting: the event is released as Missing first and launched
    // again only later.
    EXPECT_EQ(Collection().Status(), GameEventStatus::Missing);
    EXPECT_TRUE(WaitUntil([&] { return Collection().IsActive(); }, 10)) << "and it begins anew a moment later";
}

TEST_F(GameEvents, TheLotteryIsEnteredOnce) {
    StartFrom(19);
    int commands = 0;
    // The handler refers to the local counter, so it is taken off under the same key before the
    // test ends.
    Service<RpcCommandManager>()->BeforeCommandSent.Add(&Events(), [&](const RPC::CommandBase& command) {
        commands += dynamic_cast<const RPC::ParticipateInLottery*>(&command) != nullptr;
    });
    // Each attempt is awaited before the next. The second must finish too, but without a command,
    // which leaves the count at 1.
    for (int attempt = 0; attempt < 2; attempt++) {
        const auto entering = Events().TryParticipateInLottery("dailycollect");
        ASSERT_TRUE(WaitUntil([&] { return entering.IsDone(); }));
    }
    EXPECT_EQ(commands, 1);
    Service<RpcCommandManager>()->BeforeCommandSent.RemoveAll(&Events());
}

TEST_F(GameEvents, AFigureFillsItsRoomAndATileFliesToItsTarget) {
    Start();
    auto& object = engine::SceneObject::Create("Figure");
    auto& scaler = object.AddComponent<SpineUIScaler>();
    scaler._targetSizeRect = &object.GetOrAddComponent<engine::RectTransform>();
    scaler._spine = &engine::SceneObject::Create("Pip", &object).AddComponent<engine::Skeleton>();
    // Without skeleton data there is nothing to measure, so Refresh reports false.
    EXPECT_FALSE(scaler.Refresh());
    scaler._spine->motion = engine::Asset<engine::SkeletonData>("Mascot");
    scaler._targetSizeRect->SetSize({300, 300});
    ASSERT_TRUE(scaler.Refresh());
    const engine::Vec3 narrow = scaler._spine->Owner().LocalScale();
    // Width and height are fitted separately: from 300 to 600 wide the x scale doubles, while y
    // stays as it was.
    scaler._targetSizeRect->SetSize({600, 300});
    scaler.Refresh();
    EXPECT_FLOAT_EQ(scaler._spine->Owner().LocalScale().x, 2 * narrow.x);
    EXPECT_FLOAT_EQ(scaler._spine->Owner().LocalScale().y, narrow.y);

    auto& tile = object.AddComponent<GameEventFlyingTile>();
    tile._image = &object.AddComponent<engine::Image>();
    tile._animator = &object.AddComponent<engine::Animator>();
    tile.Init({}, {40, 50, 0}, false);
    const auto flight = tile.StartFlying(0.2f);
    ASSERT_TRUE(WaitUntil([&] { return flight.IsDone(); }, 1));
    EXPECT_NEAR(object.Position().y, 50, 0.01);
}

}  // namespace Zelk
