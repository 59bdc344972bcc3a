/*
 * Takes an element from hidden to shown and back. Showing asks HudSlotsManager for a place before
 * the body slides in; hiding slides it out first, and only then turns the object off and gives the
 * place back. Init must have run before, since it finds the HUD and the slots that these steps
 * use.
 */
#include "hud/elements/GenericHudDrivenHudComponent.h"

#include "engine/ui/RectTransform.h"
#include "hud/elements/HudSlotsManager.h"
#include "hud/frame/GenericHudManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(GenericHudDrivenHudComponent, BASE(engine::Component), FIELD(SlotUid), FIELD(_body), FIELD(_button),
         FIELD(_shouldHideWhenNoInternet));
DESCRIBE(ScreenHudDrivenHudComponent, BASE(GenericHudDrivenHudComponent), FIELD(_screenType));

constexpr float ElementSlideWidth = 320;

void GenericHudDrivenHudComponent::Init(IContext& context) {
    _context = &context;
    _hud = context.Resolve<GenericHudManager>();
    _slots = context.Resolve<HudSlotsManager>();
    _hud->HudShown.Add(this, &GenericHudDrivenHudComponent::HudShownHandler);
    if (_button) _button->Clicked.Add(this, &GenericHudDrivenHudComponent::ButtonHandler);
    _forceShow.Changed.Add(this, [this](bool isForced) {
        if (isForced || !_hud) return;
        // While a hold lasts, TryToHide does nothing, so a hide refused then is made up for here.
        // If the HUD is still there, the element has only lost its claim to be seen.
        _hud->IsHudVisible() ? _slots->RearrangeSoon() : TryToHide();
    });
    ForceHide(false);
}

void GenericHudDrivenHudComponent::TryToShow() {
    if (_hud->IsLocked() || !ShouldBeShown()) return;
    // Comes before the check of _isShown, so it also runs for an element already shown, and before
    // the slots ask for a prize.
    OnWanted();
    if (_isShown || !_slots->TryToShow(*this)) return;
    _isShown = true;
    _slide.Kill();
    if (_body) {
        // Only an element that was off starts outside, at x = -320 on the left. One caught while
        // sliding out turns back from where it is.
        if (!Owner().Active()) _body->Rect()->SetAnchoredPosition({_outwards * ElementSlideWidth, 0});
        _slide = engine::Tween::MoveAnchored(*_body, {}, 0.35f).SetEase(engine::Ease::OutBack, 1.1f);
    }
    Owner().SetActive(true);
    SetTouchable(true);
    OnShow();
}

void GenericHudDrivenHudComponent::TryToHide() {
    if (_forceShow.Any() || !_isShown) return;
    _isShown = false;
    SetTouchable(false);
    OnHide();
    _slide.Kill();
    if (!_body) return OutroAnimationCallback();
    _slide =
        engine::Tween::MoveAnchored(*_body, {_outwards * ElementSlideWidth, 0}, 0.2f).SetEase(engine::Ease::InQuad);
    _slide.OnComplete(this, &GenericHudDrivenHudComponent::OutroAnimationCallback);
}

void GenericHudDrivenHudComponent::OutroAnimationCallback() {
    Owner().SetActive(false);
    _slots->RefreshOnHide(*this, HideType::Hide);
}

void GenericHudDrivenHudComponent::ForceHide(bool destroying) {
    _isShown = false;
    _slide.Kill();
    if (!destroying) Owner().SetActive(false);
    // _slots is still null if the object is destroyed before Init.
    if (_slots) _slots->RefreshOnHide(*this, destroying ? HideType::Destroy : HideType::ForceHide);
}

void GenericHudDrivenHudComponent::OnDestroy() { ForceHide(true); }

void GenericHudDrivenHudComponent::RefreshVisibility() {
    if (!ShouldBeShown()) {
        // A folded element isn't shown, so TryToHide passes it by; the rearrangement takes it off
        // the folded list.
        _slots->RearrangeSoon();
        TryToHide();
    } else if (_hud->IsHudVisible()) {
        TryToShow();
    }
}

void GenericHudDrivenHudComponent::ConnectionStatusChangedHandler(bool) {
    if (_shouldHideWhenNoInternet) RefreshVisibility();
}

void GenericHudDrivenHudComponent::ButtonHandler() {
    _hud->ThroughFlow({this, &GenericHudDrivenHudComponent::ButtonAction});
}

void GenericHudDrivenHudComponent::SetTouchable(bool touchable) {
    Owner().GetOrAddComponent<engine::CanvasGroup>().catchesTouches = touchable;
}

bool ScreenHudDrivenHudComponent::ShouldBeShown() {
    return HasAny(_screenType, _context->Resolve<IScreensManager>()->TargetScreen());
}

bool IsOnFullHudScreen(IContext& context) {
    return HasAny(ScreenType::FullHudScreen, context.Resolve<IScreensManager>()->TargetScreen());
}

}  // namespace Zelk
