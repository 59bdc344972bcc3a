#pragma once

#include "engine/ui/RectTransform.h"

namespace Zelk {

// How a tile stands in the store's list. One without this takes a whole row.
class StoreGridCell : public engine::Component {
public:
    DESCRIBED;
    int RelativeWidth = 100;  // a row holds 100
    bool IgnoreSize = false;  // it keeps its width, in the middle of the row
};

// Puts its active children into rows, whose tiles share the whole width in proportion, and is as high as they are.
class StoreGrid : public engine::Component {
public:
    DESCRIBED;
    void Refresh();

protected:
    bool NeedsRect() const override { return true; }

private:
    float PlaceRow(const std::vector<StoreGridCell*>& row, float top) const;  // returns its height

    float _topPadding = 0, _bottomPadding = 0, _verticalSpacing = 0;
    int _horizontalRelativeSpacing = 0;
};

}  // namespace Zelk
