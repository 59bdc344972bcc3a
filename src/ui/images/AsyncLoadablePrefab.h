#pragma once

#include "ui/images/AsyncLoadable.h"

namespace Zelk {

// Puts a view behind its other children once that is loaded, in place of the last one.
class AsyncLoadablePrefab : public AsyncLoadable {
public:
    DESCRIBED;

    void Show(const std::string& viewName, base::Delegate<engine::SceneObject&> onInstantiated = {});
    void Hide();
    void Clear();

private:
    base::Ref<engine::SceneObject> _instance;
};

}  // namespace Zelk
