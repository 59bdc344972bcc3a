/*
 * Checks the rules behind the scenes: which tasks are open, which can be afforded, what completing
 * them pays, and when a new scene may begin. The first test works on bare rules without a game,
 * and the others change the config table or the player's record and then ask the managers. The
 * last one goes through the views of all scenes to see that they match their tasks.
 */
#include "config/Config.h"
#include "config/tables/Map.h"
#include "engine/scene/Template.h"
#include "meta/episodes/HomeFixture.h"
#include "meta/episodes/scene/ScenePiece.h"

namespace Zelk {

using testing::ElementsAre, testing::IsEmpty;

namespace {

// The dependencies are a list of lists. A task opens when all members of any one list are done,
// and an empty outer list leaves it open from the start.
std::shared_ptr<const SceneTaskConfig> Task(std::string uid, int cost, std::vector<SceneRules::Uids> waitsFor = {}) {
    return std::make_shared<SceneTaskConfig>(SceneTaskConfig{.Uid = uid, .StarCost = cost, .Dependencies = waitsFor});
}

}  // namespace

// With b done, "either" opens by its second list, while "both" still lacks c. With a and b done,
// both lists of "either" are met, yet it appears once. With c alone, "late" stays shut, because it
// is grouped with "both", which needs b too.
TEST(SceneRulesTest, ATaskOpensWithAnyOfItsListsAndIsListedOnce) {
    const auto groups =
        SceneRules::GroupTasksByDependencies({Task("a", 1), Task("b", 1), Task("either", 1, {{"a"}, {"b"}}),
                                              Task("both", 1, {{"b", "c"}}), Task("late", 1, {{"c"}})});
    const auto open = [&](SceneRules::Uids done) {
        return SceneRules::GetUnlockedTasksFromDependencyGroups(groups, done);
    };
    EXPECT_THAT(open({}), ElementsAre("a", "b"));
    EXPECT_THAT(open({"b"}), ElementsAre("a", "either"));
    EXPECT_THAT(open({"a", "b"}), ElementsAre("either"));
    EXPECT_THAT(open({"c"}), ElementsAre("a", "b")) << "late has joined the group that waits for more";
}

using StoryTest = HomeFixture;

// Tasks 1, 2 and 3 are open and cost 5, 2 and 9, and task 4 costs 1 but waits for task 1. Eight
// stars pay for 2 + 5 = 7. The star left over does not buy task 4, which comes after all that are
// open. Sixteen stars add task 3, and seventeen add task 4.
TEST_F(StoryTest, TheOfferTakesTheCheapestOpenTasksFirstAndFollowsTheTable) {
    ComeHome(2);
    ConfigDict<SceneTaskConfig>::Rows rows;
    for (auto task :
         {Task("airport_1", 5), Task("airport_2", 2), Task("airport_3", 9), Task("airport_4", 1, {{"airport_1"}})}) {
        rows[task->Uid] = task;
    }
    dynamic_cast<Config&>(*Service<IConfig>().Get()).SetRows<SceneTaskConfig>(rows);
    for (const auto& [stars, numbers] : std::map<int, std::string>{{0, ""}, {8, "21"}, {16, "213"}, {17, "2134"}}) {
        SetStars(stars);
        std::string offered;
        for (const auto& task : Service<IEpisodeTaskManager>()->GetAvailableTasksToFinishOf("airport"))
            offered += task->Uid.back();
        EXPECT_EQ(offered, numbers) << stars << " stars";
    }
}

TEST_F(StoryTest, ATaskIsPaidOnceAndTheLastOneEndsTheSceneWithoutAnyScreen) {
    ComeHome(2);
    EXPECT_FALSE(Scenes()->CompleteTask("airport_6")) << "too dear";
    EXPECT_FALSE(Scenes()->CompleteTask("coast_1")) << "of another scene";
    SetStars(9);
    EXPECT_TRUE(Scenes()->CompleteTask("airport_1"));
    EXPECT_FALSE(Scenes()->CompleteTask("airport_1"));
    // Noted after the first task but before the last, so the 300 coins for finishing the scene
    // fall into the difference.
    const int64_t coins = Coins();
    const auto& opened = Hear<NewEpisodicSceneOpenEvent>();
    for (char task = '2'; task <= '7'; task++) EXPECT_TRUE(Scenes()->CompleteTask(std::string("airport_") + task));
    EXPECT_EQ(opened.size(), 1u);
    // The next scene is opened by the last task, but counts as visited only when a screen has
    // shown it.
    EXPECT_FALSE(Scenes()->IsVisited("coast"));

    Wait(0.5);
    // Starting again shows that scene, stars and coins were saved.
    Start();
    EXPECT_EQ(Scenes()->CurrentScene(), "coast");
    // The seven tasks cost eight stars together: 9 - 8 = 1.
    EXPECT_EQ(Stars(), 1);
    EXPECT_EQ(Coins(), coins + 300);
}

// The two registrations below hold for every test in the program, so they answer by this flag,
// which is false outside the lounge test.
static bool isLoungeOpen = false;
REGISTER(NewScenesVeto, "test", {[](IContext&) { return isLoungeOpen; }});
REGISTER(ActiveSideMap, "test", {[](IContext&, ScreenType) { return isLoungeOpen; }});

TEST_F(StoryTest, ASceneThatComesLaterWaitsForTheLoungeToPay) {
    ComeHome(81);
    // Puts the flag back when the test is left, even by a failed ASSERT.
    const base::Hold lounge([] { isLoungeOpen = false; });
    isLoungeOpen = true;
    auto& record = Service<IPlayerManager>()->Player()->PlayerDO();
    // Winds the record back to before the last scene was opened, so that the scene counts as new
    // content. Its progress is erased first, since the uid is read from the list that the next
    // line shortens.
    record.EpisodeScenesProgress.erase(record.OpenedEpisodeScenes.back());
    record.OpenedEpisodeScenes.pop_back();
    const std::string finished = record.OpenedEpisodeScenes.back();
    record.CurrentEpisodeScene = finished;
    Scenes()->CheckForNewContent();
    EXPECT_EQ(Scenes()->CurrentScene(), finished);

    // The flag is still true here, so it is the claim that brings the new scene and not the end of
    // the veto.
    Service<MessageDispatcher>()->TriggerEvent(EndOfContentClaimedEvent{});
    EXPECT_EQ(Scenes()->CurrentScene(), "newyork");
    ASSERT_TRUE(Arrive());

    // A replay that was asked for on the lounge's map leads back there.
    Service<MessageDispatcher>()->TriggerEvent(ViewEpisodicSceneEvent{"airport", true, ScreenType::SideMapScreen});
    Wait(2);
    ASSERT_TRUE(Tap("Safe/Exit"));
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::ZereruvorevModal); }, 10));
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::SideMapScreen);
}

// What the content check cannot see, since it lies between a table and a view.
TEST_F(StoryTest, EverySceneHasAButtonAndSomethingToShowForEachTask) {
    ComeHome(2);
    for (const auto& config : Scenes()->OrderedScenes()) {
        SCOPED_TRACE(config->Uid);
        const engine::Asset<engine::Template> view("places/" + config->Uid + "_scene");
        const auto* top = view->Model().GetComponent<EpisodeSceneView>();
        ASSERT_TRUE(top);
        EXPECT_TRUE(view->Model().GetComponentInChildren<CharacterWithBubblesHolder>(true));
        const auto pieces = view->Model().GetComponentsInChildren<ScenePiece>(true);
        const int count = int(Service<IEpisodeTaskManager>()->GetOrCreateConfigsOf(config->Uid).size());
        for (int task = 1; task <= count; task++) {
            // Tasks are numbered from 1, buttons from 0.
            EXPECT_TRUE(top->ButtonOf(size_t(task - 1))) << task;
            // Each task but the last needs at least one piece that appears with it.
            EXPECT_TRUE(task == count || std::ranges::count(pieces, task, &ScenePiece::from) > 0) << task;
        }
        // A piece that names a task beyond the scene's count would wait for something that cannot
        // happen.
        for (const auto* piece : pieces)
            EXPECT_LE(std::max({piece->from, piece->until, piece->during}), count) << piece->Name();
    }
}

}  // namespace Zelk
