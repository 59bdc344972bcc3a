#pragma once

#include "base/OrderedMap.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"

namespace Zelk {

// Makes the elements of the two columns when they are first needed. Their views lie in content/views/hud.
class EventHudManager : public engine::Component {
public:
    DESCRIBED;
    // Raised whenever the HUD shows, and each second while the player stands there at rest: the time to notice that a
    // day, an offer or an event has begun or ended. Features that make one element for each of their things do so now.
    base::Event<> Refreshing;

    void Init(IContext& context);
    void Refresh();  // asks the rule of each row of HudAssetReferenceConfig

    // Hidden until its TryToShow. Null, and logged, if there is no such view.
    GenericHudDrivenHudComponent* Make(const std::string& viewName);

private:
    void OnUpdate() override;
    bool IsAtRest() const;
    void MakeNewcomers();

    base::Ref<engine::SceneObject> _container;
    base::Ref<IContext> _context;
    base::OrderedMap<std::string, base::Ref<GenericHudDrivenHudComponent>> _instantiatedHudElements;
    std::vector<base::Ref<GenericHudDrivenHudComponent>> _all;
    bool _wasReachable = true;
    double _nextRefresh = 0;
};

}  // namespace Zelk
