#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {

// A shape to ask about points: a rectangle whose two shorter sides are half circles. It moves, turns and grows with
// its object. Nothing collides by itself.
class Capsule : public Component {
public:
    DESCRIBED;

    Vec2 offset;      // of its middle
    Vec2 size{1, 1};  // from end to end; it lies along the longer side

    // Whether a point of the world lies in it or on its edge, whatever the depth.
    bool OverlapPoint(Vec2 world) const;
};

}  // namespace engine
