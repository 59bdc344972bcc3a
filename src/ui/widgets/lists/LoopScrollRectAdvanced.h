#pragma once

#include "engine/ui/ScrollView.h"
#include "ui/widgets/lists/LoopScrollListItem.h"

#include <map>

namespace Zelk {

// A template of cells, and which cells it is for. Without indexes it is for all that no other one names.
struct SrollItemData {
    DESCRIBED;
    base::Ref<LoopScrollListItem> Prefab;
    std::vector<int> IndexsToShow;
    int OverridePoolSize = -1;
};

// Cells of one size that are known by their number only: in a grid, sideways, or without end. It runs the way its
// ScrollView does, and only cells in sight have a view. Rows that differ in height or change places are a LoopScroll.
class LoopScrollRectAdvanced : public engine::Component {
public:
    DESCRIBED;
    std::vector<SrollItemData> PrefabsList;  // the first one gives the size
    int totalCount = 0;                      // below 0: endless both ways, and numbers go below 0 too
    int constraintCount = 1;                 // cells side by side in one line
    int poolSize = 5;
    float spacing = 0;
    bool reverseDirection = false;  // its start is the last cell

    // Begins anew, so many cells from its start or from its end.
    void RefillCells(int offset = 0) { Refill(offset, reverseDirection); }
    void RefillCellsFromEnd(int offset = 0) { Refill(offset, !reverseDirection); }
    // After a change of what the cells show or of their count. It stays where it is.
    void RefreshCells();
    void ClearCells();
    void InstantFocusOnListItem(int index);

    int SpawnedItemStartIndex() const { return _cells.empty() ? 0 : _cells.begin()->first; }
    int SpawnedItemEndIndex() const { return _cells.empty() ? 0 : _cells.rbegin()->first + 1; }
    LoopScrollListItem* ViewOf(int index) const;  // null if it has none

    base::Event<LoopScrollListItem&, int> OnNextItemInit;  // after the cell's own OnInit

protected:
    void OnStart() override;
    void OnLateUpdate() override;
    bool NeedsRect() const override { return true; }

private:
    engine::ScrollView& Scroll() const { return *GetComponent<engine::ScrollView>(); }
    engine::RectTransform& Content() const { return *Scroll().content; }
    bool IsEndless() const { return totalCount < 0; }
    bool HasTemplates() const { return !PrefabsList.empty() && PrefabsList.front().Prefab; }
    int CellsInLine() const { return std::max(constraintCount, 1); }
    int LineOf(int index) const;
    float Along(engine::Vec2 size) const { return Scroll().horizontal ? size.x : size.y; }
    engine::Vec2 Pitch() const;  // from one cell to the next
    float WindowLength() const { return Along(Owner().Rect()->Size()); }
    float Scrolled() const;
    void SetScrolled(float points);

    void Refill(int offset, bool fromEnd);
    void Measure();
    void JumpTo(int line, float intoWindow);
    void ShowCells();
    void Spawn(int index);
    void Place(LoopScrollListItem& cell, int index);
    void PlaceCells();
    void ReleaseOutside(int first, int end);

    std::map<int, base::Ref<LoopScrollListItem>> _cells;
    int _firstLine = 0;  // the line at the start of the content; only an endless list moves it
    bool _wasFilled = false;
};

}  // namespace Zelk
