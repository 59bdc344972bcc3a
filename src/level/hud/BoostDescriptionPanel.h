#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

// While a booster is in hand: all but the board and the bar lies in the dark, and this says what it does.
class BoostDescriptionPanel : public engine::Component {
public:
    DESCRIBED;

    void Show(const std::string& sprite, const std::string& name, const std::string& description);
    void Hide();
    bool IsShown() const { return _body->Active(); }

private:
    base::Ref<engine::SceneObject> _body;
    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _name, _description;
};

}  // namespace Zelk
