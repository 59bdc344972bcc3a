/*
 * Pins a row by making up to two copies of it from the pool, one for each root, and switching them
 * on and off as the list scrolls. SetTargetListItemsIndex makes and fills the copies, and
 * OnLateUpdate then compares the row's place with the roots each frame. The copies are filled just
 * once, so a later change of the model needs another call.
 */
#include "ui/widgets/lists/LoopScrollSnappedItemVisibilitySwitcher.h"

#include "ui/widgets/lists/SimpleGOPool.h"

namespace Zelk {

DESCRIBE(LoopScrollSnappedItemVisibilitySwitcher, BASE(engine::Component), FIELD(_topSnappedItemRoot),
         FIELD(_bottomSnappedItemRoot));

void LoopScrollSnappedItemVisibilitySwitcher::SetTargetListItemsIndex(int targetListIndex, bool snapToTop,
                                                                      bool snapToBottom) {
    // Comes before the checks, so an index out of range also removes the earlier copies.
    Clear();
    const auto& rows = List().contentModel;
    if (targetListIndex < 0 || targetListIndex >= int(rows.size()) || !rows[size_t(targetListIndex)].prefab) return;
    _currentListIndex = targetListIndex;
    if (snapToTop && _topSnappedItemRoot) _top = InstantiateSnappedItem(*_topSnappedItemRoot);
    if (snapToBottom && _bottomSnappedItemRoot) _bottom = InstantiateSnappedItem(*_bottomSnappedItemRoot);
    Show(false, false);
    if (IsActive()) OnLateUpdate();
}

void LoopScrollSnappedItemVisibilitySwitcher::Clear() {
    for (const auto& copy : {std::exchange(_top, nullptr), std::exchange(_bottom, nullptr)}) {
        if (copy) SimpleGOPool::ReturnObjectToPool(copy->Owner());
    }
    _currentListIndex = -1;
}

bool LoopScrollSnappedItemVisibilitySwitcher::isInitialized() const {
    // The count must exceed the minimum: with 5 rows nothing is shown, with 6 it is.
    return (_top || _bottom) && int(List().contentModel.size()) > MIN_ITEMS_COUNT;
}

LoopScrollListItem* LoopScrollSnappedItemVisibilitySwitcher::InstantiateSnappedItem(engine::RectTransform& root) const {
    const ListItemData& row = List().contentModel[size_t(_currentListIndex)];
    auto& object = SimpleGOPool::Instance().GetObjectFromPool(row.prefab->Owner());
    object.SetParent(&root.Owner(), engine::SceneObject::Keep::Local);
    object.SetActive(true);
    engine::RectTransform& rect = *object.Rect();
    rect.SetAnchors({{0, 1}, {1, 1}});
    rect.SetPivot({0.5f, 1});
    rect.SetAnchoredPosition({});
    rect.SetSizeDelta({0, row.prefab->listItemSize()});
    // The root takes on the height of the row's template, so that both have the same edges.
    root.SetSizeDelta({root.SizeDelta().x, row.prefab->listItemSize()});
    auto* copy = object.GetComponent<LoopScrollListItem>();
    // A view from the pool may still carry the scale of a motion that was cut short.
    copy->ScalingRoot().SetLocalScale({1, 1, 1});
    copy->OnInit(_currentListIndex, row.model);
    return copy;
}

float LoopScrollSnappedItemVisibilitySwitcher::HeightAbove(const engine::RectTransform& root) const {
    const engine::RectTransform& content = List().Content();
    // Worked out from the index and not from a view, so it also holds for a row scrolled far out
    // of sight.
    const float rowTop = content.Rect().Max().y + List().GetListItemContentTargetAnchoredPosition(_currentListIndex).y;
    return content.Owner().ToWorld().Point({0, rowTop, 0}).y - root.WorldCorners()[1].y;
}

void LoopScrollSnappedItemVisibilitySwitcher::OnLateUpdate() {
    if (isPaused) return;
    if (!isInitialized()) return Show(false, false);
    // The half unit keeps a copy hidden while the row stands level with the root: 0.3 above shows
    // nothing, 0.8 above shows the top copy. A copy exists only if its root does, so testing it
    // first also guards the root.
    Show(_top && HeightAbove(*_topSnappedItemRoot) > 0.5f, _bottom && HeightAbove(*_bottomSnappedItemRoot) < -0.5f);
}

void LoopScrollSnappedItemVisibilitySwitcher::Show(bool top, bool bottom) {
    if (_top) _top->Owner().SetActive(top);
    if (_bottom) _bottom->Owner().SetActive(bottom);
}

}  // namespace Zelk
