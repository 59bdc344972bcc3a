#pragma once

#include "engine/scene/SceneObject.h"

namespace Zelk {

// The one component of its class, on an object of its own. It is made when it is first asked for, and again after it
// has gone with its scene, so a restart leaves nothing of it behind.
template <class T>
T& OnePerScene() {
    static base::Ref<T> instance;
    if (!instance) {
        instance = &engine::SceneObject::Create(std::string(base::ClassOf<T>().Name())).AddComponent<T>();
    }
    return *instance;
}

}  // namespace Zelk
