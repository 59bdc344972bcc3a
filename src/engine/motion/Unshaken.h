#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {

// Shakes and punches lie over all else that moves an object. While this lives the object is as it is without them: for
// clips, which count from how they left it.
class Unshaken {
public:
    explicit Unshaken(const SceneObject& object);
    ~Unshaken();
    Unshaken(const Unshaken&) = delete;

private:
    const SceneObject& _object;
};

}  // namespace engine
