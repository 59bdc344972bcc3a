/*
 * Compares each item's world rectangle, widened by a margin, with that of the mask, and switches
 * the item on or off.
 */
#include "ui/culling/ListCulling.h"

namespace Zelk {

DESCRIBE(AutoDisableNotVisibleListItemsInScrollWithMask, BASE(engine::Component), FIELD(_maskRect), FIELD(_xExpand),
         FIELD(_yExpand));

void AutoDisableNotVisibleListItemsInScrollWithMask::OnLateUpdate() {
    if (!_maskRect) return SetEnabled(false);
    std::erase_if(_listItems, [](const auto& item) { return !item; });
    const engine::Rect mask = _maskRect->WorldRect();
    // Halved, as it is added on both sides: _xExpand 40 at scale 0.5 gives 10 on each.
    const engine::Vec2 margin = engine::Vec2{_xExpand, _yExpand} * (_maskRect->Owner().WorldScale().x / 2);
    for (const auto& item : _listItems) {
        const engine::Rect rect = item->WorldRect();
        const engine::Vec2 min = engine::Vec2{rect.x, rect.y} - margin, max = rect.Max() + margin;
        // Merely touching the mask does not count as seen.
        const bool isSeen = mask.Max().x > min.x && mask.x < max.x && mask.Max().y > min.y && mask.y < max.y;
        if (item->Owner().Active() != isSeen) item->Owner().SetActive(isSeen);
    }
}

}  // namespace Zelk
