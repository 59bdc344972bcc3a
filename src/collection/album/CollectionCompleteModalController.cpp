/*
 * Shows a whole set as face-up cards that pop up one after another, with the set's name and
 * reward. OnShow hands the set and the catalog's cards to the view, so the controller must have
 * been given its set before.
 */
#include "collection/album/CollectionCompleteModalController.h"

#include "ui/audio/AudioProxy.h"
#include "ui/components/Instances.h"

namespace Zelk {

MODAL(CollectionCompleteModal, CollectionCompleteModalController);

DESCRIBE(CollectionCompleteModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_name), FIELD(_cardsHolder),
         FIELD(_cardTemplate), FIELD(_reward), FIELD(_cardAppearSeconds), FIELD(_secondsBetweenCards));

void CollectionCompleteModalController::OnShow() {
    ModalsController::OnShow();
    if (_set) View().Setup(*_set, _collection->Catalog().GetCardsOfSet(_set->Uid));
}

void CollectionCompleteModalController::PlayOpeningSound() { AudioProxy::PlaySound("SceneComplete"); }

void CollectionCompleteModalViewPresenter::Setup(const CollectionSetConfig& set, const std::vector<CardRow>& cards) {
    _name->SetTextId(set.Name);
    _reward->SetupReward(set.Reward);
    SetListItemInstancesExactCount(_cards, int(cards.size()), *_cardTemplate, *_cardsHolder);
    for (size_t i = 0; i < cards.size(); i++) {
        _cards[i]->SetCard(cards[i], CardSide::Face);
        _cards[i]->DisableTouchable();
        _cards[i]->Shine();
        // Zero scale hides the card until its tween starts. With the defaults of 0.3 and 0.07
        // seconds the first card starts at 0.3 and the ninth at 0.3 + 8 * 0.07 = 0.86.
        _cards[i]->Owner().SetLocalScale({0, 0, 1});
        engine::Tween::Scale(_cards[i]->Owner(), 1, _cardAppearSeconds)
            .SetEase(engine::Ease::OutBack)
            .SetDelay(_cardAppearSeconds + float(i) * _secondsBetweenCards);
    }
}

}  // namespace Zelk
