#pragma once

#include "engine/scene/Template.h"

#include <algorithm>

namespace Zelk {

// Makes a list of rows exactly that long, with copies of the model. Those in front stay as they are.
template <class T>
void SetListItemInstancesExactCount(std::vector<base::Ref<T>>& instances, int count, const T& model,
                                    engine::SceneObject& parent) {
    for (; std::ssize(instances) > std::max(0, count); instances.pop_back()) {
        if (instances.back()) instances.back()->Owner().DestroyNow();
    }
    while (std::ssize(instances) < count) {
        instances.push_back(&engine::Clone(model, &parent));
        instances.back()->Owner().SetActive(true);
    }
}

}  // namespace Zelk
