/*
 * Brings a wild card to its resting place, waits for a tap, and flies it into its button.
 * StartWcReceiveAnimation hides the bar's own card and runs Arrive, which calls onShown and at its
 * end switches the close button on. The tap runs Depart, which calls onHitIcon at the landing.
 * OnHide shows the bar's card again, even if the sequence was cut short.
 */
#include "collection/wild/WildCardRewardScreenController.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

MODAL(WildCardRewardModal, WildCardRewardScreenController);

DESCRIBE(WildCardRewardScreenViewPresenter, BASE(ModalsViewPresenter), FIELD(_stage), FIELD(_text), FIELD(_wildCard),
         FIELD(_wcTargetPosition), FIELD(_trailFx), FIELD(_impactFx), FIELD(_receive), FIELD(_flyToIcon),
         FIELD(_reveal), FIELD(_return), FIELD(_finalBounce));

void WildCardRewardScreenController::OnShow() {
    ModalsController::OnShow();
    View().StartWcReceiveAnimation(std::exchange(_arrival, {}));
}

// A card of the screen's own flies, and the bar's hides meanwhile: so nothing is lost if the screen is swept away.
void WildCardRewardScreenViewPresenter::StartWcReceiveAnimation(WildCardArrival arrival) {
    _arrival = std::move(arrival);
    _text->SetTextId(_arrival.textId);
    if (_arrival.from) _arrival.from->SetActive(false);
    // Without a button the card flies to where it already rests, so Depart needs no special case.
    if (!_arrival.to) _arrival.to = _wcTargetPosition;
    Start(Arrive());
}

void WildCardRewardScreenViewPresenter::OnHide() {
    engine::Tween::KillAll(*_wildCard);
    if (_arrival.from) _arrival.from->SetActive(true);
    _arrival = {};
}

// The target's position is read once, at the start; a target that moves later is not followed.
base::Async<> WildCardRewardScreenViewPresenter::FlyTo(const CardFlight& flight, const engine::SceneObject& target) {
    _trailFx->Play();
    co_await flight.Fly(*_wildCard, target.Position()).Done();
    _trailFx->Stop();
    _impactFx->Owner().SetPosition(_wildCard->Position());
    _impactFx->Play();
}

base::Async<> WildCardRewardScreenViewPresenter::Arrive() {
    CloseButton->interactable = false;
    _stage->Play("Dim");
    _stage->Evaluate();
    _wildCard->SetPosition((_arrival.from ? _arrival.from : _wcTargetPosition)->Position());
    co_await Start(FlyTo(_receive, *_wcTargetPosition));
    AudioProxy::PlaySound("CardRare");
    _stage->Play("Titles");
    co_await _stage->Done();
    if (_arrival.onShown) _arrival.onShown();
    _stage->Play("Ready");
    co_await _stage->Done();
    CloseButton->interactable = true;
}

void WildCardRewardScreenViewPresenter::OnCloseButtonClick() {
    if (std::exchange(CloseButton->interactable, false)) Start(Depart());
}

base::Async<> WildCardRewardScreenViewPresenter::Depart() {
    _stage->Play("Leave");
    co_await Start(FlyTo(_flyToIcon, *_arrival.to));
    AudioProxy::PlaySound("CurrencyFlyEnd");
    if (_arrival.onHitIcon) _arrival.onHitIcon();

    // Back at its resting place, the same object stands for the next card: a flight without
    // distance changes only its scale and tilt.
    _wildCard->SetPosition(_wcTargetPosition->Position());
    co_await _reveal.Fly(*_wildCard, _wildCard->Position()).Done();
    // The bar's own card is still hidden here, and comes back through Hide.
    if (_arrival.from) co_await Start(FlyTo(_return, *_arrival.from));
    co_await _finalBounce.Fly(*_wildCard, _wildCard->Position()).Done();
    Hide();
    TriggerOnCloseClicked();
}

}  // namespace Zelk
