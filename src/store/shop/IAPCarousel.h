#pragma once

#include "ui/widgets/lists/PagedScroll.h"

namespace Zelk {

// "shop/Carousel": tiles side by side, which take turns by themselves while no finger holds them.
class IAPCarousel : public engine::Component {
public:
    DESCRIBED;

    // Empty it first: its pages belong to whoever has added them.
    void AddChild(engine::SceneObject& page, float width);
    void FinishSetup();       // it becomes as high as its pages, and begins with the first
    void ShowPage(int page);  // at once, unless it is turning

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    base::Ref<PagedScroll> _pages;
    base::Ref<engine::SceneObject> _root;
    float _autoScrollDueTime = 1, _autoScrollDelayTime = 1;  // seconds of the first page, and of each later one
    float _extraHeight = 0;                                  // for the dots
    std::optional<float> _countdown;
};

}  // namespace Zelk
