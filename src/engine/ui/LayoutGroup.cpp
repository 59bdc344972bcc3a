/*
 * Sizes and places the children of layout objects. Fit gives a group the size that its
 * PreferredSize asks for, then ArrangeNow hands its rectangle without the padding to Arrange,
 * where lines and grids place their children. ArrangeAll does so for the groups that have joined,
 * Rebuild for one subtree at once. Both repeat while the shared count of size changes still rises,
 * three rounds at most. SafeArea stands apart and follows the screen.
 */
#include "engine/ui/LayoutGroup.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"

#include <algorithm>

namespace engine {

DESCRIBE(LayoutSize, BASE(Component), FIELD(minimum), FIELD(preferred), FIELD(flexible), FIELD(ignored));
DESCRIBE(LayoutGroup, BASE(Component), FIELD(padding), FIELD(align), FIELD(fitWidth), FIELD(fitHeight));
DESCRIBE(LineLayout, BASE(LayoutGroup), FIELD(spacing), FIELD(reversed), FIELD(stretch));
DESCRIBE(HorizontalLayout, BASE(LineLayout));
DESCRIBE(VerticalLayout, BASE(LineLayout));
DESCRIBE(GridLayout, BASE(LayoutGroup), FIELD(cell), FIELD(spacing), FIELD(columns));
DESCRIBE(SizeFitter, BASE(LayoutGroup));
DESCRIBE(SafeArea, BASE(Component));

namespace {

std::vector<LayoutGroup*> groups;  // those that are on, the deepest first
// The scene revision for which the depths were counted; Join sets it to 0 to ask for a new sort.
unsigned sortedFor = 0;
int changes = 0;  // of sizes, since the program began

bool Differs(Vec2 a, Vec2 b) { return std::abs(a.x - b.x) > 0.01f || std::abs(a.y - b.y) > 0.01f; }

}  // namespace

void LayoutGroup::Join() {
    groups.push_back(this);
    sortedFor = 0;
}

// Erasing keeps the others in order, so no new sort is due.
void LayoutGroup::Leave() { std::erase(groups, this); }

// Groups take their sizes from below, then place their children from above. Where that changes how a text wraps, sizes
// change once more.
void LayoutGroup::ArrangeAll() {
    if (groups.empty()) return;
    if (sortedFor != Scene::Current().Revision()) {
        sortedFor = Scene::Current().Revision();
        for (auto* group : groups) {
            group->_depth = 0;
            for (auto* above = group->Owner().Parent(); above; above = above->Parent()) group->_depth++;
        }
        std::stable_sort(groups.begin(), groups.end(), [](auto* a, auto* b) { return a->_depth > b->_depth; });
    }
    for (int round = 0; round < 3; round++) {
        int before = changes;
        for (auto* group : groups) group->Fit();
        // Backwards is from the outermost group inwards: a group must have its size from above
        // before it arranges its own children.
        for (size_t i = groups.size(); i-- > 0;) groups[i]->ArrangeNow();
        if (changes == before) break;
    }
}

void LayoutGroup::Rebuild() { Rebuild(Owner()); }

void LayoutGroup::Rebuild(SceneObject& top) {
    auto all = top.GetComponentsInChildren<LayoutGroup>();
    for (int round = 0; round < 3; round++) {
        int before = changes;
        // The walk runs the other way round than in ArrangeAll, as it needs a list with parents
        // before their children.
        for (size_t i = all.size(); i-- > 0;) all[i]->Fit();
        for (auto* group : all) group->ArrangeNow();
        if (changes == before) break;
    }
}

void LayoutGroup::Fit() {
    if (!fitWidth && !fitHeight) return;
    RectTransform& rect = *Owner().Rect();
    // A width to be fitted is asked for without a limit; a fixed one is passed on, so that a text
    // can tell the height it wraps to. A negative answer keeps the present size.
    Vec2 size = rect.Size(), wished = PreferredSize(fitWidth ? 0 : size.x);
    wished = {fitWidth && wished.x >= 0 ? wished.x : size.x, fitHeight && wished.y >= 0 ? wished.y : size.y};
    if (!Differs(wished, size)) return;
    changes++;
    rect.SetSize(wished);
}

void LayoutGroup::ArrangeNow() {
    Rect all = Owner().Rect()->Rect();
    Arrange(Rect::FromCorners(all.Min() + Vec2{padding.x, padding.y}, all.Max() - Vec2{padding.z, padding.w}));
}

void LayoutGroup::Place(RectTransform& child, Vec2 corner, Vec2 size) {
    if (Differs(child.Size(), size)) {
        changes++;
        child.SetSize(size);
    }
    SceneObject& object = child.Owner();
    // The position is that of the pivot: corner 10, size 100 and pivot 0.5 give 60. The size is
    // set before, because a resized rectangle computes its position anew from its anchors.
    Vec2 position = corner + size * child.Pivot();
    Vec3 now = object.LocalPosition();
    if (Differs(now.Xy(), position)) object.SetLocalPosition({position, now.z});
}

const std::vector<LayoutGroup::Wish>& LayoutGroup::Wishes() const {
    static std::vector<Wish> wishes;
    wishes.clear();
    for (auto* child : Owner().Children()) {
        if (!child->IsActive() || !child->Rect()) continue;
        Wish wish{child->Rect(), child->Rect()->Size(), {}};
        if (const auto* told = child->GetComponent<LayoutSize>()) {
            if (told->ignored) continue;
            auto pick = [](float minimum, float preferred, float own) {
                // Minimum 80, no preferred size and an own size of 50 give 80. The own size may
                // stem from an earlier arrangement.
                return std::max(minimum, preferred >= 0 ? preferred : own);
            };
            wish.size = {pick(told->minimum.x, told->preferred.x, wish.size.x),
                         pick(told->minimum.y, told->preferred.y, wish.size.y)};
            wish.flexible = told->flexible;
        }
        wishes.push_back(wish);
    }
    return wishes;
}

// --- Lines ---

Vec2 LineLayout::PreferredSize(float) const {
    const auto& wishes = Wishes();
    Vec2 sum, most;
    for (const Wish& wish : wishes) {
        sum += wish.size;
        most = {std::max(most.x, wish.size.x), std::max(most.y, wish.size.y)};
    }
    // For an empty list the unsigned size minus 1 would wrap to a huge number.
    float gaps = wishes.empty() ? 0 : spacing * float(wishes.size() - 1);
    Vec2 inside = _vertical ? Vec2{most.x, sum.y + gaps} : Vec2{sum.x + gaps, most.y};
    return inside + Vec2{padding.x + padding.z, padding.y + padding.w};
}

void LineLayout::Arrange(const Rect& inside) {
    const auto& wishes = Wishes();
    if (wishes.empty()) return;
    auto along = [&](Vec2 v) { return _vertical ? v.y : v.x; };
    auto across = [&](Vec2 v) { return _vertical ? v.x : v.y; };
    float used = spacing * float(wishes.size() - 1), shares = 0;
    for (const Wish& wish : wishes) {
        used += along(wish.size);
        shares += along(wish.flexible);
    }
    float left = along(inside.Size()) - used;
    // Room 300, children of 50 and 100 and spacing 10 leave 140; with flexible 1 and 3 a share is
    // 35, and they become 85 and 205 long. If the children need more than the room, nobody
    // shrinks: left is negative and align spreads the excess over both ends.
    float share = shares > 0 && left > 0 ? left / shares : 0;
    if (share > 0) left = 0;
    // Columns run down from the top.
    float at = left * (_vertical ? 1 - align.y : align.x);
    for (size_t i = 0; i < wishes.size(); i++) {
        const Wish& wish = wishes[reversed ? wishes.size() - 1 - i : i];
        float length = along(wish.size) + share * along(wish.flexible);
        float room = across(inside.Size());
        float width = stretch || across(wish.flexible) > 0 ? room : across(wish.size);
        float aside = (room - width) * across(align);
        if (_vertical) {
            Place(*wish.rect, {inside.x + aside, inside.y + inside.height - at - length}, {width, length});
        } else {
            Place(*wish.rect, {inside.x + at, inside.y + aside}, {length, width});
        }
        at += length + spacing;
    }
}

// --- Grid ---

int GridLayout::Columns(float width) const {
    if (columns > 0) return columns;
    if (width <= 0) return std::max(1, int(Wishes().size()));
    // The last column needs no gap after it, so the width gets one more: 320 with cells of 100 and
    // spacing 10 gives 330 / 110 = 3. The 0.01 keeps rounding from losing the third column.
    return std::max(1, int((width + spacing.x + 0.01f) / (cell.x + spacing.x)));
}

Vec2 GridLayout::PreferredSize(float width) const {
    Vec2 around{padding.x + padding.z, padding.y + padding.w};
    int count = int(Wishes().size()), wide = Columns(width > 0 ? width - around.x : 0);
    // Rounds up: 7 children in 3 columns take 3 rows, none take 0. Columns gives at least 1, so
    // the division holds.
    int rows = (count + wide - 1) / wide;
    wide = std::min(wide, count);
    Vec2 gaps{spacing.x * float(std::max(0, wide - 1)), spacing.y * float(std::max(0, rows - 1))};
    return around + gaps + Vec2{cell.x * float(wide), cell.y * float(rows)};
}

void GridLayout::Arrange(const Rect& inside) {
    const auto& wishes = Wishes();
    int count = int(wishes.size()), wide = Columns(inside.width), rows = (count + wide - 1) / wide;
    Vec2 step = cell + spacing;
    Vec2 all = Vec2{step.x * float(std::min(wide, count)), step.y * float(rows)} - spacing;
    Vec2 start{inside.x + (inside.width - all.x) * align.x, inside.y + all.y + (inside.height - all.y) * align.y};
    for (int i = 0; i < count; i++) {
        // Start is the upper left corner of the block, but Place wants the lower left one of the
        // cell, hence the last cell.y. With cells of 100, spacing 10 and 3 columns, index 4 stands
        // 110 to the right of start and 210 below.
        Place(*wishes[size_t(i)].rect,
              {start.x + step.x * float(i % wide), start.y - step.y * float(i / wide) - cell.y}, cell);
    }
}

// --- The rest ---

Vec2 SizeFitter::PreferredSize(float width) const {
    const auto* graphic = Owner().GetComponent<Graphic>();
    if (!graphic) return {-1, -1};
    Vec2 around{padding.x + padding.z, padding.y + padding.w};
    return graphic->PreferredSize(width > 0 ? width - around.x : 0) + around;
}

void SafeArea::OnEnable() {
    Screen::Changed.Add(this, &SafeArea::Fit);
    Fit();
}

void SafeArea::Fit() {
    Rect safe = Screen::SafeArea();
    Vec2 size = Screen::Size();
    RectTransform& rect = *Owner().Rect();
    // These are fractions of the screen, so the parent has to cover all of it: 100 of 2000 points
    // kept free below give an anchor of 0.05. The zero offsets then put the edges right on the
    // anchors.
    rect.SetAnchors({safe.Min() / size, safe.Max() / size});
    rect.SetOffsets({}, {});
}

}  // namespace engine
