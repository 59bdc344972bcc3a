#pragma once

#include "engine/ui/ScrollView.h"

namespace Zelk {

// Lets the player move a panel by this object.
class DraggablePanelComponent : public engine::Component, public engine::DragHandler {
public:
    DESCRIBED;
    bool OnBeginDrag(const engine::Pointer&) override;
    void OnDrag(const engine::Pointer& pointer) override;
    void OnEndDrag(const engine::Pointer&) override {}

private:
    base::Ref<engine::SceneObject> _draggedObject;
    engine::Vec3 _startPosition;
};

// Hands the drags on this object to a scroll view elsewhere, and tells of taps, which stop that view.
class ScrollHelper : public engine::Component, public engine::DragHandler, public engine::ClickHandler {
public:
    DESCRIBED;
    base::Event<engine::Vec2> OnClick;

    bool OnBeginDrag(const engine::Pointer& pointer) override { return _anotherRect->OnBeginDrag(pointer); }
    void OnDrag(const engine::Pointer& pointer) override { _anotherRect->OnDrag(pointer); }
    void OnEndDrag(const engine::Pointer& pointer) override { _anotherRect->OnEndDrag(pointer); }
    void OnPointerClick(const engine::Pointer& pointer) override;

private:
    base::Ref<engine::ScrollView> _anotherRect;
};

// Tells of a press on the Capsule beside it, in the world, unless a canvas has caught that.
class MouseClickCatcher : public engine::Component {
public:
    DESCRIBED;
    base::Event<> Clicked;
    void OnClick() { Clicked(); }

protected:
    void OnEnable() override { engine::Touches::TouchStart.Add(this, &MouseClickCatcher::OnTouch); }
    void OnDisable() override { engine::Touches::TouchStart.RemoveAll(this); }

private:
    void OnTouch(const engine::Gesture& touch);
};

}  // namespace Zelk
