/*
 * Lays out children that carry an enabled element in a row or a column. OnUpdate and OnLateUpdate
 * decide when, and RefreshEverything does the work: it gathers the elements, lets a fitter size
 * the owner, then sets the children's sizes and at last their places. Each step reads what the one
 * before it has set, so their order matters. The two derived groups share this path, and the
 * horizontal one also fits a frame around its row.
 */
#include "ui/layout/CustomLayoutGroup.h"

namespace Zelk {

using engine::RectTransform;
using engine::Vec2;

DESCRIBE(CustomLayoutElement, BASE(engine::Component));
DESCRIBE(CustomContentSizeFitter, BASE(engine::Component), FIELD(_horizontalFitOption), FIELD(_verticalFitOption));
DESCRIBE(CustomLayoutGroup, BASE(engine::Component), FIELD(Spacing), FIELD(ChildAlignment), FIELD(ChildExpandWidth),
         FIELD(ChildExpandHeight), FIELD(ForceSpaceExpand), FIELD(_manualRefreshOnly), METHOD(RefreshEverything));
DESCRIBE(CustomHorizontalLayoutGroup, BASE(CustomLayoutGroup), FIELD(PaddingLeft), FIELD(PaddingRight),
         FIELD(_wrapTransform), FIELD(_wrapTransformPivot));
DESCRIBE(CustomVerticalLayoutGroup, BASE(CustomLayoutGroup), FIELD(PaddingTop), FIELD(PaddingBottom));

namespace {

float Along(Vec2 size, int axis) { return axis == 0 ? size.x : size.y; }

CustomLayoutElement* ElementOf(const engine::SceneObject& child) {
    auto* element = child.Active() ? child.GetComponent<CustomLayoutElement>() : nullptr;
    return element && element->Enabled() ? element : nullptr;
}

}  // namespace

// Compares the children with the last list in order, without building a new one. An element that
// was added, removed or moved is noticed; a changed size is not.
bool CustomLayoutGroup::HasOtherElements() const {
    size_t known = 0;
    for (const auto* child : Owner().Children()) {
        const auto* element = ElementOf(*child);
        if (element && (known == _activeLayoutElements.size() || _activeLayoutElements[known++] != element))
            return true;
    }
    return known != _activeLayoutElements.size();
}

void CustomLayoutGroup::OnUpdate() {
    if (!_manualRefreshOnly && (!_hasRefreshed || HasOtherElements())) RefreshEverything();
}

// The mark is cleared before the work, so however often it was set, one refresh follows.
void CustomLayoutGroup::OnLateUpdate() {
    if (std::exchange(_isDirty, false)) RefreshEverything();
}

void CustomLayoutGroup::RefreshEverything() {
    if (!Enabled()) return;
    _hasRefreshed = true;
    _activeLayoutElements.clear();
    for (const auto* child : Owner().Children()) {
        if (auto* element = ElementOf(*child)) {
            // Both anchors sit on the owner's upper left corner, from which Place counts.
            element->SelfTransform().SetAnchors({{0, 1}, {0, 1}});
            _activeLayoutElements.emplace_back(element);
        }
    }
    // The steps below divide by the number of elements, and Gaps subtracts one from it, which
    // would wrap round at zero.
    if (_activeLayoutElements.empty()) return;
    if (const auto* fitter = GetComponent<CustomContentSizeFitter>()) Fit(*fitter);
    RefreshLayout();
}

float CustomLayoutGroup::Sum(Axis axis) const {
    float sum = 0;
    for (const auto& element : _activeLayoutElements) sum += Along(element->SelfTransform().SizeDelta(), axis);
    return sum;
}

// Paddings count along the line alone. Three elements with Spacing 10 and paddings of 5 and 5 give
// 30.
float CustomLayoutGroup::Gaps(Axis axis) const {
    const auto [before, after] = axis == _axis ? Paddings() : std::pair(0.0f, 0.0f);
    return before + after + Spacing * float(_activeLayoutElements.size() - 1);
}

void CustomLayoutGroup::Fit(const CustomContentSizeFitter& fitter) {
    Vec2 size = Owner().Rect()->SizeDelta();
    if (fitter._horizontalFitOption == FitOption::SizeDelta) size.x = Gaps(Across) + Sum(Across);
    if (fitter._verticalFitOption == FitOption::SizeDelta) size.y = Gaps(Down) + Sum(Down);
    Owner().Rect()->SetSizeDelta(size);
}

void CustomLayoutGroup::RefreshLayout() {
    ControlSizes(Across, ChildExpandWidth);
    ControlSizes(Down, ChildExpandHeight);
    Place();
}

// Along the line each gets an even share, across it the whole room.
void CustomLayoutGroup::ControlSizes(Axis axis, bool expands) {
    const float room = Along(Owner().Rect()->Size(), axis);
    const float share = axis == _axis ? (room - Gaps(axis)) / float(_activeLayoutElements.size()) : room;
    for (const auto& element : _activeLayoutElements) {
        Vec2 size = element->SelfTransform().SizeDelta();
        float& side = axis == Across ? size.x : size.y;
        auto& own = element->_ownSize[axis];
        if (expands && !own) own = side;
        side = expands ? share : std::exchange(own, {}).value_or(side);
        element->SelfTransform().SetSizeDelta(size);
    }
}

// Places count from the upper left corner, to the right and downwards.
void CustomLayoutGroup::Place() {
    if (base::NameOf(ChildAlignment).empty()) throw base::BadCall("childAlignment is out of range");
    // The options run row by row in threes: 5 gives 1 across and 0.5 down, the middle of the right
    // side.
    const Vec2 alignment{float(int(ChildAlignment) % 3) / 2, float(int(ChildAlignment) / 3) / 2};
    const Vec2 room = Owner().Rect()->Size();
    const float count = float(_activeLayoutElements.size()), towards = Along(alignment, _axis);
    // Children that are stretched along the line already fill it, so there is no room to spread.
    const bool spreads = ForceSpaceExpand && !(_axis == Across ? ChildExpandWidth : ChildExpandHeight);
    const float free = Along(room, _axis) - Sum(_axis) - Gaps(_axis), extra = spreads ? free / count : 0;

    // An element is held by its far edge where the line is aligned to its end, else by its near one.
    const float held = towards == 1 ? 1 : 0;
    const Vec2 pivot = _axis == Across ? Vec2{held, 1 - alignment.y} : Vec2{alignment.x, 1 - held};
    // In a room of 300, three elements of 60 with Spacing 10 and no paddings leave 100 free.
    // Aligned to the middle, the first begins at 50 and the others at 120 and 190. Spreading puts
    // a third of the free room into each gap and aligns the rest.
    float edge = Paddings().first + (free - extra * (count - 1)) * towards;
    for (const auto& element : _activeLayoutElements) {
        RectTransform& rect = element->SelfTransform();
        const float length = Along(rect.SizeDelta(), _axis), place = edge + length * held;
        rect.SetPivot(pivot);
        rect.SetAnchoredPosition(_axis == Across ? Vec2{place, -room.y * alignment.y}
                                                 : Vec2{room.x * alignment.x, -place});
        edge += length + Spacing + extra;
    }
}

void CustomHorizontalLayoutGroup::RefreshLayout() {
    CustomLayoutGroup::RefreshLayout();
    if (!_wrapTransform) return;
    const auto& elements = ActiveLayoutElements();
    float height = 0;
    for (const auto& element : elements) height = std::max(height, element->SelfTransform().SizeDelta().y);
    // Measured from the places just set, so gaps and spread room are included. RefreshEverything
    // does not come here without elements, so there is a first and a last.
    const float width =
        elements.back()->SelfTransform().OffsetMax().x - elements.front()->SelfTransform().OffsetMin().x;
    _wrapTransform->SetPivot(_wrapTransformPivot);
    _wrapTransform->SetAnchoredPosition({});
    _wrapTransform->SetSizeDelta({width + PaddingLeft + PaddingRight, height});
}

}  // namespace Zelk
