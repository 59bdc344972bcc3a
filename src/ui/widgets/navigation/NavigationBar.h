#pragma once

#include "engine/scene/SceneObject.h"

namespace Zelk {

struct NavigationTabParams {
    std::string Name;  // shown as it is
    std::string IconImageName = {};
    base::Delegate<> PressAction = {};
};

// The way to where the player is, step by step: World › France › Paris.
class UiNavigationBarControllerIconAndText : public engine::Component {
public:
    DESCRIBED;
    void Setup(const std::vector<NavigationTabParams>& tabs);
    void Clear();

private:
    engine::SceneObject& CreateElement(const engine::SceneObject& original);

    base::Ref<engine::SceneObject> _navigationBarElement;  // a button with the children "Icon" and "Text"
    base::Ref<engine::SceneObject> _splitter;
    std::vector<base::Ref<engine::SceneObject>> _parts;
};

}  // namespace Zelk
