#pragma once

#include "engine/scene/SceneObject.h"

namespace Zelk {

// Turns its object about the upright axis, like a coin on a table.
class Rotate : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnUpdate() override;
};

}  // namespace Zelk
