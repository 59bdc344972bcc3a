/*
 * Sets scales, preferred sizes or visible parts by the screen's shape, the parent's width or a
 * label's text. The Fitters among the types work this out again in each update, while
 * ScaleCorrection runs a single tween for each call of StartCorrection.
 */
#include "ui/layout/Scalers.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Screen.h"
#include "engine/ui/LayoutGroup.h"

namespace Zelk {

DESCRIBE(LayoutMaxSize, BASE(Fitter), FIELD(_label), FIELD(maxWidth), FIELD(maxHeight));
DESCRIBE(ScaleBasedFitter, BASE(Fitter), FIELD(_desiredWidth), FIELD(_offsetX));
DESCRIBE(ResolutionScaler, BASE(Fitter), FIELD(_screenOptimalWidth), FIELD(_screenOptimalHeight),
         FIELD(_minimumScaleFactor), FIELD(_maximumScaleFactor));
DESCRIBE(SpeechBubbleTipOrientation, BASE(Fitter), FIELD(_rationThreshold), FIELD(_initialTip), FIELD(_rotatedTip));
DESCRIBE(ScaleCorrection, BASE(engine::Component), FIELD(_transformToCorrect), FIELD(_duration),
         FIELD(_scaleCorrectionCurve), FIELD(_aspectRatioToScaleCorrection), METHOD(StartCorrection));

static float ShapeOfScreen() { return engine::Screen::Size().x / engine::Screen::Size().y; }

void LayoutMaxSize::Handle() {
    engine::Vec2 size{maxWidth, maxHeight};
    if (_label) {
        const auto within = [](float wanted, float limit) { return limit < 0 ? wanted : std::min(wanted, limit); };
        const engine::Vec2 wanted = _label->PreferredSize(0);
        size.x = within(wanted.x, maxWidth);
        // A label held to maxWidth may need more lines, so its height is asked for again: text
        // that wants 300 under a limit of 200 is measured at 200. A negative limit means none.
        size.y = within(size.x < wanted.x ? _label->PreferredSize(size.x).y : wanted.y, maxHeight);
    }
    Owner().GetOrAddComponent<engine::LayoutSize>().preferred = size;
}

void ScaleBasedFitter::Handle() {
    if (!Parent()) return;
    const float scale = (Parent()->Size().x - 2 * _offsetX) / _desiredWidth;
    Owner().SetLocalScale({scale, scale, scale});
}

void ResolutionScaler::Handle() {
    const float ratio = float(_screenOptimalWidth) / float(_screenOptimalHeight) / ShapeOfScreen();
    // A screen wider in shape than the optimum gives less than 1: 0.5625 over 0.75 is 0.75, raised
    // to the minimum if that is higher. Each limit is applied on its own side of 1 only.
    const float scale = ratio > 1 ? std::min(ratio, _maximumScaleFactor) : std::max(ratio, _minimumScaleFactor);
    Owner().SetLocalScale({scale, scale, 1});
}

void SpeechBubbleTipOrientation::Handle() {
    const bool isWide = ShapeOfScreen() > _rationThreshold;
    for (const auto& tip : _initialTip) tip->SetActive(!isWide);
    for (const auto& tip : _rotatedTip) tip->SetActive(isWide);
}

void ScaleCorrection::StartCorrection() {
    // A local copy, so that the lambda captures the reference and not this component.
    const base::Ref object = _transformToCorrect;
    const engine::Vec3 start = object->LocalScale(), target = start * _aspectRatioToScaleCorrection.At(ShapeOfScreen());
    const auto show = [=, curve = _scaleCorrectionCurve](float share) {
        // The last step takes target itself, so the end is exact whatever value the curve ends on.
        // Start is the scale at the time of the call, so a second call multiplies once more.
        object->SetLocalScale(share < 1 ? engine::Lerp(start, target, std::clamp(curve.At(share), 0.0f, 1.0f))
                                        : target);
    };
    engine::Tween::Value(object.Get(), 0.0f, 1, _duration, show).SetEase(engine::Ease::Linear);
}

}  // namespace Zelk
