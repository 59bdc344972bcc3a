/*
 * Turns drags, clicks and touches into movement or events. The panel and the scroll view take
 * theirs through the canvas handlers, while the catcher tests touches against a shape in the
 * world.
 */
#include "ui/helpers/Fingers.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Capsule.h"

namespace Zelk {

DESCRIBE(DraggablePanelComponent, BASE(engine::Component), FIELD(_draggedObject));
DESCRIBE(ScrollHelper, BASE(engine::Component), FIELD(_anotherRect));
DESCRIBE(MouseClickCatcher, BASE(engine::Component), METHOD(OnClick));

bool DraggablePanelComponent::OnBeginDrag(const engine::Pointer&) {
    _startPosition = _draggedObject->Position();
    return true;
}

void DraggablePanelComponent::OnDrag(const engine::Pointer& pointer) {
    // Reckoned from the start of the drag, so no error adds up: a pointer gone from x 100 to 130
    // puts the panel 30 right of _startPosition.
    _draggedObject->SetPosition(_startPosition + engine::Vec3(pointer.position - pointer.start));
}

void ScrollHelper::OnPointerClick(const engine::Pointer& pointer) {
    if (_anotherRect->IsDragged()) return;
    _anotherRect->StopMoving();
    OnClick(pointer.position);
}

void MouseClickCatcher::OnTouch(const engine::Gesture& touch) {
    const auto* camera = engine::Camera::Main();
    const auto* shape = GetComponent<engine::Capsule>();
    if (!camera || !shape || engine::Touches::IsOverUi(touch.position)) return;
    // The screen point is brought to the owner's depth before the flat test.
    if (shape->OverlapPoint(camera->ScreenRay(touch.position).AtDepth(Owner().Position().z).Xy())) Clicked();
}

}  // namespace Zelk
