/*
 * Keeps views only for the rows near the window and reuses them while the list scrolls. Measure
 * turns the model into _tops, the row positions that everything else relies on; ShowRows compares
 * them with the scroll position, releases views that are far away and spawns those that are
 * missing. RefreshVisibleLayout does all of it anew after a change to the model. The methods that
 * move or remove a single row renumber the views instead and leave them where they are, so that an
 * animation can bring them to their places.
 */
#include "ui/widgets/LoopScroll.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"

#include <algorithm>

namespace Zelk {

using engine::RectTransform;
using engine::Vec2;

DESCRIBE(LoopScrollListItem, BASE(engine::Component));
DESCRIBE(LoopScroll, BASE(engine::Component), FIELD(spacing), FIELD(padding));

void LoopScroll::OnCreate() {
    _scroll = GetComponent<engine::ScrollView>();
    if (!_scroll->content) _scroll->content = Owner().Children().at(0)->Rect();
    // Hung from the top edge, the content is at 0 when the list is at its start, and its position
    // grows as one scrolls down. Rows therefore have negative positions.
    Content().SetAnchors({{0, 1}, {1, 1}});
    Content().SetPivot({0.5f, 1});
    _scroll->Scrolled.Add(this, [this](Vec2) { ShowRows(); });
    Owner().Rect()->Resized.Add(this, &LoopScroll::ShowRows);
    RefreshVisibleLayout();
}

void LoopScroll::OnLateUpdate() {
    const bool isMoved = Content().AnchoredPosition().y != _shownAt;
    // Also notices a content moved by a tween, and rows added or removed without a refresh. A row
    // exchanged for another leaves the count as it was and needs RefreshVisibleLayout.
    if (isMoved || _tops.size() != contentModel.size() + 1) ShowRows();
}

// --- Where everything is ---

void LoopScroll::Measure() {
    // One entry more than there are rows. With padding 10, spacing 5 and two rows of 100, the
    // entries are 10, 115 and 220, and the content is 220 - 5 + 10 = 225 high.
    _tops.assign(1, padding);
    _tops.reserve(contentModel.size() + 1);
    const LoopScrollListItem* last = nullptr;
    float height = 0;
    for (const auto& row : contentModel) {
        const LoopScrollListItem* prefab = row.prefab.Get();
        if (prefab != last) height = prefab ? prefab->listItemSize() + spacing : 0;
        last = prefab;
        _tops.push_back(_tops.back() + height);
    }
    Content().SetSizeDelta({Content().SizeDelta().x, ContentHeight()});
}

Vec2 LoopScroll::GetListItemContentTargetAnchoredPosition(int index) const {
    if (_tops.size() < 2) return {};
    const auto row = size_t(std::clamp(index, 0, int(_tops.size()) - 2));
    // The middle of the row without its spacing: -60 and -165 in the example above. The max is for
    // a row without height, whose end less the spacing would lie above its top.
    return {0, -(_tops[row] + std::max(_tops[row], _tops[row + 1] - spacing)) / 2};
}

float LoopScroll::PositionToCentre(int index) const {
    const float window = WindowHeight(), middle = -GetListItemContentTargetAnchoredPosition(index).y;
    // In a window of 150, the second row would be centred at 165 - 75 = 90, but the content ends
    // at 225 - 150 = 75.
    return std::clamp(middle - window / 2, 0.0f, std::max(0.0f, ContentHeight() - window));
}

void LoopScroll::ScrollTo(int index) {
    if (_tops.size() != contentModel.size() + 1) Measure();
    _scroll->StopMoving();
    Content().SetAnchoredPosition({Content().AnchoredPosition().x, PositionToCentre(index)});
    // At once, not in the next late update, so that callers can ask for the row's view right after
    // scrolling.
    ShowRows();
}

// --- Which rows have a view ---

void LoopScroll::RefreshVisibleLayout() {
    if (!_scroll) return;  // it will, once it is created
    Measure();
    // Backwards, because Release erases from the list.
    for (size_t i = _shown.size(); i-- > 0;) {
        const View& view = _shown[i];
        if (view.index >= Count() || !view.item || view.prefab != contentModel[size_t(view.index)].prefab) {
            Release(i);
        } else {
            Place(view);
        }
    }
    // Before ShowRows, which fills the views it spawns itself; the other way round those would be
    // filled twice.
    FillAll();
    ShowRows();
}

void LoopScroll::Clear() {
    contentModel.clear();
    if (!_scroll) return;
    _scroll->StopMoving();
    Content().SetAnchoredPosition({Content().AnchoredPosition().x, 0});
    RefreshVisibleLayout();
}

void LoopScroll::ShowRows() {
    if (_tops.size() != contentModel.size() + 1) return RefreshVisibleLayout();
    _shownAt = Content().AnchoredPosition().y;
    const float top = _shownAt, bottom = top + WindowHeight();
    for (size_t i = _shown.size(); i-- > 0;) {
        const auto index = size_t(_shown[i].index);
        // Rows stay within the margin but are spawned only inside the window.
        const bool isNear = _tops[index + 1] > top - _margin && _tops[index] < bottom + _margin;
        if (!isNear && !_shown[i].isHeld) Release(i);
    }
    // The first row that ends below the window's top. For a top of 120 in the example, 220 is the
    // first larger entry, at index 2, so the row is 1.
    const auto first = std::upper_bound(_tops.begin() + 1, _tops.end(), top) - _tops.begin() - 1;
    for (int index = int(first); index < Count() && _tops[size_t(index)] < bottom; index++) {
        if (contentModel[size_t(index)].prefab && !ViewOf(index)) Spawn(index);
    }
    // Only those that were not needed again at once.
    for (const auto& spare : _spare) {
        if (spare.item && spare.item->Owner().Active()) spare.item->Owner().SetActive(false);
    }
}

void LoopScroll::Spawn(int index) {
    const auto& prefab = contentModel[size_t(index)].prefab;
    View view{index, {}, prefab};
    const auto spare =
        std::find_if(_spare.begin(), _spare.end(), [&](auto& one) { return one.item && one.prefab == prefab; });
    if (spare != _spare.end()) {
        view.item = spare->item;
        _spare.erase(spare);
    } else {
        view.item = &engine::Clone(*prefab, &Content().Owner());
        view.item->Owner().MoveToBack();  // behind a row that is moved over the others
        RectTransform& rect = *view.item->Owner().Rect();
        // Read before the anchors change, since the size depends on them.
        const float height = rect.Size().y;
        rect.SetAnchors({{0, 1}, {1, 1}});
        rect.SetPivot({0.5f, 0.5f});
        rect.SetSizeDelta({0, height});
        // Follows the tallest template so far: 210 for rows of 100.
        _margin = std::max(_margin, 2.1f * height);
    }
    view.item->Owner().SetActive(true);
    _shown.push_back(view);
    Place(view);
    // Last, when the view is listed and placed, because filling may change the list.
    Fill(view);
}

void LoopScroll::Place(const View& view) {
    if (view.isHeld) return;
    // A reused view may still carry the motion and scale of an earlier animation.
    engine::Tween::KillAll(view.item->Owner());
    view.item->Owner().SetLocalScale({1, 1, 1});
    view.item->Owner().Rect()->SetAnchoredPosition(GetListItemContentTargetAnchoredPosition(view.index));
}

// What a row does may change the list, so nothing of the view is read after that.
void LoopScroll::Fill(const View& view) {
    const base::Ref item = view.item;
    const int index = view.index;
    base::Guard([&] { item->OnInit(index, contentModel[size_t(index)].model); });
    if (item) onItemSpawnedEvent.Guarded(*item, index);
}

void LoopScroll::FillAll() {
    // Walks over a copy, as filling a row may change _shown.
    for (const View& view : std::vector(_shown)) {
        if (view.item) Fill(view);
    }
}

void LoopScroll::Release(size_t shown) {
    View view = std::move(_shown[shown]);
    _shown.erase(_shown.begin() + long(shown));
    if (!view.item) return;
    view.isHeld = false;
    _spare.push_back(view);
    // The view is already off the list when listeners hear of it, and stays active until ShowRows
    // finds it unused.
    onItemReleasedEvent.Guarded(*view.item);
}

std::vector<std::pair<int, LoopScrollListItem*>> LoopScroll::VisibleItems() const {
    std::vector<std::pair<int, LoopScrollListItem*>> items;
    for (const auto& view : _shown) {
        if (view.item) items.emplace_back(view.index, view.item.Get());
    }
    return items;
}

LoopScrollListItem* LoopScroll::ViewOf(int index) const {
    for (const auto& view : _shown) {
        if (view.index == index) return view.item.Get();
    }
    return nullptr;
}

// --- Rows that move ---

void LoopScroll::Hold(LoopScrollListItem& item, bool held) {
    for (auto& view : _shown) {
        if (view.item == &item) view.isHeld = held;
    }
}

void LoopScroll::ChangeModelItemListIndex(int index, int targetIndex) {
    if (std::min(index, targetIndex) < 0 || std::max(index, targetIndex) >= Count()) {
        throw base::BadCall("a list of " + std::to_string(Count()) + " rows has no such row");
    }
    const auto row = contentModel.begin() + index, target = contentModel.begin() + targetIndex;
    // From 1 to 3, A B C D E becomes A C D B E; from 3 to 1 it becomes A D B C E.
    index < targetIndex ? std::rotate(row, row + 1, target + 1) : std::rotate(target, row, row + 1);
    for (auto& view : _shown) {
        if (view.index == index) {
            view.index = targetIndex;
        } else if (index < view.index && view.index <= targetIndex) {
            // In the first case the rows at 2 and 3 are now at 1 and 2.
            view.index--;
        } else if (targetIndex <= view.index && view.index < index) {
            view.index++;
        }
    }
    Measure();
    FillAll();
}

LoopScrollListItem* LoopScroll::RemoveListItemFromModel(int index) {
    if (index < 0 || index >= Count()) return nullptr;
    LoopScrollListItem* removed = ViewOf(index);
    // Not through Release: the view must not become a spare, as it is the caller's now.
    std::erase_if(_shown, [&](auto& view) { return view.index == index; });
    contentModel.erase(contentModel.begin() + index);
    for (auto& view : _shown) view.index -= view.index > index;
    // Brings _tops in step with the model. Otherwise the next ShowRows would refresh the layout,
    // and the rows would jump instead of gliding.
    Measure();
    FillAll();
    return removed;
}

}  // namespace Zelk
