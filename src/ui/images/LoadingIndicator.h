#pragma once

#include "engine/scene/Template.h"

namespace Zelk {

// Leaves that turn where something is still on its way. They are made when they are first needed.
class LoadingIndicator {
public:
    static constexpr const char* ViewName = "ImageLoadingActivity_P";

    void Show(engine::SceneObject& holder, const engine::Asset<engine::Template>& view = {}) {
        if (!_object) _object = &(view ? view : engine::Asset<engine::Template>(ViewName))->Instantiate(&holder);
        _object->SetActive(true);
    }
    void Hide() {
        if (_object) _object->SetActive(false);
    }

private:
    base::Ref<engine::SceneObject> _object;
};

}  // namespace Zelk
