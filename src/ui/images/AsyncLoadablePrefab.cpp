/*
 * Loads a view and instantiates it under the owner. Show destroys the last instance before it
 * loads, so even the same name gives a fresh one.
 */
#include "ui/images/AsyncLoadablePrefab.h"

#include "core/log/BDebug.h"

namespace Zelk {

using namespace engine;

DESCRIBE(AsyncLoadablePrefab, BASE(AsyncLoadable));

void AsyncLoadablePrefab::Show(const std::string& viewName, base::Delegate<SceneObject&> onInstantiated) {
    if (viewName.empty()) {
        BDebug::LogError(LogCat::Resources, "Trying to load image with empty name");
        return Hide();
    }
    Clear();
    Load<Template>(viewName, [this, onInstantiated](Asset<Template> view) {
        _instance = &view->Instantiate(&Owner());
        _instance->MoveToBack();
        _instance->SetActive(true);
        // By now the instance is active and in its place, so the callback can set it up.
        onInstantiated(*_instance);
    });
}

// Keeps the instance, merely inactive, but stops any load.
void AsyncLoadablePrefab::Hide() {
    Release();
    if (_instance) _instance->SetActive(false);
}

void AsyncLoadablePrefab::Clear() {
    Hide();
    if (_instance) std::exchange(_instance, nullptr)->Destroy();
}

}  // namespace Zelk
