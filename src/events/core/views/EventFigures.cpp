/*
 * Measures a figure by the sprites on its bones and scales its object to fill a rectangle, and
 * moves a tile's picture to a stored place with a tween. Init comes before StartFlying, since the
 * flight reads the target kept there.
 */
#include "events/core/views/EventFigures.h"

#include <algorithm>
#include <limits>

namespace Zelk {

DESCRIBE(SpineUIScaler, BASE(engine::Component), FIELD(_spine), FIELD(_targetSizeRect));
DESCRIBE(GameEventFlyingTile, BASE(engine::Component), FIELD(_animator), FIELD(_image), FIELD(_flyScoreEasing));

bool SpineUIScaler::Refresh() {
    if (!_spine || !_targetSizeRect || !_spine->motion) return false;
    constexpr float far = std::numeric_limits<float>::max();
    // The box starts inside out, so the first sprite sets all its sides. With no sprite at all max
    // stays below min, and the check after the loop returns false before anything is divided. A
    // drawing 200 wide in a room of 100 gets the scale 0.5.
    engine::Vec2 min{far, far}, max{-far, -far};
    for (const auto& bone : _spine->motion->list) {
        const engine::Sprite* drawing = bone->sprite.Get();
        if (!drawing) continue;
        const engine::Vec2 end = drawing->place + drawing->size;
        min = {std::min(min.x, drawing->place.x), std::min(min.y, drawing->place.y)};
        max = {std::max(max.x, end.x), std::max(max.y, end.y)};
    }
    const engine::Vec2 room = _targetSizeRect->Size();
    if (max.x <= min.x || max.y <= min.y || room.x <= 0) return false;
    _spine->Owner().SetLocalScale({room.x / (max.x - min.x), room.y / (max.y - min.y), 1});
    return true;
}

void GameEventFlyingTile::Init(engine::Asset<engine::Sprite> sprite, engine::Vec3 targetPosition, bool isMaster) {
    _image->sprite = std::move(sprite);
    _targetPosition = targetPosition;
    _animator->SetEnabled(isMaster);
}

base::Async<> GameEventFlyingTile::StartFlying(float flyDuration) {
    return engine::Tween::Move(_image->Owner(), _targetPosition, flyDuration).SetEase(_flyScoreEasing).Done();
}

}  // namespace Zelk
