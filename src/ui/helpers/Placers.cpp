/*
 * Copies world positions, so the objects may have different parents. Refresh needs its target to
 * be set.
 */
#include "ui/helpers/Placers.h"

namespace Zelk {

DESCRIBE(CopyCoordsComponent, BASE(engine::Component), FIELD(_target), FIELD(_copyX), FIELD(_copyY), METHOD(Refresh));
DESCRIBE(SetGlobalPosition, BASE(engine::Component), FIELD(_localTarget), FIELD(_globalTarget),
         METHOD(SetGlobalWaypoint));

void CopyCoordsComponent::Refresh() {
    const engine::Vec3 own = Owner().Position(), other = _target->Position();
    // Depth stays its own: with only _copyX, own (1, 2, 3) and other (7, 8, 9) give (7, 2, 3).
    Owner().SetPosition({_copyX ? other.x : own.x, _copyY ? other.y : own.y, own.z});
}

void SetGlobalPosition::SetGlobalWaypoint() {
    if (_localTarget && _globalTarget) _globalTarget->SetPosition(_localTarget->Position());
}

}  // namespace Zelk
