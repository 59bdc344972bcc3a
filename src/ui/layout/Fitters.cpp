/*
 * Works out scales, sizes, anchors, cell sizes or an alpha from the screen, the safe area or the
 * parent's rectangle. The base class calls Handle when the object is enabled and in each update,
 * so the versions here set their values outright instead of adding to them, and a change of screen
 * or parent needs no event.
 */
#include "ui/layout/Fitters.h"

#include "engine/scene/Screen.h"
#include "engine/ui/LayoutGroup.h"
#include "ui/layout/SafeAreaProvider.h"

namespace Zelk {

using engine::Vec2;

DESCRIBE(Fitter, BASE(engine::Component));
DESCRIBE(InverseCanvasScaler, BASE(Fitter), FIELD(_wrongReferenceResolution), FIELD(_referenceResolution),
         FIELD(_wrongMatchWidthOrHeight), FIELD(_matchWidthOrHeight), FIELD(_useSafeAreaExpanding),
         FIELD(_useAspectRatioBasedCurve), FIELD(_matchWidthOrHeightAspectRatioBased));
DESCRIBE(ScaleToAbsoluteSize, BASE(Fitter), FIELD(_prioritizeHeightScale), FIELD(_maxWidth), FIELD(_maxHeight),
         FIELD(_expectedWidth), FIELD(_expectedHeight), FIELD(_centerAnchoring), FIELD(_anchoredPosition));
DESCRIBE(WidthStretchAnchoringWithLimit, BASE(Fitter), FIELD(_minWidth), FIELD(_maxWidth));
DESCRIBE(HeightStretchWithLimit, BASE(Fitter), FIELD(_margin), FIELD(_minHeight), FIELD(_maxHeight));
DESCRIBE(SeenWithRoom, BASE(Fitter), FIELD(_minHeight));
DESCRIBE(DynamicCellSizeForGridLayout, BASE(Fitter), FIELD(_aspectMode), FIELD(_aspectRatio));

namespace {

// Blends the two ratios by their logarithms, so that twice as wide and half as high cancel out at
// a match of 0.5. A screen of 1280 × 1136 for a resolution of 640 × 1136 gives 1 and 0, hence
// 2^0.5, about 1.41.
float ScaleFor(Vec2 screen, Vec2 resolution, float match) {
    const float byWidth = std::log2(screen.x / std::max(1.0f, resolution.x));
    const float byHeight = std::log2(screen.y / std::max(1.0f, resolution.y));
    return std::exp2(engine::Lerp(byWidth, byHeight, engine::Clamp01(match)));
}

}  // namespace

void InverseCanvasScaler::InitCurve() {
    _matchWidthOrHeightAspectRatioBased =
        engine::Curve({{0, 0.4615f, 0, 0}, {0.4f, 0.4615f, 0, 0}, {0.5625f, 1, 0, 0}, {2, 1, 0, 0}});
}

void InverseCanvasScaler::Handle() {
    const Vec2 screen = engine::Screen::Size();
    const float match =
        _useAspectRatioBasedCurve ? _matchWidthOrHeightAspectRatioBased.At(screen.x / screen.y) : _matchWidthOrHeight;
    const float height = _useSafeAreaExpanding ? SafeAreaProvider::GetSafeRect().Max().y : screen.y;
    const float share = height / screen.y, wanted = ScaleFor(screen, _referenceResolution, match) * share;
    // The canvas already scales by the wrong resolution's factor, so dividing by it leaves just
    // the wanted scale on the screen.
    const float scale = wanted / ScaleFor(screen, _wrongReferenceResolution, _wrongMatchWidthOrHeight);
    Owner().SetLocalScale({scale, scale, scale});
    Self().SetSizeDelta(Vec2{screen.x, height} / wanted);
    // With 900 of 1000 points in use, share is 0.9 and the anchor lies at 0.45, so the rectangle
    // spans 0 to 900 if its pivot is in the middle.
    Self().SetAnchors({{0.5f, share / 2}, {0.5f, share / 2}});
}

void ScaleToAbsoluteSize::Handle() {
    if (!Parent() || _expectedWidth <= 0 || _expectedHeight <= 0) return;
    const Vec2 room = Parent()->Size();
    const float scale = _prioritizeHeightScale ? std::min(_maxHeight, room.y) / _expectedHeight
                                               : std::min(_maxWidth, room.x) / _expectedWidth;
    Owner().SetLocalScale({scale, scale, 1});
    Self().SetSizeDelta({_expectedWidth, _expectedHeight});
    Self().SetAnchors({_centerAnchoring, _centerAnchoring});
    Self().SetAnchoredPosition(_anchoredPosition);
}

void WidthStretchAnchoringWithLimit::Handle() {
    if (!Parent()) return;
    const float room = Parent()->Size().x, width = room > _maxWidth ? _maxWidth : std::max(room, _minWidth);
    // The exact comparison works because width is a copy of room within the limits. By default a
    // room of 500 stretches from anchor 0 to 1 with no extra width, while 800 becomes a fixed 640
    // around the middle.
    const float reach = width == room ? 0.5f : 0;
    Self().SetAnchors({{0.5f - reach, Self().AnchorMin().y}, {0.5f + reach, Self().AnchorMax().y}});
    Self().SetSizeDelta({width == room ? 0 : width, Self().SizeDelta().y});
}

void HeightStretchWithLimit::Handle() {
    if (!Parent()) return;
    const engine::Rect safe = SafeAreaProvider::GetSafeRect();
    const float screen = engine::Screen::Size().y, middle = safe.Centre().y / screen;
    const float room = Parent()->Size().y - (screen - safe.height) - _margin;
    Self().SetAnchors({{Self().AnchorMin().x, middle}, {Self().AnchorMax().x, middle}});
    // std::clamp needs a lower bound that isn't above the upper one, so a minimum beyond the
    // maximum wins.
    Self().SetSizeDelta({Self().SizeDelta().x, std::clamp(room, _minHeight, std::max(_minHeight, _maxHeight))});
}

void SeenWithRoom::Handle() {
    if (Parent()) Owner().GetOrAddComponent<engine::CanvasGroup>().alpha = Parent()->Size().y >= _minHeight ? 1 : 0;
}

void DynamicCellSizeForGridLayout::Handle() {
    const Vec2 size = Self().Size();
    // The ratio multiplies the side that is given: at 1.5, a width of 200 makes cells of 200 ×
    // 300, a height of 200 makes them 300 × 200.
    const Vec2 cell = _aspectMode == AspectMode::WidthControlsHeight ? Vec2{size.x, size.x * _aspectRatio}
                                                                     : Vec2{size.y * _aspectRatio, size.y};
    if (auto* grid = GetComponent<engine::GridLayout>()) grid->cell = {std::nearbyint(cell.x), std::nearbyint(cell.y)};
}

}  // namespace Zelk
