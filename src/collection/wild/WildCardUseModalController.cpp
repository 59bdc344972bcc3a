/*
 * Lets the player spend a wild card on a missing card. The presenter builds a LockedCardsWidget
 * for each set that still lacks cards, and a press on a card goes to Select, which keeps the one
 * choice and enables the use button. That button runs UseClickedHandler, which asks the collection
 * to spend the wild card and writes the chosen card to the caller's shared CardRow.
 */
#include "collection/wild/WildCardUseModalController.h"

#include "core/analytics/events/InteractionEvents.h"
#include "ui/audio/AudioProxy.h"
#include "ui/components/Instances.h"

namespace Zelk {

MODAL(WildCardUseModal, WildCardUseModalController);

DESCRIBE(LockedCardsWidget, BASE(engine::Component), FIELD(_nameLabel), FIELD(_cardsProgress), FIELD(_reward),
         FIELD(_cardsRoot), FIELD(_speechBubble), FIELD(_cardTemplate));
DESCRIBE(WildCardUseModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_scroll), FIELD(_setTemplate),
         FIELD(_useButton));

void LockedCardsWidget::Setup(const CollectionSetConfig& set, const CollectionManager& collection) {
    const CardSetProgress progress = collection.GetProgress(set.Uid);
    const std::vector<CardRow> missing = collection.MissingCardsOf(set.Uid);
    _nameLabel->SetTextId(set.Name);
    _cardsProgress->SetupProgressBar(progress.current, progress.target);
    _reward->Clear();
    _reward->Setup(set.Reward);
    // The bubble is for a set that a single card would complete.
    _speechBubble->SetActive(missing.size() == 1);
    SetListItemInstancesExactCount(_cardItems, int(missing.size()), *_cardTemplate, *_cardsRoot);
    for (size_t i = 0; i < missing.size(); i++) {
        _cardItems[i]->Owner().SetName(missing[i]->Uid);
        // Face rather than Missing, which would grey the cards and withhold their pictures.
        _cardItems[i]->SetCard(missing[i], CardSide::Face);
    }
}

void WildCardUseModalViewPresenter::Setup(const CollectionManager& collection) {
    std::vector<CardSetRow> sets = collection.Catalog().Sets();
    // Complete sets drop out before the widgets are counted, so that set i and widget i stay in
    // step.
    std::erase_if(sets, [&](const CardSetRow& set) { return collection.MissingCardsOf(set->Uid).empty(); });
    SetListItemInstancesExactCount(_lockedCardsWidgets, int(sets.size()), *_setTemplate, _scroll->content->Owner());
    for (size_t i = 0; i < sets.size(); i++) {
        _lockedCardsWidgets[i]->Setup(*sets[i], collection);
        for (const auto& card : _lockedCardsWidgets[i]->Cards())
            card->OnPressed.Add(this, &WildCardUseModalViewPresenter::OnCardPressed);
    }
    _scroll->content->SetAnchoredPosition({0, 0});
    // Comes last, since it also resets the mark on the cards that the widgets now hold.
    Select(nullptr);
}

void WildCardUseModalViewPresenter::Select(CardRow card) {
    _selected = std::move(card);
    _useButton->interactable = _selected != nullptr;
    if (_selected) AudioProxy::PlaySound("CardFlip");
    for (const auto& widget : _lockedCardsWidgets) {
        // SetSelected ignores a card whose state stays the same, so only the old and the new
        // choice move.
        for (const auto& item : widget->Cards()) item->SetSelected(item->Card() == _selected);
    }
}

void WildCardUseModalController::OnShow() {
    ModalsController::OnShow();
    View().OnUseButton().Add(this, &WildCardUseModalController::UseClickedHandler);
    View().Setup(*_collection);
}

void WildCardUseModalController::UseClickedHandler() {
    LogInteraction("tap_on_hud", "collections", "use_wild_card");
    const CardRow card = View().Selected();
    // If nothing is chosen or the collection refuses, the window stays open and nothing is
    // written.
    if (!card || !_received || !_collection->UseWildCard(card->Uid)) return;
    *_received = card;
    // Must come after the write, because OnHide lets go of _received.
    Hide();
}

}  // namespace Zelk
