/*
 * Draws one card and plays its flip, its change into tokens and its burst. SetCard has to come
 * first: Shine and Flip read the card's rarity, and SetCard switches off what an earlier use left
 * on, so SetNew, SetSelected and Shine belong after it.
 */
#include "collection/cards/CardView.h"

#include "ui/audio/AudioProxy.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(CardView, BASE(engine::Component), FIELD(_button), FIELD(_body), FIELD(_newBadge), FIELD(_selection),
         FIELD(_tokenHolder), FIELD(_face), FIELD(_back), FIELD(_frame), FIELD(_glow), FIELD(_cardImage), FIELD(_title),
         FIELD(_tokenAmountText), FIELD(_shineFx), FIELD(_impactFx), FIELD(_backs), FIELD(_frames), FIELD(_glowColors),
         FIELD(_flipSeconds), FIELD(_selectedScale), FIELD(_selectSeconds));

void CardView::OnCreate() {
    _button->Clicked.Add(this, [this] { OnPressed(*this); });
}

void CardView::SetCard(CardRow card, CardSide side) {
    _card = std::move(card);
    // The three lists need an entry for each rarity from 0 to Epic, as at() throws on a shorter
    // one.
    const int rarity = std::clamp(_card->Rarity, 0, int(CollectionCardRarity::Epic));
    _back->sprite = _backs.at(rarity);
    _frame->sprite = _frames.at(rarity);
    _glow->color = _glowColors.at(rarity);
    _title->SetTextId(_card->Name);
    _cardImage->Show(side == CardSide::Missing ? "" : _card->SpriteName);

    // A view may be reused in the middle of a tween or after Vanish, so scale and activity are set
    // afresh.
    engine::Tween::KillAll(*_body);
    _body->SetActive(true);
    _body->SetLocalScale({1, 1, 1});
    for (auto* extra : {&*_newBadge, &*_selection, &*_tokenHolder, &_shineFx->Owner()}) extra->SetActive(false);
    // What is rare and still missing glows, so that one wants it.
    _glow->Owner().SetActive(side == CardSide::Missing && !IsCommon());
    ShowSide(side);
}

void CardView::ShowSide(CardSide side) {
    _back->Owner().SetActive(side == CardSide::Back);
    _face->Owner().SetActive(side != CardSide::Back);
    _face->grey = side == CardSide::Missing ? 1 : 0;
}

void CardView::SetSelected(bool isSelected) {
    // The selection object itself holds the state; without this check each call would start the
    // tween again.
    if (_selection->Active() == isSelected) return;
    _selection->SetActive(isSelected);
    engine::Tween::KillAll(*_body);
    engine::Tween::Scale(*_body, isSelected ? _selectedScale : 1, _selectSeconds).SetEase(engine::Ease::OutBack);
}

void CardView::DisableTouchable() {
    _button->interactable = false;
    Owner().GetOrAddComponent<engine::CanvasGroup>().catchesTouches = false;
}

void CardView::Shine() {
    if (IsCommon()) return;
    _glow->Owner().SetActive(true);
    _shineFx->Owner().SetActive(true);
}

base::Async<> CardView::Flip() {
    // With _flipSeconds at 0.3, a common card closes in 0.15 s and opens in 0.3; a rarer one takes
    // 0.3 / 2 * 1.3 = 0.195 and then 0.39.
    const float swell = IsCommon() ? 1.08f : 1.3f, half = _flipSeconds / 2 * (IsCommon() ? 1 : swell);
    co_await engine::Tween::Scale(*_body, engine::Vec3(0, swell, 1), half).SetEase(engine::Ease::InQuad).Done();
    // The sides change while the body has no width, so the switch is not seen.
    ShowSide(CardSide::Face);
    AudioProxy::PlaySound(IsCommon() ? "CardFlip" : "CardRare");
    if (!IsCommon()) _impactFx->Play();
    co_await engine::Tween::Scale(*_body, 1, 2 * half).SetEase(engine::Ease::OutBack).Done();
}

base::Async<> CardView::TurnIntoToken(int tokens) {
    _shineFx->Owner().SetActive(false);
    _tokenAmountText->text = "x" + std::to_string(tokens);
    co_await engine::Tween::Scale(*_body, 0, _flipSeconds).SetEase(engine::Ease::InBack).Done();
    _tokenHolder->SetActive(true);
    _impactFx->Play();
    AudioProxy::PlaySound("CoinGain");
    co_await engine::Tween::Play(*_tokenHolder, "pop").Done();
}

void CardView::Vanish() {
    // Covers both a card that still shows its body and a duplicate that has become tokens.
    for (auto* part : {&*_body, &*_tokenHolder, &_shineFx->Owner()}) part->SetActive(false);
    _impactFx->Play();
    AudioProxy::PlaySound("CurrencyFlyEnd");
}

}  // namespace Zelk
