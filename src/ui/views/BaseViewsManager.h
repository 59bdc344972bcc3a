#pragma once

#include "base/OrderedMap.h"
#include "base/Text.h"
#include "core/context/IContext.h"
#include "engine/scene/Template.h"

namespace Zelk {

class BaseController;

// What screens and modals have in common: their controllers and the views that belong to them. Controllers whose types
// name the same template share one view.
class BaseViewsManager : public engine::Component {
public:
    DESCRIBED;

protected:
    struct ControllerView {
        int type = 0;
        std::string prefab;  // its template
        std::shared_ptr<BaseController> controller;
        base::Ref<engine::SceneObject> object;
        base::Async<> loading;
        bool hasFailed = false;  // there is no such view; it is tried again when somebody asks for it again
    };

    // The asset of that view.
    std::string TemplateOf(const std::string& prefab) const;
    // Starts to load the view that the controller still lacks. Done at once if it is here already.
    void PreloadView(ControllerView& entry);
    void Bind(ControllerView& entry, engine::SceneObject* view);
    ControllerView* FindEntry(const BaseController& controller);
    // Somebody else has the same view object.
    bool IsShared(const ControllerView& entry) const;
    // Unless it is shared.
    void DestroyView(ControllerView& entry);

    base::OrderedMap<int, ControllerView> ControllerViewMap;  // by type
    std::string _folder;                                      // of its templates
    base::Ref<engine::SceneObject> _root;                     // what its views stand on

private:
    base::Async<> LoadView(int type, std::string prefab);
    engine::SceneObject* FindView(const std::string& prefab) const;
};

}  // namespace Zelk
