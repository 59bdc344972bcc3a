/*
 * Couples a handle with a ScrollView in both directions. Each late update places the handle by the
 * view's position, while a press or drag works out a position from the finger and sets it on the
 * view, so the handle follows through the view. Both use ShareInSight, where 1 means that there is
 * nothing to scroll.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

namespace Zelk {

ENUM(ScrollbarVisibility, Permanent, AutoHide, AutoHideAndExpandViewport);

// Shows which part of a ScrollView's content is in sight, and takes it to where the finger is. It runs the way that
// view does, along its right or lower edge.
class ScrollBar : public engine::Component, public engine::PointerDownHandler, public engine::DragHandler {
public:
    DESCRIBED;

    void OnPointerDown(const engine::Pointer& pointer) override {
        const engine::Rect track = Owner().Rect()->Rect();
        const float share = ShareInSight();
        // The share is tested first: it is 1 when there is no view, which keeps the later tests
        // from reading a null _scroll, and it would make the division by 1 - share one by zero.
        if (share >= 1 || !_scroll->scrollable || Along(track.Size()) <= 0) return;
        const float finger =
            Along(engine::Canvas::LocalPoint(Owner(), pointer.position) - track.Min()) / Along(track.Size());
        // The finger holds the middle of the handle. With a share of 0.2, a finger at 0.5 gives
        // (0.5 - 0.1) / 0.8 = 0.5, and one at 0.1 or less gives 0.
        const float position = engine::Clamp01((finger - share / 2) / (1 - share));
        _scroll->SetNormalizedPosition({position, position});
    }
    bool OnBeginDrag(const engine::Pointer&) override { return ShareInSight() < 1; }
    void OnDrag(const engine::Pointer& pointer) override { OnPointerDown(pointer); }
    void OnEndDrag(const engine::Pointer&) override {}

protected:
    void OnLateUpdate() override {
        if (!_scroll) return;
        const float share = ShareInSight();
        // The handle travels only over what its own length leaves free: with a share of 0.2 it
        // starts at 0.8 at most and so ends at 1.
        const float start = engine::Clamp01(Along(_scroll->NormalizedPosition())) * (1 - share);
        _handle->SetAnchors(_scroll->horizontal ? engine::AnchorBox{{start, 0}, {start + share, 1}}
                                                : engine::AnchorBox{{0, start}, {1, start + share}});
        const bool isShown = share < 1 || visibility == ScrollbarVisibility::Permanent;
        _track->SetActive(isShown);
        if (visibility == ScrollbarVisibility::AutoHideAndExpandViewport && _viewport) MakeRoom(isShown);
    }
    bool NeedsRect() const override { return true; }

private:
    float Along(engine::Vec2 size) const { return _scroll->horizontal ? size.x : size.y; }

    // Never less than a finger can see.
    float ShareInSight() const {
        if (!_scroll || !_scroll->content) return 1;
        const float whole = Along(_scroll->content->Size()), window = Along(_scroll->Owner().Rect()->Size());
        // A window of 500 on content of 2000 gives 0.25; on 10000 it would be 0.05 and is raised
        // to 0.1. An excess of up to 0.01 counts as fitting.
        return whole > window + 0.01f ? std::max(window / whole, 0.1f) : 1;
    }

    void MakeRoom(bool isShown) {
        const engine::Vec2 size = Owner().Rect()->Size();
        engine::Vec4 inset = _viewport->Inset();
        // A reference into the local inset, so the exchange below writes the new room there, and
        // the viewport is set only when the value differs.
        float& edge = _scroll->horizontal ? inset.y : inset.z;
        const float room = isShown ? (_scroll->horizontal ? size.y : size.x) + spacing : 0;
        if (std::exchange(edge, room) != room) _viewport->SetInset(inset);
    }

    ScrollbarVisibility visibility = ScrollbarVisibility::Permanent;
    float spacing = 0;  // between the bar and the viewport that makes room for it
    base::Ref<engine::ScrollView> _scroll;
    base::Ref<engine::SceneObject> _track;  // all that is seen of it
    base::Ref<engine::RectTransform> _handle, _viewport;
};
DESCRIBE(ScrollBar, BASE(engine::Component), FIELD(visibility), FIELD(spacing), FIELD(_scroll), FIELD(_track),
         FIELD(_handle), FIELD(_viewport));

}  // namespace Zelk
