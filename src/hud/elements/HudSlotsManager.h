#pragma once

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "engine/scene/Component.h"

namespace Zelk {

class GenericHudDrivenHudComponent;
class GenericHudManager;
class HudMoreButton;
class IScreensManager;

ENUM(HudSide, Left, Right);
ENUM(HideType, Hide, ForceHide, Destroy);

// Shares the places in the two columns out, as the table HudConfig says. An element holds one slot at most. Several
// rows may speak of the same slot, so a feature brings its own. Whoever finds all his slots taken stands after them.
//
// Only five elements stand beside the scene at once, two on an event's map, which is about itself: those with something
// to collect or to show, then those in the lowest slots. The others wait behind a button that lays them all out; a
// single one stands where that button would.
class HudSlotsManager : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;

    void InitializeByContext(IContext& context) override;

    // True if it has a place now, or needs none. One that it has pushed out looks for another.
    bool TryToShow(GenericHudDrivenHudComponent& element);
    void RefreshOnHide(GenericHudDrivenHudComponent& element, HideType hideType);
    // For one whose wish to be seen, or whose claim to a place, may have changed.
    void RearrangeSoon() { _isRearrangeDue = true; }

    // --- For the button ---
    size_t FoldedCount() const { return _folded.size(); }
    bool IsUnfolded() const { return _isUnfolded; }
    void SetUnfolded(bool isUnfolded);

protected:
    void OnLateUpdate() override;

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
    void StandAfterTheSlots(GenericHudDrivenHudComponent& element);
    void LeaveFullColumns();
    void Free(const GenericHudDrivenHudComponent& element);
    bool IsStanding(const GenericHudDrivenHudComponent& element) const;
    void PutInOrder();
    std::vector<base::Ref<GenericHudDrivenHudComponent>> Standing() const;  // the weakest last
    int MostElements() const;
    bool HasPlaceForAll() const;
    void Fold();
    void Rearrange();

    int _mostElements = 5, _mostOnEventMaps = 2;
    base::Ref<engine::SceneObject> _leftRoot, _rightRoot, _awaitingRoot;
    std::vector<base::Ref<engine::SceneObject>> _columns;  // in which room is looked for after the slots
    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<GenericHudManager> _hud;
    base::Ref<IScreensManager> _screens;
    std::vector<Slot> _slots;                                     // by their numbers
    std::vector<base::Ref<GenericHudDrivenHudComponent>> _after;  // those without a slot

    std::vector<base::Ref<GenericHudDrivenHudComponent>> _folded;
    base::Ref<HudMoreButton> _moreButton;
    bool _isUnfolded = false, _isRearrangeDue = false, _wasForced = false;
};

}  // namespace Zelk
