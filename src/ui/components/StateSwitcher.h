#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace Zelk {

// Shows those of its objects whose masks share a bit with the state, which is a value of any enumeration of flags:
//
//     "GameObjectSetActiveSwitcher": {"_objectByStates": [{"stateValue": 6, "gameObject": "@Okay"}]}
//     _buttons->SetCurrentState(ButtonTypes::Okay | ButtonTypes::Next);
class GameObjectSetActiveSwitcher : public engine::Component {
public:
    DESCRIBED;
    struct GameObjectWithState {
        DESCRIBED;
        int stateValue = 0;
        base::Ref<engine::SceneObject> gameObject;
    };

    int CurrentState() const { return _currentState; }
    void SetCurrentState(auto state) {
        if (std::exchange(_currentState, int(state)) != int(state)) UpdateObjects();
    }

protected:
    void OnEnable() override { UpdateObjects(); }

private:
    void UpdateObjects();

    std::vector<GameObjectWithState> _objectByStates;
    int _currentState = 0;
};

}  // namespace Zelk
