#pragma once

#include "engine/motion/Particles.h"

namespace Zelk {

// Fireworks over a map: the view "effects/Fireworks".
class FireworkController : public engine::Component {
public:
    DESCRIBED;

    void ShowFirework();  // from their beginning, also while they are shown
    void HideFirework() { _rootGO->SetActive(false); }

private:
    base::Ref<engine::SceneObject> _rootGO;
    std::vector<base::Ref<engine::Particles>> _fireworks;
};

}  // namespace Zelk
