#pragma once

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "engine/scene/Component.h"

namespace Zelk {

class GenericHudDrivenHudComponent;

ENUM(HudSide, Left, Right);
ENUM(HideType, Hide, ForceHide, Destroy);

// Shares the places in the two columns out, as the table HudConfig says. An element holds one slot at most. Several
// rows may speak of the same slot, so a feature brings its own.
class HudSlotsManager : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;
    void InitializeByContext(IContext& context) override;

    // True if it has a slot now, or needs none. One that it has pushed out looks for another, or is hidden.
    bool TryToShow(GenericHudDrivenHudComponent& element);
    void RefreshOnHide(GenericHudDrivenHudComponent& element, HideType hideType);

private:
    struct Slot {
        int number;
        HudSide side;
        base::OrderedMap<std::string, int> ranks;  // by SlotUid; the lowest wins
        base::Ref<GenericHudDrivenHudComponent> occupant;
    };

    void UpdateConfigs(const ConfigUpdate& update);
    void InitSlots();
    Slot& SlotAt(HudSide side, int number);
    void Take(Slot& slot, GenericHudDrivenHudComponent& element);
    void Free(const GenericHudDrivenHudComponent& element);

    base::Ref<engine::SceneObject> _leftRoot, _rightRoot, _awaitingRoot;
    base::Ref<IConfig> _config;
    std::vector<Slot> _slots;  // by their numbers
};

}  // namespace Zelk
