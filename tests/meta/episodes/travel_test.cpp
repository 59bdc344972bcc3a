/*
 * Follows the player from one scene to the next and checks that the new music plays and the old
 * pictures leave memory. Each Leg supplies the scene, the task that finishes it and what should
 * come after, and the same test runs for each.
 */
#include "engine/draw/Sprite.h"
#include "meta/episodes/HomeFixture.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

namespace {

struct Leg {
    int level;  // with whose stars only the photograph is left to take
    std::string scene, lastTask, smallPicture;
    std::string nextScene, nextMusic;
};

}  // namespace

class TravelTest : public HomeFixture, public testing::WithParamInterface<Leg> {};

TEST_P(TravelTest, TheNextSceneBringsItsTuneAndTheFormerLeavesMemory) {
    const Leg& leg = GetParam();
    ComeHome(leg.level);
    // Both pictures are looked up while their scene is on screen and kept only weakly, so the test
    // itself does not hold them in memory.
    const std::weak_ptr<engine::Sprite> sky = engine::Asset<engine::Sprite>(leg.scene + "_sky").Share();
    const std::weak_ptr<engine::Sprite> small = engine::Asset<engine::Sprite>(leg.smallPicture).Share();

    ASSERT_TRUE(Tap("Story"));
    ASSERT_TRUE(OffersTasks());
    TouchOn(leg.lastTask);
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::SnapshotTaskModal); }, 10));
    // The photograph must have opened and closed again before the button that leads on can be
    // tapped.
    ASSERT_TRUE(WaitUntil([&] { return !IsModalOpen(ModalsType::SnapshotTaskModal); }, 10));
    ASSERT_TRUE(Tap("Foot/Next"));
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Scene/" + leg.nextScene + "_scene"); }, 10));
    Wait(2);

    EXPECT_EQ(AudioProxy::CurrentMusicId(), leg.nextMusic);
    EXPECT_TRUE(sky.expired());
    EXPECT_TRUE(small.expired()) << "it holds the whole page of its atlas";
}

INSTANTIATE_TEST_SUITE_P(Scenes, TravelTest,
                         testing::Values(Leg{23, "coast", "Task7", "coast_crab", "mountains", "Mountains"},
                                         Leg{40, "mountains", "Task8", "mountains_penguin", "paris", "Paris"}),
                         [](const auto& info) { return info.param.scene; });

}  // namespace Zelk
