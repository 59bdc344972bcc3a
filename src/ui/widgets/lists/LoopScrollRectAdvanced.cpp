/*
 * Shows a large or endless grid with few views, by turning the scroll position into a range of
 * cell indexes each frame. Cells that enter the range are taken from the pool, placed and filled,
 * and those well outside go back to it. Positions are counted from _firstLine, which stays 0 in a
 * finite list and moves in an endless one, so a change of it requires all views to be placed
 * again. Nothing is shown until a refill or a focus has set _wasFilled.
 */
#include "ui/widgets/lists/LoopScrollRectAdvanced.h"

#include "ui/widgets/lists/SimpleGOPool.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

using engine::Vec2;
using CellList = LoopScrollRectAdvanced;

DESCRIBE(SrollItemData, FIELD(Prefab), FIELD(IndexsToShow), FIELD(OverridePoolSize));
DESCRIBE(LoopScrollRectAdvanced, BASE(engine::Component), FIELD(PrefabsList), FIELD(totalCount), FIELD(constraintCount),
         FIELD(poolSize), FIELD(spacing), FIELD(reverseDirection));

// An endless list is a strip of so many lines, which is moved along whenever the window has left its middle half.
static constexpr int endlessStripLines = 400;

void CellList::OnStart() {
    if (!_wasFilled) RefillCells();
}

void CellList::OnLateUpdate() { ShowCells(); }

// --- Where everything is ---

int CellList::LineOf(int index) const { return int(std::floor(double(index) / CellsInLine())); }

Vec2 CellList::Pitch() const {
    const Vec2 size = PrefabsList.front().Prefab->Owner().Rect()->Size();
    // At least 1 each way, because scroll positions are divided by it.
    return {std::max(size.x + spacing, 1.0f), std::max(size.y + spacing, 1.0f)};
}

float CellList::Scrolled() const {
    const Vec2 position = Content().AnchoredPosition();
    return Scroll().horizontal ? -position.x : position.y;
}

void CellList::SetScrolled(float points) {
    Content().SetAnchoredPosition(Scroll().horizontal ? Vec2{-points, 0} : Vec2{0, points});
}

void CellList::Measure() {
    // Ten cells, three to a line, give LineOf(9) + 1 = 4 lines. With no cells the floor in LineOf
    // makes line -1, and so 0 lines.
    const int lines = IsEndless() ? endlessStripLines : LineOf(totalCount - 1) + 1;
    const Vec2 cells =
        Scroll().horizontal ? Vec2{float(lines), float(CellsInLine())} : Vec2{float(CellsInLine()), float(lines)};
    Content().SetAnchors({{0, 1}, {0, 1}});
    Content().SetPivot({0, 1});
    Content().SetSizeDelta(lines > 0 ? cells * Pitch() - Vec2{spacing, spacing} : Vec2());
    if (!IsEndless()) _firstLine = 0;
}

// Until that line begins so many points into the window, as far as the ends allow.
void CellList::JumpTo(int line, float intoWindow) {
    Measure();
    if (IsEndless()) _firstLine = line - endlessStripLines / 2;
    // Content shorter than the window would give a negative way, and clamp needs its upper bound
    // not to lie below 0.
    const float way = std::max(0.0f, Along(Content().Size()) - WindowLength());
    Scroll().StopMoving();
    SetScrolled(std::clamp(float(line - _firstLine) * Along(Pitch()) - intoWindow, 0.0f, way));
    PlaceCells();
    ShowCells();
}

void CellList::Place(LoopScrollListItem& cell, int index) {
    // As LineOf rounds down, the place in the line is not negative even below 0: with three to a
    // line, cell -1 is in line -1 at place 2.
    const auto line = float(LineOf(index) - _firstLine), beside = float(index - LineOf(index) * CellsInLine());
    cell.Owner().Rect()->SetAnchoredPosition(Pitch() *
                                             (Scroll().horizontal ? Vec2{line, -beside} : Vec2{beside, -line}));
}

void CellList::PlaceCells() {
    for (const auto& [index, cell] : _cells) {
        if (cell) Place(*cell, index);
    }
}

// --- What its owner asks ---

void CellList::Refill(int offset, bool fromEnd) {
    if (!HasTemplates()) return;
    _wasFilled = true;
    for (const SrollItemData& kind : PrefabsList) {
        const int count = kind.OverridePoolSize >= 0 ? kind.OverridePoolSize : poolSize;
        if (kind.Prefab) SimpleGOPool::Instance().PreWarmPool(kind.Prefab->Owner(), count);
    }
    // The range is empty, so every view goes back and is filled anew.
    ReleaseOutside(0, 0);
    if (!fromEnd) return JumpTo(LineOf(offset), 0);
    // Aims at the line behind the wanted last one. Its start is one spacing past that line's end,
    // so the added spacing brings the end level with the window's edge.
    JumpTo(LineOf(std::max(totalCount, 0) - offset - 1) + 1, WindowLength() + spacing);
}

void CellList::RefreshCells() {
    if (!HasTemplates()) return;
    if (!_wasFilled) return RefillCells();
    ReleaseOutside(0, 0);
    const int line = int(Scrolled() / Along(Pitch()));
    JumpTo(_firstLine + line, float(line) * Along(Pitch()) - Scrolled());
}

void CellList::ClearCells() {
    totalCount = 0;
    RefillCells();
}

void CellList::InstantFocusOnListItem(int index) {
    if (!HasTemplates()) return;
    _wasFilled = true;
    JumpTo(LineOf(index), WindowLength() / 2);
}

LoopScrollListItem* CellList::ViewOf(int index) const {
    const auto found = _cells.find(index);
    return found != _cells.end() ? found->second.Get() : nullptr;
}

// --- Which cells have a view ---

void CellList::ShowCells() {
    if (!_wasFilled || !HasTemplates()) return;
    const float pitch = Along(Pitch());
    const int drift = int(Scrolled() / pitch) - endlessStripLines / 2;
    if (IsEndless() && std::abs(drift) > endlessStripLines / 4) {
        _firstLine += drift;
        SetScrolled(Scrolled() - float(drift) * pitch);
        PlaceCells();
    }
    // Lines partly in sight count: at pitch 100, position 120 and window length 250, the lines are
    // 1 up to but not including 4.
    const int first = (_firstLine + int(std::floor(Scrolled() / pitch))) * CellsInLine();
    const int end = (_firstLine + int(std::ceil((Scrolled() + WindowLength()) / pitch))) * CellsInLine();
    // One line more stays at each end, lest a small movement back and forth fills it anew.
    ReleaseOutside(first - CellsInLine(), end + CellsInLine());
    for (int index = first; index < end; index++) {
        if (!ViewOf(index) && (IsEndless() || (index >= 0 && index < totalCount))) Spawn(index);
    }
}

void CellList::Spawn(int index) {
    // A template that names the index wins over one without indexes; among equals the first in the
    // list is taken.
    auto kind =
        std::ranges::find_if(PrefabsList, [&](auto& one) { return std::ranges::count(one.IndexsToShow, index) > 0; });
    if (kind == PrefabsList.end())
        kind = std::ranges::find_if(PrefabsList, [](auto& one) { return one.IndexsToShow.empty(); });
    if (kind == PrefabsList.end() || !kind->Prefab) return;  // its place stays empty

    auto& object = SimpleGOPool::Instance().GetObjectFromPool(kind->Prefab->Owner());
    object.SetParent(&Content().Owner(), engine::SceneObject::Keep::Local);
    object.Rect()->SetAnchors({{0, 1}, {0, 1}});
    object.Rect()->SetPivot({0, 1});
    object.Rect()->SetSizeDelta(Pitch() - Vec2{spacing, spacing});
    object.SetActive(true);
    // Entered before it is filled, so ViewOf already finds the cell from within OnInit.
    const base::Ref cell = _cells[index] = object.GetComponent<LoopScrollListItem>();
    Place(*cell, index);
    base::Guard([&] { cell->OnInit(index, {}); });
    if (cell) OnNextItemInit.Guarded(*cell, index);
}

void CellList::ReleaseOutside(int first, int end) {
    std::erase_if(_cells, [&](const auto& shown) {
        const auto& [index, cell] = shown;
        if (index >= first && index < end) return false;
        if (cell) SimpleGOPool::ReturnObjectToPool(cell->Owner());
        return true;
    });
}

}  // namespace Zelk
