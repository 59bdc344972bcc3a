/*
 * Lays out the active children of a list from the top down. Refresh gathers cells until the next
 * one does not fit, lets PlaceRow set that row, and adds the returned height to its running sum,
 * which becomes the list's own height.
 */
#include "store/shop/StoreGrid.h"

namespace Zelk {

DESCRIBE(StoreGridCell, BASE(engine::Component), FIELD(RelativeWidth), FIELD(IgnoreSize));
DESCRIBE(StoreGrid, BASE(engine::Component), FIELD(_topPadding), FIELD(_bottomPadding), FIELD(_verticalSpacing),
         FIELD(_horizontalRelativeSpacing));

void StoreGrid::Refresh() {
    constexpr int wholeRow = 100;
    std::vector<StoreGridCell*> row;
    float height = _topPadding;
    int room = wholeRow;
    for (engine::SceneObject* child : Owner().Children()) {
        if (!child->Active() || !child->Rect()) continue;
        auto& cell = child->GetOrAddComponent<StoreGridCell>();
        // Spacing does not count here: widths of 50 and 30 leave 20, so another 30 begins a new
        // row.
        if (room < cell.RelativeWidth) {
            height += PlaceRow(std::exchange(row, {}), height) + _verticalSpacing;
            room = wholeRow;
        }
        room -= cell.RelativeWidth;
        row.push_back(&cell);
    }
    height += PlaceRow(row, height) + _bottomPadding;
    Owner().Rect()->SetSizeDelta({Owner().Rect()->SizeDelta().x, height});
}

float StoreGrid::PlaceRow(const std::vector<StoreGridCell*>& row, float top) const {
    float height = 0;
    // Starts one gap below zero, since the loop adds a gap for each cell: two cells of 50 with a
    // gap of 4 make 104, and the second spans 54/104 to 1.
    int total = -_horizontalRelativeSpacing;
    for (const StoreGridCell* cell : row) {
        height = std::max(height, cell->Owner().Rect()->SizeDelta().y);
        total += cell->RelativeWidth + _horizontalRelativeSpacing;
    }
    const auto share = [total](int width) { return float(width) / float(std::max(total, 1)); };
    int left = 0;
    for (const StoreGridCell* cell : row) {
        engine::RectTransform& rect = *cell->Owner().Rect();
        if (cell->IgnoreSize) {
            rect.SetAnchors({{0.5f, 1}, {0.5f, 1}});
        } else {
            rect.SetAnchors({{share(left), 1}, {share(left + cell->RelativeWidth), 1}});
            rect.SetSizeDelta({0, rect.SizeDelta().y});
        }
        // The offset is to the middle of the row: a row 200 high that begins at 50 puts its tiles
        // at -150.
        rect.SetAnchoredPosition({0, -top - height / 2});
        left += cell->RelativeWidth + _horizontalRelativeSpacing;
    }
    return height;
}

}  // namespace Zelk
