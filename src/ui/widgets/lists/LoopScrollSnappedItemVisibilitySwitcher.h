#pragma once

#include "ui/widgets/lists/LoopScroll.h"

namespace Zelk {

// Keeps one row of the list beside it in sight: while that row is scrolled past one of two roots, a copy stands there.
class LoopScrollSnappedItemVisibilitySwitcher : public engine::Component {
public:
    DESCRIBED;
    static constexpr int MIN_ITEMS_COUNT = 5;  // a list needs more rows than that

    bool isPaused = false;  // the copies stay as they are; a row that is pinned meanwhile shows none

    // The copies are made from that row's template, and filled as the row is. Below 0: none is pinned.
    void SetTargetListItemsIndex(int targetListIndex, bool snapToTop = true, bool snapToBottom = true);
    void Clear();
    bool isInitialized() const;

    // Null if it is not wanted.
    LoopScrollListItem* TopSnappedItemInstance() const { return _top.Get(); }
    LoopScrollListItem* BottomSnappedItemInstance() const { return _bottom.Get(); }
    float GetTopAnchor() const { return _topSnappedItemRoot->Owner().Position().y; }
    float GetBottomAnchor() const { return _bottomSnappedItemRoot->Owner().Position().y; }

protected:
    void OnLateUpdate() override;
    void OnDisable() override { Show(false, false); }

private:
    LoopScroll& List() const { return *base::Ref(GetComponent<LoopScroll>()); }
    LoopScrollListItem* InstantiateSnappedItem(engine::RectTransform& root) const;
    // By how much the row's upper edge lies above that of the root.
    float HeightAbove(const engine::RectTransform& root) const;
    void Show(bool top, bool bottom);

    base::Ref<engine::RectTransform> _topSnappedItemRoot, _bottomSnappedItemRoot;  // as wide as the rows
    base::Ref<LoopScrollListItem> _top, _bottom;
    int _currentListIndex = -1;
};

}  // namespace Zelk
