#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace Zelk {

// Blocks the whole screen while something runs that the player must wait for, and for ten seconds at most.
class ActivityDimmer : public engine::Component {
public:
    DESCRIBED;
    static constexpr double Duration = 10;

    static void Show();  // the ten seconds begin anew
    static void Hide();
    static bool IsShown() { return _instance && _instance->Owner().Active(); }

protected:
    void OnUpdate() override;

private:
    static inline base::Ref<ActivityDimmer> _instance;
    double _end = 0;
};

}  // namespace Zelk
