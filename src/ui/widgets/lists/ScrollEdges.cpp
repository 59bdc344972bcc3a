#include "engine/ui/CanvasPart.h"
#include "engine/ui/ScrollView.h"

namespace Zelk {

// Lets a list fade out at an end beyond which there is more, so that a row cut in two invites to scroll.
class ScrollEdges : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnLateUpdate() override {
        if (!_scroll || !_scroll->content) return;
        const float beyond = std::max(_scroll->content->Size().y - _scroll->Owner().Rect()->Size().y, 0.0f);
        const float below = engine::Clamp01(_scroll->VerticalPosition()) * beyond;
        _lower->alpha = engine::Clamp01(below / _softness);
        _upper->alpha = engine::Clamp01((beyond - below) / _softness);
    }

private:
    base::Ref<engine::ScrollView> _scroll;
    base::Ref<engine::CanvasGroup> _upper, _lower;
    float _softness = 40;  // how far it is scrolled until the edge is there in full
};
DESCRIBE(ScrollEdges, BASE(engine::Component), FIELD(_scroll), FIELD(_upper), FIELD(_lower), FIELD(_softness));

}  // namespace Zelk
