/*
 * Plays a level whose config names a sight, and checks that giving up and retrying covers the
 * picture afresh, while a win uncovers it fully and leads to the episode screen.
 */
#include "level/LevelFixture.h"
#include "meta/hands/HelpingHandsContentController.h"

namespace Zelk {

class HelpingHands : public LevelFixture {
protected:
    int Covering() { return scene.FindComponent<HelpingHandsContentController>()->CoveringCount(); }
};

TEST_F(HelpingHands, OnTheRoadARetryIsCoveredAgainAndAWinEndsAtThePicture) {
    StartFrom(8);
    const auto config = Service<IConfig>();
    config->UpdateBrainCloudConfigOverrides(
        {{"LevelViewConfig", R"({"level8": {"PoiEntityUid": "amsterdam_windmill"}})"}});
    // The override alone is stored data; the trigger announces it, so it comes before the level is
    // opened.
    config->TriggerOnConfigUpdated();
    Play("level 8; board; wait 1");
    ASSERT_EQ(Screens().ShownScreen(), ScreenType::HelpingHands);

    Play("moves 1; play 1; push Content/GiveUp; push Content/Play; board; wait 1");
    EXPECT_EQ(Covering(), 27);

    Play("moves 4; done; play 1; until Buttons/Next");
    EXPECT_EQ(Covering(), 0);
    Play("push Buttons/Next");
    EXPECT_TRUE(WaitUntil([&] { return Screens().ShownScreen() == ScreenType::EpisodeScreen; }));
}

}  // namespace Zelk
