#pragma once

#include "base/OrderedMap.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"

namespace Zelk {

// Makes the elements of the two columns when they are first needed. Their views lie in content/views/hud.
class EventHudManager : public engine::Component {
public:
    DESCRIBED;
    // For features that make one element for each of their things, such as baskets: raised whenever the HUD shows.
    base::Event<> Refreshing;

    void Init(IContext& context);
    void Refresh();  // asks the rule of each row of HudAssetReferenceConfig

    // Hidden until its TryToShow. Null, and logged, if there is no such view.
    GenericHudDrivenHudComponent* Make(const std::string& viewName);

private:
    void OnUpdate() override;
    void LookForNewcomers();

    base::Ref<engine::SceneObject> _container;
    base::Ref<IContext> _context;
    base::OrderedMap<std::string, base::Ref<GenericHudDrivenHudComponent>> _instantiatedHudElements;
    std::vector<base::Ref<GenericHudDrivenHudComponent>> _all;
    bool _wasReachable = true;
    double _nextLook = 0;
};

}  // namespace Zelk
