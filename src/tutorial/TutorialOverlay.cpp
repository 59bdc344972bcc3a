/*
 * Draws the tutorial's layer over the game and reports what the player is asked to do. Callers
 * switch its parts on with Say, ShowHand, ShowArrow and the like, which store callbacks for
 * places; Follow asks these again in each update, so the parts keep to elements that move. Before
 * that, OnUpdate decides whether the whole overlay must hide for another window. Open has to
 * supply the services first, and Leave ends the updates for good while the overlay fades.
 */
#include "tutorial/TutorialOverlay.h"

#include "base/Clock.h"
#include "engine/scene/Screen.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

using engine::Rect;
using engine::Vec2;

DESCRIBE(DimmingWithHoles, BASE(engine::Graphic), FIELD(shape), FIELD(shapeScale));
DESCRIBE(TutorialOverlay, BASE(engine::Component), FIELD(_dimming), FIELD(_locker), FIELD(_front), FIELD(_hand),
         FIELD(_arrow), FIELD(_guide), FIELD(_goOn), FIELD(_tapArea), FIELD(_words), FIELD(_margin),
         FIELD(_secondsToEnter), FIELD(_secondsAfterSkip));

// --- The dimming. Its canvas covers the screen, whose points are the world of an overlay ---

bool DimmingWithHoles::Catches(Vec2 point) const {
    // The holes are in points of the screen, so the local point must be converted before they are
    // compared.
    const Vec2 screen = Owner().ToWorld().Point({point.x, point.y, 0}).Xy();
    return std::ranges::none_of(holes, [&](const Rect& hole) { return hole.Contains(screen); });
}

void DimmingWithHoles::Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) {
    engine::Renderer& renderer = *pass.renderer;
    if (!holes.empty()) {
        renderer.BeginMask();
        // The holes go into the mask first, and the dimming is drawn against it afterwards.
        // Without holes no mask is begun at all.
        for (const Rect& hole : holes) renderer.DrawSliced(*shape, hole, engine::Matrix(), {}, shapeScale);
        renderer.UseMask(false);
    }
    renderer.DrawRect(Owner().Rect()->Rect(), Owner().ToWorld(), style);
    if (!holes.empty()) renderer.EndMask();
}

// --- Coming and going ---

TutorialOverlay& TutorialOverlay::Open(IContext& context) {
    auto& overlay = *engine::Asset<engine::Template>("tutorial/Overlay")->Instantiate().GetComponent<TutorialOverlay>();
    // These are set after the template is instantiated, which is why Clear and OnUpdate check for
    // the modals manager first.
    overlay._modals = context.Resolve<IModalsManager>();
    overlay._screens = context.Resolve<IScreensManager>();
    overlay._beneath = overlay._modals->CurrentActiveModal();
    return overlay;
}

void TutorialOverlay::OnCreate() {
    _tapArea->Clicked.Add(this, &TutorialOverlay::OnTap);
    Clear();
}

// The resting state is static and outlives this object, so it is lifted here too, in case the
// overlay goes without Leave.
void TutorialOverlay::OnDestroy() { TutorialElementsHighlighter::SetResting(false); }

void TutorialOverlay::Leave() {
    // Set before the fade: from now on OnUpdate returns early and cannot put the opacity back to 1
    // or take touches again.
    _isLeaving = true;
    auto* group = GetComponent<engine::CanvasGroup>();
    group->catchesTouches = false;
    TutorialElementsHighlighter::SetResting(false);
    engine::Tween::Fade(Owner(), 0, 0.15f).OnComplete(this, [this] { Owner().Destroy(); });
}

void TutorialOverlay::Clear() {
    Lock(false);
    Dim(false);
    Silence();
    HideHand();
    HideArrow();
    AwaitTap(false);
    SetHoles(nullptr);
    // Whatever window is on top now becomes the one spoken of, so a later step does not give way
    // to it.
    if (_modals) _beneath = _modals->CurrentActiveModal();
}

// Windows that open by themselves must not lie under the dimming, where nobody could close them.
bool TutorialOverlay::MustGiveWay() const {
    const ModalsController* top = _modals->CurrentActiveModal();
    // With no window on top the second test fails, so closing the window beneath does not hide the
    // overlay by itself.
    return _screens->IsTransitionInProgress() || (top && _beneath != top) || (_isCovered && _isCovered());
}

void TutorialOverlay::OnUpdate() {
    if (_isLeaving || !_modals) return;
    // Acts on a change alone, so the opacity and the touches are not written anew in each frame.
    if (const bool gives = MustGiveWay(); std::exchange(_isGivingWay, gives) != gives) {
        auto* group = GetComponent<engine::CanvasGroup>();
        group->alpha = gives ? 0 : 1;
        group->catchesTouches = !gives;
        TutorialElementsHighlighter::SetResting(gives);
    }
    Follow();
}

// --- The dimming and the touches ---

void TutorialOverlay::Lock(bool isLocked) { _locker->SetActive(isLocked); }
void TutorialOverlay::Dim(bool isDimmed) { _dimming->Owner().SetActive(isDimmed); }

void TutorialOverlay::AwaitTap(bool isAwaited) {
    // Forgets an earlier tap both when a wait begins and when it ends, so it cannot answer the
    // next step.
    _isTapped = false;
    _tapArea->Owner().SetActive(isAwaited);
    _goOn->SetActive(isAwaited);
}

// A tap while the guide still comes in lets him stand; what follows it at once was meant for that too.
void TutorialOverlay::OnTap() {
    const double now = base::Clock::Time();
    if (now < _deafUntil) return;
    // With the default times, a tap 0.2 s after he enters ends his animation, and taps are ignored
    // until 0.6 s. Neither counts as an answer.
    if (_guide->Active() && now < _enteredAt + _secondsToEnter) {
        engine::Tween::KillAll(*_guide);
        _guide->SetLocalScale({1, 1, 1});
        _deafUntil = now + _secondsAfterSkip;
        return;
    }
    AudioProxy::PlaySound("GenericButtonTap");
    _isTapped = true;
}

// --- The guide ---

void TutorialOverlay::Say(const std::string& textId, std::vector<Place> about) {
    _about = std::move(about);
    _words->SetTextId(textId);
    _guide->SetActive(true);
    _enteredAt = base::Clock::Time();
    AudioProxy::PlaySound("SpeechBubbleWithCharacterShow");
    // Needs the places stored above. The scale is then reset, since an entrance that was cut short
    // may have left him at another size.
    PlaceGuide();
    _guide->SetLocalScale({1, 1, 1});
    engine::Tween::Play(*_guide, "appear");
}

void TutorialOverlay::Silence() { _guide->SetActive(false); }

// The hand lies below its fingertip, unless the screen ends there.
bool TutorialOverlay::PointsDown(float fingertip) const {
    // With a safe area that begins at 40 and a hand 200 high, a fingertip at 200 is too low, as
    // 200 < 240.
    return fingertip < engine::Screen::SafeArea().y + _hand->Rect()->Size().y;
}

// Beside what he speaks of, on the side where there is more room, unless another place hides less.
void TutorialOverlay::PlaceGuide() {
    const Rect screen = engine::Screen::SafeArea();
    const float half = _guide->Rect()->Size().y / 2;
    const float lowest = screen.y + half + _margin;
    // Never under the lowest place, even if he is taller than the screen, because clamp needs its
    // bounds in order.
    const float highest = std::max(lowest, screen.Max().y - half - _margin);
    float y = lowest;
    if (!_about.empty()) {
        const Rect first = _about.front()();
        // An arrow that shows stands between him and the place, so its height is added to the gap.
        const float gap = _margin * 2 + (_arrow->Active() ? _arrow->Rect()->Size().y : 0);
        float above = first.Max().y + half + gap, below = first.y - half - gap;
        if (_hand->Active()) {  // it may reach out beyond the place
            const float middle = first.Centre().y, length = _hand->Rect()->Size().y + _margin;
            if (PointsDown(middle))
                above = std::max(above, middle + length + half);
            else
                below = std::min(below, middle - length - half);
        }
        const bool isRoomAbove = screen.Max().y - first.Max().y > first.y - screen.y;
        // Sums how much of each place's height he would cover; widths are ignored. Covering 30 of
        // the first place costs 120, more than 100 of another.
        const auto hidden = [&](float at) {
            float sum = 0, weight = 4;  // the first matters most, but half a row of a board less than its goals
            for (const Place& place : _about) {
                const Rect one = place();
                sum += weight * std::max(0.0f, std::min(at + half, one.Max().y) - std::max(at - half, one.y));
                weight = 1;
            }
            return sum;
        };
        y = std::clamp(isRoomAbove ? above : below, lowest, highest);
        // Tries the other side, then the top, then the bottom. A tie keeps the earlier choice, so
        // he leaves the roomier side only if that hides less.
        for (const float other : {std::clamp(isRoomAbove ? below : above, lowest, highest), highest, lowest}) {
            if (hidden(other) < hidden(y)) y = other;
        }
    }
    _guide->SetLocalPosition({engine::Canvas::LocalPoint(*_guide->Parent(), {screen.Centre().x, y})});
}

std::optional<TutorialOverlay::Request> TutorialOverlay::Asked() const {
    // The order matters where several parts show: an awaited tap comes before the hand, and the
    // hand before the arrow. While touches are locked or the overlay is hidden, nothing is asked.
    if (_isLeaving || _isGivingWay || _locker->Active()) return std::nullopt;
    if (_tapArea->Owner().Active()) return Request{engine::Screen::Area().Centre(), engine::Screen::Area().Centre()};
    if (_hand->Active()) return Request{_from().Centre(), (_to ? _to : _from)().Centre()};
    if (_arrow->Active()) return Request{_arrowPlace().Centre(), _arrowPlace().Centre()};
    return std::nullopt;
}

// --- The hand and the arrow ---

void TutorialOverlay::ShowHand(Place from, Place to, Vec2 offset) {
    _from = std::move(from);
    _to = std::move(to);
    _handOffset = offset;
    _handStart = base::Clock::Time();
    _hand->SetActive(true);
    // Placed at once, so that it does not show for a frame where it last stood.
    MoveHand();
}

void TutorialOverlay::HideHand() { _hand->SetActive(false); }

void TutorialOverlay::ShowArrow(Place at) {
    _arrowPlace = std::move(at);
    _arrow->SetActive(true);
    PointArrow();
}

void TutorialOverlay::HideArrow() { _arrow->SetActive(false); }

void TutorialOverlay::Follow() {
    // Without a source the list is emptied, and the dimming covers the whole screen.
    _dimming->holes = _holes ? _holes() : std::vector<Rect>();
    if (_guide->Active()) PlaceGuide();
    if (_hand->Active()) MoveHand();
    if (_arrow->Active()) PointArrow();
}

// Goes from 0 to 1 between the two times, slow at both ends, and stays there outside them: a
// quarter of the way gives about 0.16.
static float Smooth(double from, double to, double now) {
    const float share = std::clamp(float((now - from) / (to - from)), 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

// It comes, presses, goes over and leaves; or it stays and taps.
void TutorialOverlay::MoveHand() {
    constexpr double way = 1.9, tap = 1.1;
    const double time = std::fmod(base::Clock::Time() - _handStart, _to ? way : tap);
    Vec2 place = _from().Centre();
    float opacity = 1, size = 1;
    if (_to) {
        place = place + (_to().Centre() - place) * Smooth(0.45, 1.05, time);
        // Fully seen from 0.2 to 1.3 s and gone by 1.5 s, so the jump back to the start at 1.9 s
        // is not seen.
        opacity = Smooth(0, 0.2, time) - Smooth(1.3, 1.5, time);
        // Shrinks from 1.15 to 0.95 as it presses, stays so while it travels, and grows again on
        // arrival.
        size = 1.15f - 0.2f * Smooth(0.2, 0.4, time) + 0.2f * Smooth(1.05, 1.25, time);
    } else {
        size = 1.12f - 0.17f * (Smooth(0.2, 0.4, time) - Smooth(0.5, 0.8, time));
    }
    // It also lies to the right of it, with the same exception.
    const bool isLow = PointsDown(place.y);
    const bool isFarRight = place.x > engine::Screen::SafeArea().Max().x - _hand->Rect()->Size().x;
    _hand->SetLocalPosition({engine::Canvas::LocalPoint(*_hand->Parent(), place + _handOffset)});
    // A negative scale mirrors the hand, so it reaches back into the screen while the fingertip
    // stays at the place.
    _hand->SetLocalScale({isFarRight ? -size : size, isLow ? -size : size, 1});
    _hand->GetComponent<engine::CanvasGroup>()->alpha = opacity;
}

void TutorialOverlay::PointArrow() {
    const Rect place = _arrowPlace();
    const bool isAbove = place.Centre().y > engine::Screen::SafeArea().Centre().y;
    // Runs between 0 and 28, so the tip touches the edge of the place and moves away but never
    // enters it.
    const float swing = 14 * float(1 + std::sin(base::Clock::Time() * 6));
    const Vec2 tip{place.Centre().x, isAbove ? place.y - swing : place.Max().y + swing};
    _arrow->SetLocalPosition({engine::Canvas::LocalPoint(*_arrow->Parent(), tip)});
    _arrow->SetLocalScale({1, isAbove ? 1.0f : -1.0f, 1});
}

}  // namespace Zelk
