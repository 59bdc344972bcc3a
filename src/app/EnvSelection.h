#pragma once

#include "core/device/BuildFlags.h"
#include "engine/ui/Button.h"

namespace Zelk {

// Asks a developer, before the game starts, whose servers it shall talk to.
class EnvSelection : public engine::Component {
public:
    DESCRIBED;

    std::optional<EnvType> Selected;

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Button> _devButton, _stagingButton, _prodButton;
};

}  // namespace Zelk
