#include "ui/components/StateSwitcher.h"

namespace Zelk {

DESCRIBE(GameObjectSetActiveSwitcher::GameObjectWithState, FIELD(stateValue), FIELD(gameObject));
DESCRIBE(GameObjectSetActiveSwitcher, BASE(engine::Component), FIELD(_objectByStates), FIELD(_currentState));

void GameObjectSetActiveSwitcher::UpdateObjects() {
    for (const auto& [mask, object] : _objectByStates) {
        if (object) object->SetActive((mask & _currentState) != 0);
    }
}

}  // namespace Zelk
