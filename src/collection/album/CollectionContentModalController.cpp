/*
 * Shows one set with its progress, its reward and a view for each card, and answers presses on
 * them. The controller fills the view in OnShow and again whenever CollectionSetChanged names its
 * set. The view keeps the set and the collection from the last SetupData, and OnCardPressed relies
 * on them. A press on an owned card goes back to the controller through OnOwnedCardPressed; a
 * missing one gets a speech bubble.
 */
#include "collection/album/CollectionContentModalController.h"

#include "ui/components/Instances.h"

namespace Zelk {

MODAL(CollectionContentModal, CollectionContentModalController);

DESCRIBE(CollectionContentModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_icon),
         FIELD(_progressHolder), FIELD(_collectedHolder), FIELD(_cardsHolder), FIELD(_progress), FIELD(_progressButton),
         FIELD(_rewardButton), FIELD(_reward), FIELD(_speechBubble), FIELD(_rewardSpeechBubble), FIELD(_cardTemplate),
         FIELD(_cardInfo));

void CollectionContentModalController::OnShow() {
    ModalsController::OnShow();
    if (!_set) return;
    // Reached only with a set, which lets OnSetChanged read _set without a test.
    _collection->CollectionSetChanged.Add(this, &CollectionContentModalController::OnSetChanged);
    View().OnOwnedCardPressed.Add(this, &CollectionContentModalController::OnOwnedCardPressed);
    View().SetupData(_set, *_collection);
}

void CollectionContentModalController::OnSetChanged(const std::string& setUid) {
    if (setUid == _set->Uid) View().SetupData(_set, *_collection);
}

void CollectionContentModalViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _progressButton->Clicked.Add(
        this, [this] { _speechBubble->ShowSpeechBubble("COLLECTION_SET_PROGRESS_HINT", _progress->Owner()); });
    _rewardButton->Clicked.Add(this, [this] {
        if (_set) _rewardSpeechBubble->ShowReward(*_set, _rewardButton->Owner());
    });
}

void CollectionContentModalViewPresenter::SetupData(CardSetRow set, CollectionManager& collection) {
    _set = std::move(set);
    _collection = &collection;
    _title->SetTextId(_set->Name);
    _icon->Show(_set->SpriteName);

    const CardSetProgress progress = collection.GetProgress(_set->Uid);
    // With 8 of 9 cards the bar is shown; with 9 of 9 _collectedHolder takes its place.
    const bool isIncomplete = progress.current < progress.target;
    _progressHolder->SetActive(isIncomplete);
    _collectedHolder->SetActive(!isIncomplete);
    if (isIncomplete) _progress->SetupProgressBar(progress.current, progress.target);
    // SetupData can run again while the window is open, so the reward of the last run is cleared
    // before the new one goes in.
    _reward->Clear();
    _reward->Setup(_set->Reward);

    const auto& cards = collection.Catalog().GetCardsOfSet(_set->Uid);
    SetListItemInstancesExactCount(_cardItems, int(cards.size()), *_cardTemplate, *_cardsHolder);
    for (size_t i = 0; i < cards.size(); i++) {
        CardView& item = *_cardItems[i];
        item.Owner().SetName(cards[i]->Uid);
        item.SetCard(cards[i], collection.IsCollected(*cards[i]) ? CardSide::Face : CardSide::Missing);
        item.SetNew(collection.IsNew(*cards[i]));
        item.OnPressed.Add(this, &CollectionContentModalViewPresenter::OnCardPressed);
    }
}

void CollectionContentModalViewPresenter::OnCardPressed(CardView& item) {
    // Both bubbles go first, so a hint from an earlier press does not stay beside the new answer.
    _speechBubble->HideSpeechBubble();
    _rewardSpeechBubble->HideSpeechBubble();
    const CardRow card = item.Card();
    if (_collection->IsCollected(*card)) {
        _cardInfo->Show(item);
        return OnOwnedCardPressed(*card);
    }
    const bool isEpic = RarityOf(*card) == CollectionCardRarity::Epic;
    _speechBubble->ShowSpeechBubble(isEpic ? "COLLECTION_MISSING_EPIC" : "COLLECTION_MISSING_CARD", item.Owner());
}

}  // namespace Zelk
