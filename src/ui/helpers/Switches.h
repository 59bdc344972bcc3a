#pragma once

#include "config/tables/QuestTypes.h"
#include "engine/motion/Animator.h"

// What lets a view or a clip switch its own parts.
namespace Zelk {

class GameObjectDisabler : public engine::Component {
public:
    DESCRIBED;
    void Disable() { Owner().SetActive(false); }
};

// Does not come back with its parent: a hint that is to be seen once.
class DisableOnDisable : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnDisable() override { Owner().SetActive(false); }
};

// For the last event of a clip that is to stop its own animator.
class DisableAnimatorOnTrigger : public engine::Component {
public:
    DESCRIBED;
    void DisableAnimator();

private:
    base::Ref<engine::Animator> _animator;
};

struct ObjectForStates {
    DESCRIBED;
    base::Ref<engine::SceneObject> Object;
    int Mask = 0;
};

// Shows those of its objects whose mask has the category.
class QuestCategorySetter : public engine::Component {
public:
    DESCRIBED;
    void SetState(QuestCategory state);

protected:
    void OnEnable() override { SetState(_state); }

private:
    std::vector<ObjectForStates> _objects;
    QuestCategory _state = QuestCategory::WL;
};

}  // namespace Zelk
