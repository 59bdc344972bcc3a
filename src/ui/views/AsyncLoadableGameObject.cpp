/*
 * Keeps one loaded view below its owner. The name from the data is brought at creation, others
 * come through Load, and both ways end in Bring.
 */
#include "ui/views/AsyncLoadableGameObject.h"

#include "engine/assets/Assets.h"

namespace Zelk {

using engine::Assets, engine::SceneObject, engine::Template;

DESCRIBE(AsyncLoadableGameObject, BASE(engine::Component), FIELD(_nameToLoadOnAwake));

namespace {

bool IsBlank(const std::string& name) { return name.find_first_not_of(" \t\n") == name.npos; }

}  // namespace

void AsyncLoadableGameObject::OnCreate() { Bring(_nameToLoadOnAwake); }

base::Async<SceneObject*> AsyncLoadableGameObject::Load(std::string name) {
    if (!IsBlank(name) && !IsBlank(_nameToLoadOnAwake)) {
        throw base::BadCall("Can not load gameobject because other loading name is specified");
    }
    return Bring(std::move(name));
}

base::Async<SceneObject*> AsyncLoadableGameObject::Bring(std::string name) {
    // A blank name changes nothing: the present view stays, and a load under way still counts.
    if (IsBlank(name)) co_return nullptr;
    _loadedName = name;
    auto loaded = co_await Assets::Load<Template>(name);
    // Ask for A and then for B: when A arrives the name is B, so A gives null and touches nothing.
    if (_loadedName != name || !loaded.IsFound()) co_return nullptr;
    if (_instantiatedGo) _instantiatedGo->Destroy();
    _instantiatedGo = &loaded->Instantiate(&Owner());
    co_return _instantiatedGo.Get();
}

}  // namespace Zelk
