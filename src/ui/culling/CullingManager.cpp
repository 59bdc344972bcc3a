/*
 * Markers put the canvas or camera beside them into one shared list when they are created. Start
 * switches off what is active in it, and the hold it returns undoes that.
 */
#include "ui/culling/CullingManager.h"

#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

namespace {

std::vector<base::Ref<engine::Component>> cullable;

void RegisterForCulling(engine::Component* component) {
    // Clears out what has been destroyed, so that dead references do not pile up.
    std::erase_if(cullable, [](const auto& known) { return !known; });
    if (component) cullable.emplace_back(component);
}

}  // namespace

class CanvasCulling : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnCreate() override { RegisterForCulling(GetComponent<engine::Canvas>()); }
};
DESCRIBE(CanvasCulling, BASE(engine::Component));

class CameraCulling : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnCreate() override { RegisterForCulling(GetComponent<engine::Camera>()); }
};
DESCRIBE(CameraCulling, BASE(engine::Component));

base::Hold CullingManager::Start() {
    auto culled = cullable;
    std::erase_if(culled, [](const auto& component) { return !component || !component->IsActive(); });
    for (const auto& component : culled) component->SetEnabled(false);
    // The hold has its own copy of the list, so what registers later is left alone.
    return base::Hold([culled] {
        for (const auto& component : culled) {
            if (component) component->SetEnabled(true);
        }
    });
}

}  // namespace Zelk
