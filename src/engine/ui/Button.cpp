#include "engine/ui/Button.h"

#include "base/Clock.h"
#include "engine/ui/Canvas.h"

namespace engine {

DESCRIBE(Button, BASE(CanvasPart), FIELD(interactable), FIELD(greyWhenOff), FIELD(decides), FIELD(pressedScale),
         FIELD(pressedColor), FIELD(disabledColor), FIELD(onClick), METHOD(Click));

namespace {
constexpr float pressTime = 0.06f, releaseTime = 0.25f;
}

void Button::Click() {
    if (!Reacts()) return;
    base::Ref<Button> self = this;  // a listener may destroy it
    auto calls = onClick;
    Tapped.Guarded();
    base::Event<>(Clicked).Guarded();
    for (const auto& call : calls) {
        if (self) base::Guard([&] { call(); });
    }
}

void Button::OnPointerDown(const Pointer&) {
    _isHeld = Reacts();
    SetDown(_isHeld);
}

void Button::OnPointerUp(const Pointer&) {
    _isHeld = false;
    SetDown(false);
}

void Button::OnPointerEnter(const Pointer&) { SetDown(_isHeld && Reacts()); }
void Button::OnPointerExit(const Pointer&) { SetDown(false); }
void Button::OnPointerClick(const Pointer&) { Click(); }

void Button::SetDown(bool down) {
    if (_isDown == down) return;
    _isDown = down;
    _from = _scale;
    _moving = 1e-6f;
}

void Button::OnEnable() { Settle(); }

// From now on it is new to the player.
void Button::Settle() {
    _since = base::Clock::RealTime();
    _place = Owner().Rect()->WorldCentre();
    _reacted = Reacts();
}

// What lies over its middle, or null.
static const Graphic* CoverOf(const SceneObject& object) {
    static std::vector<Graphic*> hits;
    Canvas::Hit(Canvas::ScreenRect(*object.Rect()).Centre(), hits);
    const auto own = std::ranges::find_if(hits, [&](const Graphic* hit) { return hit->Owner().IsInside(object); });
    return own == hits.begin() || own == hits.end() ? nullptr : hits.front();
}

double Button::SecondsThere() const {
    const bool hasJustComeOut = decides && _cover && _cover != CoverOf(Owner());
    return hasJustComeOut ? 0 : base::Clock::RealTime() - _since;
}

// What moves slowly stays in sight, and what darts away is lost. What comes out from under something else is new, too;
// that is asked ten times a second, as it takes longer than all the rest.
void Button::Follow() {
    constexpr float eyeSpeed = 4;
    constexpr double looksPerSecond = 10;
    const double now = base::Clock::RealTime(), before = now - base::Clock::RealDelta();
    const Graphic* cover = _cover;
    if (std::floor(now * looksPerSecond) != std::floor(before * looksPerSecond)) _cover = CoverOf(Owner());
    const bool hasComeOut = cover && cover != _cover;
    if (!Owner().Rect()->Contains(_place) || Reacts() != _reacted || hasComeOut) Settle();
    _place = Lerp(_place, Owner().Rect()->WorldCentre(), std::min(1.0f, eyeSpeed * base::Clock::RealDelta()));
}

void Button::OnUpdate() {
    if (decides) Follow();
    if (_moving == 0) return;
    _moving += base::Clock::RealDelta();
    float length = _isDown ? pressTime : releaseTime;
    float part = std::min(1.0f, _moving / length);
    if (_isDown) {
        _scale = Lerp(_from, pressedScale, part);
    } else {
        // Springs a little beyond.
        float swing = std::pow(2.0f, -9 * part) * std::cos(part * 3 * Pi);
        _scale = part < 1 ? 1 + (_from - 1) * swing : 1;
        if (part >= 1) _moving = 0;
    }
}

void Button::OnDisable() {
    _moving = 0;
    _scale = 1;
    _isDown = _isHeld = false;
}

bool Button::Enter(CanvasPass& pass) {
    _greyAround = pass.grey;
    if (greyWhenOff && !interactable) pass.grey = 1;
    _tintAround = pass.tint;
    if (!interactable || _isDown) pass.tint = pass.tint * (interactable ? pressedColor : disabledColor);
    // Only while it is drawn. Whoever moves or scales it knows nothing of the finger, and is not disturbed.
    if (pass.renderer && _scale != 1) {
        _rest = Owner().LocalScale();
        Owner().SetLocalScale(_rest * _scale);
    }
    return true;
}

void Button::Exit(CanvasPass& pass) {
    if (pass.renderer && _scale != 1) Owner().SetLocalScale(_rest);
    pass.grey = _greyAround;
    pass.tint = _tintAround;
}

}  // namespace engine
