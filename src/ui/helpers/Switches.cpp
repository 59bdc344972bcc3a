/*
 * Switches objects and animators off on a call, and shows objects by category.
 */
#include "ui/helpers/Switches.h"

namespace Zelk {

DESCRIBE(GameObjectDisabler, BASE(engine::Component), METHOD(Disable));
DESCRIBE(DisableOnDisable, BASE(engine::Component));
DESCRIBE(DisableAnimatorOnTrigger, BASE(engine::Component), FIELD(_animator), METHOD(DisableAnimator));
DESCRIBE(ObjectForStates, FIELD(Object), FIELD(Mask));
DESCRIBE(QuestCategorySetter, BASE(engine::Component), FIELD(_objects), FIELD(_state));

void DisableAnimatorOnTrigger::DisableAnimator() {
    if (_animator) _animator->SetEnabled(false);
}

void QuestCategorySetter::SetState(QuestCategory state) {
    // Kept so that OnEnable can apply it again.
    _state = state;
    for (const auto& [object, mask] : _objects) {
        // Masks are bits: a category of value 4 shows an object with mask 6 and hides one with
        // mask 3.
        if (object) object->SetActive((int(state) & mask) != 0);
    }
}

}  // namespace Zelk
