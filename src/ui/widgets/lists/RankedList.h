#pragma once

#include "ui/widgets/lists/LoopScrollAnimaionController.h"

namespace Zelk {

class LoopScrollSnappedItemVisibilitySwitcher;

// A leaderboard, "widgets/RankedList": the own row never leaves the sight, and is seen to climb. The rows' templates
// and models are the caller's.
class RankedList : public engine::Component {
public:
    DESCRIBED;

    // With the own row in the middle; below 0 there is none. A climb that still plays is cut short.
    void Show(std::vector<ListItemData> rows, int ownIndex);
    // Newer figures for the same list, which stays where it is scrolled to.
    void Refresh(std::vector<ListItemData> rows, int ownIndex);
    // The own row goes to that place and the others make room. Then all rows are filled anew.
    base::Async<> ClimbTo(int index, HighlightedMoveCallbacks callbacks = {});

    int OwnIndex() const { return _ownIndex; }
    LoopScroll& List() const { return *GetComponent<LoopScroll>(); }
    LoopScrollSnappedItemVisibilitySwitcher& Pinned() const;

private:
    int _ownIndex = -1;
    int _fillings = 0;  // so that a climb knows whether the list is still its own
};

}  // namespace Zelk
