/*
 * Checks that a panel with HudRelatedOffset keeps clear of the bars while they are visible and
 * takes the full room once they hide.
 */
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"
#include "hud/frame/GenericHudManager.h"
#include "support/game/Playing.h"

#include <nlohmann/json.hpp>

namespace Zelk {

using HudOffsets = Playing;

TEST_F(HudOffsets, APanelMakesRoomOnlyWhileTheBarsAreThere) {
    StartFrom(9);
    const engine::Template view(base::Json::parse(R"({"rect": {"anchors": "stretch"},
        "HudRelatedOffset": {"_hudOffsetMin": [0, 200], "_hudOffsetMax": [0, -150]}})"),
                                "Panel");
    const engine::RectTransform& panel = *view.Instantiate(scene.Find("Interface/Screens")).Rect();
    const auto hasInset = [&](engine::Vec4 inset) { return WaitUntil([&] { return panel.Inset() == inset; }, 5); };
    // The upper offset of -150 points inwards and so becomes an inset of 150.
    EXPECT_TRUE(hasInset({0, 200, 0, 150}));
    // Must stay in scope, as the bars hide only while it is held.
    const base::Hold hidden = Service<GenericHudManager>()->Hide("test");
    EXPECT_TRUE(hasInset({}));
}

}  // namespace Zelk
