#pragma once

#include "engine/ui/Button.h"
#include "meta/city/wonders/Wonder.h"

namespace Zelk {

// The button of a wonder in the passport. It lights up while the wonder collects stars or can be restored.
class WonderRestoreButton : public engine::Component {
public:
    DESCRIBED;

    void Setup(const Wonder& wonder, base::Delegate<> buttonCallback);
    void Refresh(const Wonder& wonder);

private:
    void OnCreate() override;

    base::Ref<engine::Button> _restoreButton;
    base::Ref<engine::SceneObject> _targetLevelReachedHolder;
    base::Delegate<> _buttonCallback;
};

}  // namespace Zelk
