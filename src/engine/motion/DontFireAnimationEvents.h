#pragma once

#include "engine/scene/Component.h"

namespace engine {

// The Animator beside it plays its clips without their events: a second copy of a figure makes no second noise. Whoever
// expects a method is still called at the clip's end.
class DontFireAnimationEvents : public Component {
public:
    DESCRIBED;
};

}  // namespace engine
