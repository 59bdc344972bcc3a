#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace Zelk {

// Tabs, of which one is open: in front, and with its page shown.
class TabBar : public engine::Component {
public:
    DESCRIBED;
    int selected = 0;

    void Select(int index);
    base::Event<int> Selected;  // by the player or by code, when it is another one

protected:
    void OnCreate() override;

private:
    void Show();

    std::vector<base::Ref<engine::Button>> _tabs;
    std::vector<base::Ref<engine::SceneObject>> _pages;  // may be fewer
    engine::Asset<engine::Sprite> _on{"tab_on"}, _off{"tab_off"};
};

}  // namespace Zelk
