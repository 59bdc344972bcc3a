/*
 * Fills a leaderboard, keeps the own row pinned and plays its climb to another place. Show is
 * Refresh followed by a scroll, and ClimbTo takes the pin away while the animation runs. Refresh
 * raises _fillings, by which a waiting climb learns that its rows were replaced.
 */
#include "ui/widgets/lists/RankedList.h"

#include "ui/widgets/lists/LoopScrollSnappedItemVisibilitySwitcher.h"

namespace Zelk {

DESCRIBE(RankedList, BASE(engine::Component));

LoopScrollSnappedItemVisibilitySwitcher& RankedList::Pinned() const {
    return *GetComponent<LoopScrollSnappedItemVisibilitySwitcher>();
}

void RankedList::Show(std::vector<ListItemData> rows, int ownIndex) {
    Refresh(std::move(rows), ownIndex);
    if (IsActive()) List().ScrollTo(std::max(0, ownIndex));
}

void RankedList::Refresh(std::vector<ListItemData> rows, int ownIndex) {
    _fillings++;
    GetComponent<LoopScrollAnimaionController>()->StopAllAnimations();
    _ownIndex = ownIndex;
    List().contentModel = std::move(rows);
    List().RefreshVisibleLayout();
    Pinned().SetTargetListItemsIndex(ownIndex);
}

base::Async<> RankedList::ClimbTo(int index, HighlightedMoveCallbacks callbacks) {
    const int filling = _fillings;
    index = std::min(index, int(List().contentModel.size()) - 1);
    if (_ownIndex < 0 || index < 0) co_return;
    Pinned().Clear();
    // OwnIndex already gives the target while the row is still climbing.
    const int from = std::exchange(_ownIndex, index);
    const auto climb =
        GetComponent<LoopScrollAnimaionController>()->AnimatedMoveItemHighlightedWithAutofocus(from, index, callbacks);
    co_await climb;
    // After a Refresh in the meantime the pin belongs to the newer rows.
    if (filling == _fillings) Pinned().SetTargetListItemsIndex(_ownIndex);
}

}  // namespace Zelk
