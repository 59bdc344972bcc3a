/*
 * Exercises two helpers for lists and buttons on small scenes built from JSON. The first switches
 * off entries outside a mask and brings them back, the second carries a click over to an animation
 * trigger. A few Steps come between a change and its check, to give the components time to act.
 */
#include "base/Json.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "store/Shopping.h"
#include "ui/culling/ListCulling.h"

#include <nlohmann/json.hpp>

namespace Zelk {
namespace {

class ListHelpers : public Shopping {
protected:
    engine::SceneObject& Make(const char* view) {
        const engine::Template made(base::Json::parse(view), "Helpers");
        EXPECT_THAT(made.Errors(), testing::IsEmpty());
        return made.Instantiate();
    }
};

TEST_F(ListHelpers, EntriesOutsideTheMaskRestAndAButtonSetsOffATrigger) {
    // The mask is 100 high with an expand of 20: an entry 65 below the centre still counts as
    // inside, one at 70 is already out.
    engine::SceneObject& list = Make(R"({"rect": {"size": [100, 100]},
        "AutoDisableNotVisibleListItemsInScrollWithMask": {"_maskRect": "@", "_yExpand": 20},
        "children": [{"name": "Near", "rect": {"size": [100, 20], "position": [0, -65]}},
                     {"name": "Far", "rect": {"size": [100, 20], "position": [0, -70]}},
                     {"name": "Gone", "rect": {}}]})");
    for (auto* entry : list.Children())
        list.GetComponent<AutoDisableNotVisibleListItemsInScrollWithMask>()->RegisterTargetListItem(*entry->Rect());
    // An entry destroyed after it was registered must not upset the next pass over the others.
    list.Find("Gone")->DestroyNow();
    Step(2);
    EXPECT_TRUE(list.Find("Near")->Active());
    EXPECT_FALSE(list.Find("Far")->Active());
    list.Find("Far")->Rect()->SetAnchoredPosition({});
    Step(2);
    EXPECT_TRUE(list.Find("Far")->Active());

    engine::SceneObject& box = Make(R"({"rect": {}, "Animator": {"motion": "videos/Rattle"},
        "TriggerInvoker": {"_animator": "@", "_triggerName": "Rattle"},
        "AnimationToTriggerInvoker": {"_triggerInvoker": ["@"]},
        "Button": {"onClick": [{"target": "@", "method": "Trigger"}]}})");
    Step(2);
    box.GetComponent<engine::Button>()->Click();
    Step(4);
    EXPECT_NE(box.LocalAngles().z, 0);
}

}  // namespace
}  // namespace Zelk
