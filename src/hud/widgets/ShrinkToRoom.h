#pragma once

#include "engine/ui/LayoutGroup.h"

namespace Zelk {

// A HorizontalLayout that has no room for so many gets smaller as a whole.
inline void ShrinkToRoom(engine::SceneObject& row, size_t count, float widthOfOne) {
    const auto* layout = row.GetComponent<engine::HorizontalLayout>();
    if (!layout || layout->fitWidth || count == 0) return;
    const float wanted = float(count) * (widthOfOne + layout->spacing) - layout->spacing;
    const float scale = std::min(1.0f, row.Rect()->Size().x / wanted);
    row.SetLocalScale({scale, scale, 1});
}

}  // namespace Zelk
