/*
 * Checks that culling switches off only marked cameras that were on, and that ending it restores
 * just those.
 */
#include "engine/scene/Camera.h"
#include "ui/WidgetStage.h"
#include "ui/culling/CullingManager.h"

namespace Zelk {

using Culling = WidgetStage;

TEST_F(Culling, SwitchesOnAgainExactlyTheCamerasThatItSwitchedOff) {
    const auto add = [&] { return base::Ref(&Add<engine::Camera>(R"({"Camera": {}, "CameraCulling": {}})")); };
    const auto on = add(), off = add(), doomed = add();
    const auto& unmarked = Add<engine::Camera>(R"({"Camera": {}})");
    // Off before culling starts, so it must still be off afterwards.
    off->SetEnabled(false);

    base::Hold culled = CullingManager::Start();
    EXPECT_THAT(engine::Camera::All(), testing::Not(testing::Contains(on.Get())));
    EXPECT_TRUE(unmarked.Enabled());
    // This camera disappears during the culling, so letting go must cope with its absence.
    doomed->Owner().Destroy();
    Play(0.1);
    culled.LetGo();
    EXPECT_THAT(engine::Camera::All(), testing::Contains(on.Get()));
    EXPECT_FALSE(off->Enabled());
}

}  // namespace Zelk
