/*
 * Replaces the engine's safe area on screens found in a table, and moves or stretches objects to
 * suit the area in force. Install has to run before such objects start, since SafeAreaCorrection
 * reads the area in OnStart and doesn't follow later changes.
 */
#include "ui/layout/SafeAreaProvider.h"

#include "core/log/BDebug.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

using engine::Rect, engine::Screen, engine::Vec2;

DESCRIBE(SafeAreaCorrection, BASE(engine::Component), FIELD(_type), FIELD(_offsetDirection), FIELD(_offset));

namespace {

constexpr struct {
    Vec2 pixels;
    float scale;
    float allowance;  // pixels of the top margin that may be used all the same
} IphoneResolutions[] = {{{1290, 2796}, 3, 44}, {{1284, 2778}, 3, 44}, {{1242, 2688}, 3, 44},     {{1179, 2556}, 3, 44},
                         {{1170, 2532}, 3, 44}, {{1125, 2436}, 3, 44}, {{1080, 2338}, 2.88f, 48}, {{828, 1792}, 2, 28}};

}  // namespace

Rect SafeAreaProvider::OverrideSafeArea(const Rect& platformArea, Vec2 screen) {
    for (const auto& [pixels, scale, allowance] : IphoneResolutions) {
        // For 1170 × 2532 the bottom margin is 34 × 3 = 102 and the height 2532 - 243 + 44 = 2333,
        // which leaves 97 at the top. The match is exact, so the same screen sideways is not
        // found.
        if (pixels == screen) return {0, 34 * scale, pixels.x, pixels.y - (47 + 34) * scale + allowance};
    }
    return platformArea;
}

void SafeAreaProvider::Install() {
    Screen::Changed.Add([] { Apply(); });
    Apply();
}

void SafeAreaProvider::Apply() {
    const Vec2 pixels = Screen::PixelSize();
    // The empty area comes back for an unlisted screen, which then keeps the margins it has.
    const Rect own = OverrideSafeArea({}, pixels);
    if (!own.Empty()) Screen::SetPixels(pixels, {0, own.y, 0, pixels.y - own.Max().y});
}

Rect SafeAreaProvider::GetSafeRect() { return Screen::SafeArea(); }

void SafeAreaCorrection::OnStart() {
    const auto* canvas = Owner().Parent() ? Owner().Parent()->GetComponentInParent<engine::Canvas>() : nullptr;
    if (!canvas) return BDebug::LogError(LogCat::General, "SafeAreCorrection Canvas missing");
    _mainCanvas = canvas->Owner().Rect();
    _type == CorrectionType::Translate ? ApplyTranslateCorrection() : ApplyExpandCorrection();
}

void SafeAreaCorrection::ApplyTranslateCorrection() {
    const Rect safe = SafeAreaProvider::GetSafeRect();
    const float screen = Screen::Size().y;
    const float margin = _offsetDirection == OffsetDirection::Bottom ? safe.y : safe.Max().y - screen;
    const float canvas = _mainCanvas ? _mainCanvas->Size().y : screen;
    // A safe top at 760 on a screen of 800 gives -40, which a canvas of 1600 doubles: down by 80,
    // plus _offset in canvas units. It adds to the present position, so another call moves the
    // object again.
    Owner().SetLocalPosition(Owner().LocalPosition() + engine::Vec3(0, _offset + canvas * margin / screen));
}

void SafeAreaCorrection::ApplyExpandCorrection() {
    const Rect safe = SafeAreaProvider::GetSafeRect();
    const Vec2 min{safe.x, _type == CorrectionType::ExpandFromTopOnly ? 0 : safe.y};
    // Anchors are shares of the parent, so this fits under one that covers the screen.
    Owner().Rect()->SetAnchors({min / Screen::Size(), safe.Max() / Screen::Size()});
}

}  // namespace Zelk
