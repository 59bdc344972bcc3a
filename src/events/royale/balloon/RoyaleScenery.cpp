/*
 * Places a scenery layer by the step of the round, at once or in a glide. Both ways end the glide
 * under way first, so that two never pull at one layer.
 */
#include "events/royale/balloon/RoyaleScenery.h"

#include "engine/ui/RectTransform.h"
#include "events/royale/RoyaleEvent.h"

namespace Zelk {

DESCRIBE(RoyaleBalloonMovableObject, BASE(engine::Component), FIELD(_startPosY), FIELD(_endPosY));
DESCRIBE(RoyaleEventCentralObjectView, BASE(engine::Component), FIELD(_transformToFollow));

// Step 0 gives _startPosY and the last step _endPosY, with even spacing between; x stays as it is.
engine::Vec2 RoyaleBalloonMovableObject::PlaceAt(int step) const {
    return {Owner().Rect()->AnchoredPosition().x, std::lerp(_startPosY, _endPosY, float(step) / RoyaleEvent::LastStep)};
}

void RoyaleBalloonMovableObject::SetToStep(int step) {
    _tweener.Kill();
    Owner().Rect()->SetAnchoredPosition(PlaceAt(step));
}

void RoyaleBalloonMovableObject::MoveToStep(int step, float seconds) {
    _tweener.Kill();
    _tweener = engine::Tween::MoveAnchored(Owner(), PlaceAt(step), seconds).SetEase(engine::Ease::InOutSine);
}

}  // namespace Zelk
