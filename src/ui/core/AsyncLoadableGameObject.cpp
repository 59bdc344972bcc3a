/*
 * Loads a template by name and puts its instance below this object, in place of the former one.
 */
#include "ui/core/AsyncLoadableGameObject.h"

#include "engine/assets/Assets.h"

namespace Zelk {

using engine::Assets, engine::SceneObject, engine::Template;

DESCRIBE(AsyncLoadableGameObject, BASE(engine::Component), FIELD(_nameToLoadOnAwake));

void AsyncLoadableGameObject::OnCreate() {
    if (!_nameToLoadOnAwake.empty()) Load(_nameToLoadOnAwake);
}

base::Async<SceneObject*> AsyncLoadableGameObject::Load(std::string name) {
    _loadedName = name;
    auto loaded = co_await Assets::Load<Template>(name);
    // If another name was asked for meanwhile, that one wins. After a failed load the former
    // instance stays.
    if (_loadedName != name || !loaded.IsFound()) co_return nullptr;
    if (_instantiatedGo) _instantiatedGo->Destroy();
    _instantiatedGo = &loaded->Instantiate(&Owner());
    co_return _instantiatedGo.Get();
}

}  // namespace Zelk
