/*
 * Works out rectangles from the parent's rectangle, anchors, pivot, position and size delta, and
 * only when they are asked for. Setters that can change the size or the pivot mark a rectangle and
 * those below it stale; Rect() brings it up to date through Compute, which asks the parent first.
 * TellResized computes the stale ones that have listeners and then raises Resized, so listeners
 * hear of a change later than it is made. Anchors are also read and written as text.
 */
#include "engine/ui/RectTransform.h"

#include <fmt/format.h>

#include <charconv>

namespace engine {

DESCRIBE(RectTransform, BASE(Component), PROPERTY(Anchors).Named("anchors"), PROPERTY(Pivot).Named("pivot"),
         PROPERTY(AnchoredPosition).Named("position"), PROPERTY(SizeDelta).Named("size"),
         PROPERTY(AnchorMin).Named("anchorMin").Marked("derived"),
         PROPERTY(AnchorMax).Named("anchorMax").Marked("derived"), PROPERTY(Inset).Named("inset").Marked("derived"));

namespace {

// Rectangles that changed their size and have somebody to tell.
std::vector<base::Ref<const RectTransform>>& ResizedRects() {
    static std::vector<base::Ref<const RectTransform>> rects;
    return rects;
}

// … and those that may have.
std::vector<base::Ref<const RectTransform>>& StaleRects() {
    static std::vector<base::Ref<const RectTransform>> rects;
    return rects;
}

}  // namespace

void RectTransform::SetAnchors(const AnchorBox& anchors) {
    if (anchors == _anchors) return;
    _anchors = anchors;
    MarkStale();
}

void RectTransform::SetPivot(Vec2 pivot) {
    if (pivot == _pivot) return;
    _pivot = pivot;
    MarkStale();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    if (position == _position) return;
    // A move changes no size, so a fresh rectangle just shifts its owner; a stale one only keeps
    // the value, which Compute adds later.
    if (_stale) {
        _position = position;
    } else {
        SceneObject& owner = Owner();
        owner.SetLocalPosition(owner._position + Vec3(position - _position));
        _position = position;  // exactly
    }
}

void RectTransform::SetSizeDelta(Vec2 sizeDelta) {
    if (sizeDelta == _sizeDelta) return;
    _sizeDelta = sizeDelta;
    MarkStale();
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    SetSizeDelta(max - min);
    // Offsets run from the anchors to the edges: 10 and -20 with pivot 0.5 give a size delta of
    // -30 and a position of -5.
    SetAnchoredPosition(min + (max - min) * _pivot);
}

Vec4 RectTransform::Inset() const {
    Vec2 min = OffsetMin(), max = OffsetMax();
    return {min.x, min.y, -max.x, -max.y};
}

void RectTransform::SetInset(const Vec4& inset) { SetOffsets({inset.x, inset.y}, {-inset.z, -inset.w}); }

const engine::Rect& RectTransform::Rect() const {
    Update();
    return _rect;
}

void RectTransform::SetSize(Vec2 size) {
    Vec2 change = size - Size();
    // The part of the size that comes from the anchors stays, so only the difference goes into the
    // delta: from 170 to 100, a delta of -30 becomes -100.
    SetSizeDelta(_sizeDelta + change);
}

void RectTransform::MarkStale() {
    // Whatever lies below is stale already, since Compute makes the parent fresh before the child.
    if (_stale) return;
    MarkAllStale();
}

void RectTransform::MarkAllStale() {
    _stale = true;
    // Whoever listens must hear of it, even if nobody else looks at this rectangle.
    if (!Resized.IsEmpty()) StaleRects().push_back(this);
    SceneObject& owner = Owner();
    owner.MarkMoved();
    for (auto* child : owner._children) {
        if (child->_rect) child->_rect->MarkStale();
    }
}

void RectTransform::Compute() const {
    SceneObject& owner = Owner();
    const RectTransform* above = owner._parent ? owner._parent->_rect : nullptr;
    engine::Rect outer = above ? above->Rect() : engine::Rect();
    _stale = false;
    Vec2 min = outer.At(_anchors.min), max = outer.At(_anchors.max);
    Vec2 size = max - min + _sizeDelta;
    // With a parent from -100 to 100, anchors 0 and 1, delta -30, position -5 and pivot 0.5, the
    // size is 170 and the pivot stands at -5, so the edges lie at -90 and 80.
    Vec2 place = min + (max - min) * _pivot + _position;
    owner._position = {place, owner._position.z};
    // Has to be compared before _rect is overwritten.
    bool resized = size != _rect.Size();
    // Measured from the rectangle's own pivot, which is the origin for its children too.
    _rect = {-size.x * _pivot.x, -size.y * _pivot.y, size.x, size.y};
    if (resized && !Resized.IsEmpty()) ResizedRects().push_back(this);
}

void RectTransform::TellResized() {
    for (const auto& rect : StaleRects()) {
        if (rect) rect->Update();
    }
    StaleRects().clear();
    auto& rects = ResizedRects();
    // By index, as a listener that has other rectangles computed can lengthen the list; those are
    // told in the same pass.
    for (size_t i = 0; i < rects.size(); i++) {
        if (auto* rect = rects[i].Get()) base::Event<>(rect->Resized).Guarded();
    }
    rects.clear();
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    const Matrix& world = Owner().ToWorld();
    Vec2 min = _rect.Min(), max = _rect.Max();
    return {world.Point(min), world.Point({min.x, max.y}), world.Point(max), world.Point({max.x, min.y})};
}

engine::Rect RectTransform::WorldRect() const {
    auto corners = WorldCorners();
    Vec2 min = corners[0].Xy(), max = min;
    // All four corners count, since in a turned rectangle any of them may be the outermost.
    for (const Vec3& corner : corners) {
        min = {std::min(min.x, corner.x), std::min(min.y, corner.y)};
        max = {std::max(max.x, corner.x), std::max(max.y, corner.y)};
    }
    return engine::Rect::FromCorners(min, max);
}

Vec3 RectTransform::WorldCentre() const {
    const Matrix& world = Owner().ToWorld();
    return world.Point(_rect.Centre());
}

// Judged in the rectangle's own space, so it holds for turned and scaled ones too; depth is
// dropped.
bool RectTransform::Contains(Vec3 world) const { return Rect().Contains(Owner().ToLocal().Point(world).Xy()); }

}  // namespace engine

namespace {

struct NamedAnchors {
    std::string_view name;
    engine::AnchorBox box;
};
constexpr NamedAnchors names[] = {
    {"centre", {{0.5f, 0.5f}, {0.5f, 0.5f}}}, {"top", {{0.5f, 1}, {0.5f, 1}}},
    {"bottom", {{0.5f, 0}, {0.5f, 0}}},       {"left", {{0, 0.5f}, {0, 0.5f}}},
    {"right", {{1, 0.5f}, {1, 0.5f}}},        {"topLeft", {{0, 1}, {0, 1}}},
    {"topRight", {{1, 1}, {1, 1}}},           {"bottomLeft", {{0, 0}, {0, 0}}},
    {"bottomRight", {{1, 0}, {1, 0}}},        {"stretch", {{0, 0}, {1, 1}}},
    {"wholeTop", {{0, 1}, {1, 1}}},           {"wholeBottom", {{0, 0}, {1, 0}}},
    {"wholeLeft", {{0, 0}, {0, 1}}},          {"wholeRight", {{1, 0}, {1, 1}}},
    {"wholeWidth", {{0, 0.5f}, {1, 0.5f}}},   {"wholeHeight", {{0.5f, 0}, {0.5f, 1}}},
};

}  // namespace

bool base::ValueText<engine::AnchorBox>::Read(std::string_view text, engine::AnchorBox& anchors) {
    for (const auto& named : names) {
        if (named.name != text) continue;
        anchors = named.box;
        return true;
    }
    float numbers[4];
    const char *at = text.data(), *end = at + text.size();
    for (float& number : numbers) {
        while (at != end && *at == ' ') at++;
        // from_chars skips no spaces, hence the loop before it. Too few numbers fail here and
        // leave anchors as they were.
        auto [next, error] = std::from_chars(at, end, number);
        if (error != std::errc()) return false;
        at = next;
    }
    anchors = {{numbers[0], numbers[1]}, {numbers[2], numbers[3]}};
    // Anything after the fourth number, even a space, gives false, though anchors has been set by
    // then.
    return at == end;
}

std::string base::ValueText<engine::AnchorBox>::Write(const engine::AnchorBox& anchors) {
    for (const auto& named : names) {
        // Only an exact match gets a name: 0 1 1 1 becomes wholeTop, while other boxes become four
        // numbers, which Read takes as well.
        if (named.box == anchors) return std::string(named.name);
    }
    return fmt::format("{} {} {} {}", anchors.min.x, anchors.min.y, anchors.max.x, anchors.max.y);
}
