/*
 * Reveals a pack and sends its cards to the collection tab. Play clones a view for each card and
 * starts a Draw for it, which flies and flips the card and turns a duplicate into tokens. The
 * close button stays off until all draws have ended; a tap then runs FlyToTab, which hides the
 * screen after the last landing. These steps share _cards, which OnHide empties, and _bar, which
 * Reveal sets before anything plays.
 */
#include "collection/packs/CardsRewardScreenController.h"

#include "engine/scene/Template.h"
#include "hud/bottom/BottomBarController.h"
#include "hud/frame/GenericHudManager.h"
#include "ui/audio/AudioProxy.h"

#include <cmath>

namespace Zelk {

MODAL(CardsRewardModal, CardsRewardScreenController);

DESCRIBE(CardsRewardScreenViewPresenter, BASE(ModalsViewPresenter), FIELD(_stage), FIELD(_pack), FIELD(_rewardsHolder),
         FIELD(_rewardCountText), FIELD(_protoCard), FIELD(_slotSize), FIELD(_scaleByNumberOfCardsCurve), FIELD(_draw),
         FIELD(_flyToTab), FIELD(_secondsBetweenDraws), FIELD(_tokenDelaySeconds), FIELD(_secondsBetweenFlights),
         FIELD(_secondsAfterLanding));

void CardsRewardScreenController::OnShow() {
    ModalsController::OnShow();
    // Moved out, so that the same pack is not revealed again on a later show.
    View().Reveal(std::exchange(_pack, {}), _services->Resolve<GenericHudManager>()->BottomBar());
}

std::vector<engine::Vec2> CardsRewardScreenViewPresenter::Slots(int count) {
    constexpr int mostColumns = 4;
    // Zero cards would make root zero, and the next step divides by it.
    if (count < 1) return {};
    // For 10 cards root is 3, columns are (10 + 2) / 3 = 4 and rows (10 + 3) / 4 = 3; the last row
    // holds 2, at x -0.5 and 0.5 and y -1. 13 cards would take 5 columns, but the limit makes that
    // 4 columns and 4 rows.
    const int root = int(std::sqrt(count));
    const int columns = std::min((count + root - 1) / root, mostColumns), rows = (count + columns - 1) / columns;
    std::vector<engine::Vec2> slots;
    for (int i = 0; i < count; i++) {
        const int row = i / columns, inRow = std::min(columns, count - row * columns);
        slots.emplace_back(float(i % columns) - float(inRow - 1) / 2, float(rows - 1) / 2 - float(row));
    }
    return slots;
}

void CardsRewardScreenViewPresenter::Reveal(CardPack pack, BottomBarController& bar) {
    _bar = &bar;
    Start(Play(std::move(pack)));
}

void CardsRewardScreenViewPresenter::ShowCount(int cards) {
    _rewardCountText->text = cards > 0 ? "x" + std::to_string(cards) : "";
}

base::Async<> CardsRewardScreenViewPresenter::Play(CardPack pack) {
    const int count = int(pack.size());
    CloseButton->interactable = false;
    ShowCount(count);
    _stage->Play("Open");
    _stage->Evaluate();
    AudioProxy::PlaySound("CardPackOpen");
    co_await _stage->Done();

    const std::vector<engine::Vec2> slots = Slots(count);
    const float size = _scaleByNumberOfCardsCurve.At(float(count));
    std::vector<base::Async<>> draws;
    for (int i = 0; i < count; i++) {
        _cards.emplace_back(&engine::Clone(*_protoCard, &*_rewardsHolder));
        // A pack of 3 counts down x2, x1 and then nothing.
        ShowCount(count - i - 1);
        draws.push_back(Start(Draw(_cards.back(), pack[i], slots[i], size)));
        co_await base::Seconds(_secondsBetweenDraws);
    }
    _stage->Play("Emptied");
    // The draws overlap, so each has to be awaited before the cards may be sent away.
    for (const auto& draw : draws) co_await draw;
    _stage->Play("Ready");
    co_await _stage->Done();
    CloseButton->interactable = true;
}

// Takes the card by value, as _cards may reallocate while this is suspended.
base::Async<> CardsRewardScreenViewPresenter::Draw(base::Ref<CardView> card, AwardedCard awarded, engine::Vec2 slot,
                                                   float size) {
    card->SetCard(awarded.card, CardSide::Back);
    card->DisableTouchable();
    card->Shine();
    card->Owner().SetPosition(_pack->Position());
    AudioProxy::PlaySound("CardDraw");
    // Slots count in card sizes, so the spacing shrinks with the cards: slot -1 at width 200 and
    // size 0.5 lies at -100. Fly works in world positions, hence the conversion.
    const engine::Vec3 place(slot.x * _slotSize.x * size, slot.y * _slotSize.y * size, 0);
    co_await _draw.Fly(card->Owner(), _rewardsHolder->ToWorld().Point(place), size).Done();
    co_await card->Flip();
    card->SetNew(!awarded.isDuplicate);
    if (!awarded.isDuplicate) co_return;
    co_await base::Seconds(_tokenDelaySeconds);
    co_await card->TurnIntoToken(awarded.tokens);
}

void CardsRewardScreenViewPresenter::OnCloseButtonClick() {
    // The exchange lets only the first tap start the flight.
    if (std::exchange(CloseButton->interactable, false)) Start(FlyToTab());
}

base::Async<> CardsRewardScreenViewPresenter::FlyToTab() {
    // Held until the coroutine ends, thus through the last landing and the delay after it.
    const base::Hold tabIsUp = _bar->Button(ButtonType::Collection).TemporaryShow();
    _stage->Play("Leave");
    AudioProxy::PlaySound("CurrencyFlyStart");
    std::vector<base::Async<>> flights;
    for (size_t i = 0; i < _cards.size(); i++) {
        flights.push_back(Start(FlyCard(_cards[i], i % 2 == 0 ? 1 : -1)));
        co_await base::Seconds(_secondsBetweenFlights);
    }
    for (const auto& flight : flights) co_await flight;
    co_await base::Seconds(_secondsAfterLanding);
    Hide();
    TriggerOnCloseClicked();
}

base::Async<> CardsRewardScreenViewPresenter::FlyCard(base::Ref<CardView> card, float side) {
    CardFlight flight = _flyToTab;
    flight.bend *= side;
    flight.tilt *= side;
    const engine::Vec3 tab(_bar->PositionOf(ButtonType::Collection));
    // Passes on the scale that the card has in its slot, so the flight's curve is relative to
    // that.
    co_await flight.Fly(card->Owner(), tab, card->Owner().LocalScale().x).Done();
    card->Vanish();
    _bar->Button(ButtonType::Collection).PlayImpactAnimation();
}

void CardsRewardScreenViewPresenter::OnHide() {
    for (const auto& card : std::exchange(_cards, {})) card->Owner().Destroy();
}

}  // namespace Zelk
