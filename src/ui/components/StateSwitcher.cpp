/*
 * Describes the switchers to the engine and sets each listed object active or not by comparing its
 * mask with the state, bit by bit.
 */
#include "ui/components/StateSwitcher.h"

#include "ui/components/StatusSwitchers.h"

namespace Zelk {

DESCRIBE(GameObjectSetActiveSwitcher::GameObjectWithState, FIELD(stateValue), FIELD(gameObject));
DESCRIBE(GameObjectSetActiveSwitcher, BASE(engine::Component), FIELD(_objectByStates), FIELD(_currentState));
DESCRIBE(GenericStatusButtonSwitcher, BASE(GameObjectSetActiveSwitcher));
DESCRIBE(EntityStatusButtonSwitcher, BASE(GameObjectSetActiveSwitcher));
DESCRIBE(EntityStatusObjectSwitcher, BASE(GameObjectSetActiveSwitcher));

void GameObjectSetActiveSwitcher::UpdateObjects() {
    for (const auto& [mask, object] : _objectByStates) {
        // Mask 6 shows for state 2 or 4, not for 1; state 0 hides all.
        if (object) object->SetActive((mask & _currentState) != 0);
    }
}

}  // namespace Zelk
