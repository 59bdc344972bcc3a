#pragma once

#include "engine/scene/Template.h"

namespace Zelk {

// Puts a view below its object once that is loaded: pictures and effects that only some players see.
class AsyncLoadableGameObject : public engine::Component {
public:
    DESCRIBED;

    // The one loaded before goes. Gives null if there is no such view, or another one was asked for meanwhile.
    base::Async<engine::SceneObject*> Load(std::string name);
    bool IsLoadedName(const std::string& name) const { return _instantiatedGo && _loadedName == name; }

protected:
    void OnCreate() override;

private:
    base::Async<engine::SceneObject*> Bring(std::string name);

    std::string _nameToLoadOnAwake, _loadedName;
    base::Ref<engine::SceneObject> _instantiatedGo;
};

}  // namespace Zelk
