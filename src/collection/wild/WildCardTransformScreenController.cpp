/*
 * Turns a wild card into the chosen card in one sequence without input. OnShow hands over the
 * change, and Play flies the wild card in, twirls it, swaps it for the card and flies that to its
 * set, then calls onCardHitSetItem and hides the screen.
 */
#include "collection/wild/WildCardTransformScreenController.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

MODAL(WildCardTransformModal, WildCardTransformScreenController);

DESCRIBE(WildCardTransformScreenViewPresenter, BASE(ModalsViewPresenter), FIELD(_stage), FIELD(_wildCard),
         FIELD(_wildCardImage), FIELD(_targetPosition), FIELD(_card), FIELD(_wildCardFly), FIELD(_cardGrowth),
         FIELD(_cardFly), FIELD(_cardHideDelaySeconds));

void WildCardTransformScreenController::OnShow() {
    ModalsController::OnShow();
    View().Transform(std::exchange(_change, {}));
}

base::Async<> WildCardTransformScreenViewPresenter::Play(WildCardChange change) {
    const engine::Vec3 middle = _targetPosition->Position();
    engine::SceneObject& card = _card->Owner();
    card.SetActive(false);
    _wildCard->SetActive(true);
    _wildCard->SetPosition(change.from ? change.from->Position() : middle);
    _stage->Play("Dim");
    _stage->Evaluate();
    co_await _wildCardFly.Fly(*_wildCard, middle).Done();
    AudioProxy::PlaySound("WildCardSpin");
    co_await engine::Tween::Play(*_wildCardImage, "collection/twirl").Done();
    _wildCard->SetActive(false);

    // Without a card only the wild card's part is played, yet the callback and the closing still
    // follow.
    if (change.card) {
        card.SetActive(true);
        card.SetPosition(middle);
        _card->SetCard(change.card, CardSide::Back);
        _card->DisableTouchable();
        _card->Shine();
        _card->Flip();
        _stage->Play("Titles");
        // Start and end are the same point, so this flight only scales and tilts.
        co_await _cardGrowth.Fly(card, middle).Done();

        _stage->Play("Leave");
        // Read only now, so the flight aims at where the set lies after the growth.
        const engine::Vec3 set = change.to ? change.to->Position() : middle;
        co_await _cardFly.Fly(card, set).Done();
        _card->Vanish();
    }
    if (change.onCardHitSetItem) change.onCardHitSetItem();
    co_await base::Seconds(_cardHideDelaySeconds);
    Hide();
    TriggerOnCloseClicked();
}

}  // namespace Zelk
