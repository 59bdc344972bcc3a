#pragma once

#include "engine/scene/Component.h"

namespace Zelk {

// For buttons and clips: switches its object on and off.
class ObjectEnabler : public engine::Component {
public:
    DESCRIBED;
    void Enable() { Owner().SetActive(true); }
    void Disable() { Owner().SetActive(false); }
};

}  // namespace Zelk
