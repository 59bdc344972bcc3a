#pragma once

#include "engine/ui/Button.h"

namespace Zelk {

// A bubble that its button opens and closes, and that goes with a touch anywhere else.
class GenericInfoPanel : public engine::Component {
public:
    DESCRIBED;
    base::Event<> Opened;

    void Show();
    void Show(float delay);  // nothing comes of it if the panel is switched off before
    void Hide();
    void Switch();
    bool IsShown() const { return _panel->Active(); }

protected:
    void OnCreate() override;
    void OnDisable() override { Hide(); }
    void OnLateUpdate() override;

private:
    base::Async<> ShowLater(float delay);

    base::Ref<engine::SceneObject> _panel;
    base::Ref<engine::Button> _invokeButton;
    bool _justShown = false, _wasTouched = false;
};

}  // namespace Zelk
