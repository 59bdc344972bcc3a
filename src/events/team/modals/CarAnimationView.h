#pragma once

#include "engine/motion/Skeleton.h"
#include "engine/scene/Template.h"

namespace Zelk {

// The event's car, which drives one stretch of its road for each chest that is reached. Its clips know the way.
class CarAnimationView : public engine::Component {
public:
    DESCRIBED;

    void CreateCar(const engine::Asset<engine::Template>& view);
    // The index is the number of chests reached, 0 to 3.
    void SetToMilestoneIndex(int index);
    void AnimateToMilestoneIndex(int target);

private:
    base::Ref<engine::SceneObject> _car;
    base::Ref<engine::Skeleton> _skeleton;
    int _milestoneIndex = 0;
};

}  // namespace Zelk
