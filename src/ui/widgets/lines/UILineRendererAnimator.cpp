/*
 * Plays a chain of lines in which one hands over to the next when its filling ends. Init has to
 * run on both lines before SetNext links them, since it records the LineList setting that SetNext
 * may change and PlayNext puts back. The first line waits for the start delay, the following ones
 * do not.
 */
#include "ui/widgets/lines/UILineRendererAnimator.h"

#include "base/Clock.h"

#include <numbers>

namespace Zelk {

DESCRIBE(UILineRendererAnimator, BASE(engine::Component), FIELD(_startDelay), FIELD(_timeToFill));

void UILineRendererAnimator::Init(UILineRenderer& line, float timeFraction) {
    _uiLineRenderer = &line;
    _timeFraction = timeFraction;
    _originalLineList = line.LineList;
}

void UILineRendererAnimator::SetNext(UILineRendererAnimator& next) {
    _next = &next;
    if (_originalLineList) {
        next._keepDisabled = true;
        next.Owner().SetActive(false);
    } else {
        next._uiLineRenderer->LineList = true;
    }
}

void UILineRendererAnimator::OnEnable() {
    // If something switches the object on before its turn, it goes off again here.
    if (_keepDisabled) Owner().SetActive(false);
}

base::Async<> UILineRendererAnimator::Play() {
    _keepDisabled = false;
    return PlayFillingAnimations(true);
}

base::Async<> UILineRendererAnimator::PlayNext() {
    // Cleared before the object is switched on, or OnEnable would switch it off again.
    _keepDisabled = false;
    Owner().SetActive(true);
    _uiLineRenderer->LineList = _originalLineList;
    return PlayFillingAnimations(false);
}

engine::SceneObject& UILineRendererAnimator::AddDashesBehind() {
    auto& dashes = engine::SceneObject::Create("Dashes", &_uiLineRenderer->Owner()).AddComponent<UILineRenderer>();
    dashes.Owner().SetLocalPosition({});
    dashes.Points = _uiLineRenderer->Points;
    dashes.LineThickness = _uiLineRenderer->LineThickness;
    dashes.color = _uiLineRenderer->color;
    // Of points 0 to 5 only 0-1, 2-3 and 4-5 are joined, which makes the dashes.
    dashes.LineList = true;
    return dashes.Owner();
}

base::Async<> UILineRendererAnimator::PlayFillingAnimations(bool useStartDelay) {
    // The dashes copy points and thickness, so they are made before the points are drawn together
    // and the throbbing starts.
    const base::Ref<engine::SceneObject> dashes = _uiLineRenderer->LineList ? nullptr : &AddDashesBehind();
    const std::vector<engine::Vec2> target = _uiLineRenderer->Points;
    // Points move straight out from the first one: at a share of 0.5, one that belongs 100 to the
    // right of it stands 50 to the right. Points must not get shorter while this plays.
    const auto unfold = [&](float share) {
        for (size_t i = 0; i < target.size(); i++)
            _uiLineRenderer->Points[i] = engine::Lerp(target[0], target[i], share);
    };
    unfold(0);
    if (useStartDelay) co_await base::Seconds(_startDelay);

    // Not awaited, so the filling keeps its own time, be it shorter or longer than the throbbing.
    PlayPulsationAnimation();
    const double start = base::Clock::Time(), fillTime = _timeToFill * _timeFraction;
    while (base::Clock::Time() - start < fillTime) {
        unfold(float((base::Clock::Time() - start) / fillTime));
        co_await base::NextFrame();
    }
    if (dashes) dashes->Destroy();
    // The loop ends without a share of exactly 1, so the true places are set here.
    _uiLineRenderer->Points = target;
    if (_next) co_await _next->PlayNext();
}

base::Async<> UILineRendererAnimator::PlayPulsationAnimation() {
    constexpr double period = 0.75, length = 1.5;
    const float thickness = _uiLineRenderer->LineThickness;
    const double start = base::Clock::Time();
    while (base::Clock::Time() - start < length) {
        const double angle = 2 * std::numbers::pi * (base::Clock::Time() - start) / period;
        // Swings between one and three times the thickness, 12 to 36 for a line of 12, twice in
        // the 1.5 seconds.
        _uiLineRenderer->LineThickness = thickness * float(2 + std::sin(angle));
        co_await base::NextFrame();
    }
    _uiLineRenderer->LineThickness = thickness;
}

}  // namespace Zelk
