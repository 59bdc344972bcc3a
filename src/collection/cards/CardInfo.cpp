/*
 * Enlarges a card out of its set and later flies it back. Show hides the original by its alpha, so
 * that it stays active, and sends a second view from there to the resting place. The close button
 * starts PutBack, which ends by switching the object off, and OnDisable then makes the original
 * visible again.
 */
#include "collection/cards/CardInfo.h"

#include "engine/motion/Animator.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(CardInfo, BASE(engine::Component), FIELD(_card), FIELD(_place), FIELD(_description), FIELD(_rarity),
         FIELD(_closeButton), FIELD(_out), FIELD(_back));

void CardInfo::OnCreate() {
    _closeButton->Clicked.Add(this, [this] { Start(PutBack()); });
    _card->DisableTouchable();
}

void CardInfo::Show(CardView& original) {
    if (Owner().Active()) return;
    Owner().SetActive(true);
    _original = &original;
    _original->Owner().GetOrAddComponent<engine::CanvasGroup>().alpha = 0;
    _card->SetCard(original.Card(), CardSide::Face);
    _card->Shine();
    _description->SetTextId(original.Card()->UniqueInfo);
    static constexpr const char* rarityTexts[] = {"COLLECTION_COMMON", "COLLECTION_RARE", "COLLECTION_EPIC"};
    // A rarity outside the three texts takes the nearest one: 7 shows as epic.
    _rarity->SetTextId(rarityTexts[std::clamp(original.Card()->Rarity, 0, int(CollectionCardRarity::Epic))]);
    _closeButton->interactable = true;

    GetComponent<engine::Animator>()->Play("Show");
    GetComponent<engine::Animator>()->Evaluate();
    AudioProxy::PlaySound("CardDraw");
    _card->Owner().SetPosition(original.Owner().Position());
    _flight = _out.Fly(_card->Owner(), _place->Position());
}

base::Async<> CardInfo::PutBack() {
    _closeButton->interactable = false;
    GetComponent<engine::Animator>()->Play("Hide");
    AudioProxy::PlaySound("CardFlip");
    // Stops the flight out if it is still under way; the card then returns from wherever it is.
    _flight.Kill();
    _flight = _back.Fly(_card->Owner(), (_original ? _original->Owner() : *_place).Position());
    co_await _flight.Done();
    Owner().SetActive(false);
}

// Runs too if the object is switched off before PutBack ends, so the original does not stay
// hidden.
void CardInfo::OnDisable() {
    _flight.Kill();
    if (const auto original = std::exchange(_original, nullptr))
        original->Owner().GetOrAddComponent<engine::CanvasGroup>().alpha = 1;
}

}  // namespace Zelk
