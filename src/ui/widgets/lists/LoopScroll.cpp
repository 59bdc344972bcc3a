/*
 * Shows a long model through a few views. Measure turns the model into _tops, the running sum of
 * the row heights, and from that and the scroll position ShowRows finds the rows in sight. It
 * first releases views that are too far away, then spawns the missing ones; released views wait in
 * _spare, where Take looks before it asks the pool. A changed number of rows is noticed because
 * _tops no longer fits, but other changes to the model need RefreshVisibleLayout. Setting _shownAt
 * to NAN asks for ShowRows in the next late update.
 */
#include "ui/widgets/lists/LoopScroll.h"

#include "ui/widgets/lists/SimpleGOPool.h"

#include <algorithm>

namespace Zelk {

using engine::RectTransform;
using engine::Vec2;

DESCRIBE(LoopScroll, BASE(engine::Component), FIELD(spacing), FIELD(padding), FIELD(wholeRows),
         FIELD(_scrollStateObject));

void LoopScroll::OnCreate() {
    _scroll = GetComponent<engine::ScrollView>();
    if (!_scroll->content) _scroll->content = Owner().Children().at(0)->Rect();
    // Hung from its top edge, the content has an anchored y that equals the distance scrolled.
    Content().SetAnchors({{0, 1}, {1, 1}});
    Content().SetPivot({0.5f, 1});
    _scroll->Scrolled.Add(this, [this](Vec2) { ShowRows(); });
    // Whole rows take their gap from the window's height, so a new size calls for a new
    // measurement.
    Owner().Rect()->Resized.Add(this, [this] { wholeRows ? RefreshVisibleLayout() : ShowRows(); });
    RefreshVisibleLayout();
}

void LoopScroll::OnLateUpdate() {
    const float position = Content().AnchoredPosition().y;
    // NAN is unequal to every number, so it counts as a movement here.
    if (position != _shownAt || !IsMeasured()) ShowRows();
    const bool isDragged = _scroll->IsDragged();
    if (!std::exchange(_wasDragged, isDragged) && isDragged) onDragStarted.Guarded();
    // The exchange stands first so that _restedAt is kept up to date during a drag too.
    if (std::exchange(_restedAt, position) == position && !isDragged) onScrollEnded.Guarded();
}

// --- Where everything is ---

float LoopScroll::GapOfWholeRows() const {
    const auto prefab = contentModel.empty() ? nullptr : contentModel.front().prefab;
    if (!prefab) return spacing;
    const float height = prefab->listItemSize(), room = WindowHeight() - 2 * padding;
    // A window of 500 with padding 20 leaves room for 460. Rows of 100 with spacing 10 fit 4
    // times, and the gap becomes (460 - 400) / 3 = 20. If all rows fit, or fewer than three do,
    // the plain spacing stays.
    const int fitting = int((room + spacing) / (height + spacing));
    if (fitting < 3 || fitting >= Count()) return spacing;
    return (room - float(fitting) * height) / float(fitting - 1);
}

void LoopScroll::Measure() {
    // Read before _gap and _tops change, since ContentHeight is worked out from both.
    const float former = ContentHeight();
    _gap = wholeRows ? GapOfWholeRows() : spacing;
    // There is one entry more than there are rows. Two rows of 100 with spacing 10 and padding 20
    // give 20, 130 and 240, and a content height of 240 - 10 + 20 = 250.
    _tops.assign(1, padding);
    _tops.reserve(contentModel.size() + 1);
    const LoopScrollListItem* last = nullptr;
    float height = 0;
    for (const auto& row : contentModel) {
        const LoopScrollListItem* prefab = row.prefab.Get();
        // Neighbours with the same template are measured once. A row without a template gets no
        // gap either, so it shares its top with the next one.
        if (prefab != last) height = prefab ? prefab->listItemSize() + _gap : 0;
        last = prefab;
        _tops.push_back(_tops.back() + height);
    }
    if (_scroll) Content().SetSizeDelta({Content().SizeDelta().x, ContentHeight()});
    if (ContentHeight() != former) onContentSizeChangedEvent.Guarded(ContentHeight());
}

Vec2 LoopScroll::GetListItemContentTargetAnchoredPosition(int index) const {
    if (_tops.size() < 2) return {};
    return {0, -_tops[size_t(std::clamp(index, 0, int(_tops.size()) - 2))]};
}

float LoopScroll::CalcNormalizedItemPosition(int index) const {
    const float way = CalcContentPositionAtNormalizedPosition(1);
    // Everything fits into the window, so there is nothing to scroll and no distance to divide by.
    if (way <= 0) return 0;
    const auto row = size_t(std::clamp(index, 0, int(_tops.size()) - 2));
    // The maximum is for a row without height, which would otherwise end a gap above its own top.
    const float middle = (_tops[row] + std::max(_tops[row], _tops[row + 1] - _gap)) / 2;
    float top = middle - WindowHeight() / 2;
    if (wholeRows) {
        // Moves on to the next row that can stand at the top, a padding below the edge. With tops
        // 120 apart from 20 on and a wanted top of 420, the first entry from 440 on is 500, so the
        // list goes to 480.
        const auto next = std::ranges::lower_bound(_tops, top + padding);
        top = (next == _tops.end() ? _tops.back() : *next) - padding;
    }
    return engine::Clamp01(top / way);
}

float LoopScroll::CalcContentPositionAtNormalizedPosition(float position) const {
    return std::max(0.0f, ContentHeight() - WindowHeight()) * position;
}

void LoopScroll::SetContentNormalizedPosition(float position) {
    // Otherwise a movement still under way could carry the list on from the new position.
    _scroll->StopMoving();
    const float scrolled = CalcContentPositionAtNormalizedPosition(engine::Clamp01(position));
    Content().SetAnchoredPosition({Content().AnchoredPosition().x, scrolled});
    ShowRows();
}

void LoopScroll::ScrollTo(int index) {
    if (!IsMeasured()) RefreshVisibleLayout();
    SetContentNormalizedPosition(CalcNormalizedItemPosition(index));
}

bool LoopScroll::IsInSight(int index) const {
    if (index < 0 || size_t(index) + 1 >= _tops.size()) return false;
    // The gap below a row counts as part of it. While _shownAt is NAN both comparisons fail, and
    // no row is in sight.
    return _tops[size_t(index) + 1] > _shownAt && _tops[size_t(index)] < _shownAt + WindowHeight();
}

// --- Which rows have a view ---

void LoopScroll::RefreshVisibleLayout() {
    Measure();
    if (!_scroll) return;  // the rest comes once it is created
    // From the back, because Release takes the entry out and the later ones move up.
    for (size_t i = _shown.size(); i-- > 0;) {
        const View& view = _shown[i];
        if (view.index >= Count() || !view.item || view.prefab != contentModel[size_t(view.index)].prefab) {
            Release(i);
        } else {
            Place(view);
        }
    }
    // Goes through a copy, as filling a row may change _shown.
    for (const View& view : std::vector(_shown)) Fill(view);
    ShowRows();
}

void LoopScroll::ClearAllVisibleListItems() {
    while (!_shown.empty()) Release(_shown.size() - 1);
    // By now the spares include the views released just above, so these go back to the pool as
    // well.
    for (const View& spare : std::exchange(_spare, {})) {
        if (spare.item) SimpleGOPool::ReturnObjectToPool(spare.item->Owner());
    }
    if (!_scroll) return;
    _scroll->StopMoving();
    Content().SetAnchoredPosition({Content().AnchoredPosition().x, 0});
    _shownAt = NAN;  // whatever the model holds by the end of the frame is shown then
}

void LoopScroll::Clear() {
    contentModel.clear();
    ClearAllVisibleListItems();
    RefreshVisibleLayout();
}

void LoopScroll::ShowRows() {
    if (!IsMeasured()) return RefreshVisibleLayout();
    _shownAt = Content().AnchoredPosition().y;
    const float top = _shownAt, bottom = top + WindowHeight();
    for (size_t i = _shown.size(); i-- > 0;) {
        const auto index = size_t(_shown[i].index);
        // Rows get a view once they are in sight but lose it only beyond the margin, which is 210
        // for rows of 100.
        const bool isNear = _tops[index + 1] > top - _margin && _tops[index] < bottom + _margin;
        if (!isNear && !_shown[i].isHeld) Release(i);
    }
    // Finds the first row whose lower end is below the window's top. With tops 20, 130, 240 and
    // 350 and a window top of 150, that end is 240, entry 2, so the row is 1.
    const auto first = std::upper_bound(_tops.begin() + 1, _tops.end(), top) - _tops.begin() - 1;
    // Both conditions are checked again for each row, since filling the one before may have
    // changed the list.
    for (int index = int(first); index < Count() && IsInSight(index); index++) {
        if (contentModel[size_t(index)].prefab && !ViewOf(index)) Spawn(index);
    }
    // Only those that were not needed again at once.
    for (const auto& spare : _spare) {
        if (spare.item && spare.item->Owner().Active()) spare.item->Owner().SetActive(false);
    }
    // One point of tolerance, so that rounding at the very bottom does not count as more to come.
    if (_scrollStateObject) _scrollStateObject->SetActive(bottom + 1 < ContentHeight());
}

LoopScrollListItem& LoopScroll::Take(const base::Ref<LoopScrollListItem>& prefab) {
    // A spare is already a child of the content with its anchors and size set, so it needs none of
    // the steps below.
    const auto spare = std::ranges::find_if(_spare, [&](auto& one) { return one.item && one.prefab == prefab; });
    if (spare != _spare.end()) {
        LoopScrollListItem& item = *spare->item;
        _spare.erase(spare);
        return item;
    }
    auto& object = SimpleGOPool::Instance().GetObjectFromPool(prefab->Owner());
    object.SetParent(&Content().Owner(), engine::SceneObject::Keep::Local);
    object.MoveToBack();  // behind a row that is moved over the others
    RectTransform& rect = *object.Rect();
    rect.SetAnchors({{0, 1}, {1, 1}});
    rect.SetPivot({0.5f, 1});
    rect.SetSizeDelta({0, prefab->listItemSize()});
    // Follows the tallest template used so far and does not shrink again.
    _margin = std::max(_margin, 2.1f * prefab->listItemSize());
    return *object.GetComponent<LoopScrollListItem>();
}

void LoopScroll::Spawn(int index) {
    const auto prefab = contentModel[size_t(index)].prefab;
    const View view{index, &Take(prefab), prefab};
    view.item->Owner().SetActive(true);
    // Entered before it is filled, so that ViewOf finds it during OnInit and the row does not get
    // a second view.
    _shown.push_back(view);
    Place(view);
    Fill(view);
}

LoopScrollListItem* LoopScroll::ForceSpawnItem(int index, bool reSpawnIfAlreadyExists) {
    if (index < 0 || index >= Count()) {
        base::LogError("Assert! isntance index out of range '{}'", index);
        return nullptr;
    }
    if (!IsMeasured()) RefreshVisibleLayout();
    const auto shown = std::ranges::find(_shown, index, &View::index);
    // The view that follows is not held, even if this one was.
    if (shown != _shown.end() && reSpawnIfAlreadyExists) Release(size_t(shown - _shown.begin()));
    if (!ViewOf(index) && contentModel[size_t(index)].prefab) Spawn(index);
    // Looked up again because filling may have changed the list; null for a row without a
    // template.
    return ViewOf(index);
}

void LoopScroll::Place(const View& view) {
    if (view.isHeld) return;
    view.item->ScalingRoot().SetLocalScale({1, 1, 1});
    view.item->Owner().Rect()->SetAnchoredPosition(GetListItemContentTargetAnchoredPosition(view.index));
}

// What a row does may change the list, so nothing of the view is read after that.
void LoopScroll::Fill(const View& view) {
    const base::Ref item = view.item;
    const int index = view.index;
    if (!item || index >= Count()) return;
    base::Guard([&] { item->OnInit(index, contentModel[size_t(index)].model); });
    if (item) onItemSpawnedEvent.Guarded(*item, index);
}

// The view moves from _shown to _spare before the handlers are called, so ViewOf no longer finds
// it. It stays switched on until ShowRows knows that no other row needs it; one whose object is
// gone is simply dropped.
void LoopScroll::Release(size_t shown) {
    View view = std::move(_shown[shown]);
    _shown.erase(_shown.begin() + long(shown));
    if (!view.item) return;
    _spare.push_back(view);
    onItemReleasedEvent.Guarded(*view.item);
}

// _shown is in the order of spawning, hence the sort. Rows within the margin and held ones are
// included, even if they are out of sight.
std::vector<std::pair<int, LoopScrollListItem*>> LoopScroll::VisibleItems() const {
    std::vector<std::pair<int, LoopScrollListItem*>> items;
    for (const auto& view : _shown) {
        if (view.item) items.emplace_back(view.index, view.item.Get());
    }
    std::ranges::sort(items);
    return items;
}

LoopScrollListItem* LoopScroll::ViewOf(int index) const {
    const auto view = std::ranges::find(_shown, index, &View::index);
    return view != _shown.end() ? view->item.Get() : nullptr;
}

// --- Rows that move ---

void LoopScroll::Hold(LoopScrollListItem& item, bool held) {
    // Letting go does not move the row back to its place; the next RefreshVisibleLayout does.
    for (auto& view : _shown) {
        if (view.item == &item) view.isHeld = held;
    }
}

void LoopScroll::ChangeModelItemListIndex(int index, int targetIndex) {
    for (const int one : {index, targetIndex}) {
        if (one >= 0 && one < Count()) continue;
        return base::LogError("Assert! Model index out of range {} (total count={})", one, Count());
    }
    const auto row = contentModel.begin() + index, target = contentModel.begin() + targetIndex;
    index < targetIndex ? std::rotate(row, row + 1, target + 1) : std::rotate(target, row, row + 1);
    for (auto& view : _shown) {
        // First the index as if the moved row were taken out, then as if it were put in again.
        // Moving 1 to 3 turns 2 into 1 and 3 into 2, while 4 becomes 3 and then 4 again.
        const int without = view.index - (view.index > index);
        view.index = view.index == index ? targetIndex : without + (without >= targetIndex);
    }
    Measure();
}

void LoopScroll::InsertListItemToModel(int index, ListItemData row) {
    if (index < 0) return;
    index = std::min(index, Count());
    contentModel.insert(contentModel.begin() + index, std::move(row));
    for (auto& view : _shown) view.index += view.index >= index;
    Measure();
    // The new row may be in sight, and this gets it a view in the next late update.
    _shownAt = NAN;
}

LoopScrollListItem* LoopScroll::RemoveListItemFromModel(int index) {
    if (index < 0 || index >= Count()) return nullptr;
    LoopScrollListItem* removed = ViewOf(index);
    // Taken out without Release, so the view is not reused for another row and onItemReleasedEvent
    // is not raised.
    std::erase_if(_shown, [&](auto& view) { return view.index == index; });
    contentModel.erase(contentModel.begin() + index);
    for (auto& view : _shown) view.index -= view.index > index;
    Measure();
    return removed;
}

}  // namespace Zelk
