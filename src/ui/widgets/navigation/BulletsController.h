#pragma once

#include "engine/scene/SceneObject.h"

namespace Zelk {

// A dot for each page, bright for those that were visited, with a ring on the present one. The dots are its children.
class BulletsController : public engine::Component {
public:
    DESCRIBED;
    void SetBullets(const std::vector<bool>& visited, int selectedBulletNumber);
    void Clear();

private:
    base::Ref<engine::SceneObject> _enabledBulletOriginal, _disabledBulletOriginal, _selectorOriginal;
    std::vector<base::Ref<engine::SceneObject>> _bullets;
};

}  // namespace Zelk
