#pragma once

#include "engine/ui/Button.h"

namespace Zelk {

// A tap on its button counts for another one: a whole card that does what the button on it does.
class ButtonDelegate : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnTap();

    base::Ref<engine::Button> _ownButton, _delegateButton;  // the own one: that beside it
    bool _ignoreInteractability = true;
};

}  // namespace Zelk
