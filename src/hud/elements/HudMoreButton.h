#pragma once

#include "hud/elements/GenericHudDrivenHudComponent.h"

namespace engine {
class Label;
}

namespace Zelk {

// "hud/More": stands last in its column while some elements have found no place beside the scene. It says how many,
// lays them all out, and puts them away again.
class HudMoreButton : public GenericHudDrivenHudComponent {
public:
    DESCRIBED;
    void Refresh();

protected:
    bool ShouldBeShown() override;
    void ButtonAction() override;

private:
    base::Ref<engine::Label> _count;
    base::Ref<engine::SceneObject> _lessSign;
};

}  // namespace Zelk
