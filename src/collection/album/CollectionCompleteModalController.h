/*
 * Pairs a controller that is given a card set with the view that lays out its cards and reward.
 */
#pragma once

#include "collection/album/AlbumModalController.h"
#include "collection/cards/CardView.h"
#include "ui/widgets/amounts/UIRewardComponent.h"

namespace Zelk {

// All cards of a set that the player has just claimed, and what they bring.
class CollectionCompleteModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Setup(const CollectionSetConfig& set, const std::vector<CardRow>& cards);

private:
    base::Ref<LocalizedText> _name;
    base::Ref<engine::SceneObject> _cardsHolder;
    base::Ref<CardView> _cardTemplate;
    base::Ref<UIRewardComponent> _reward;
    // The first is both the time a card takes to grow and the wait before the first card; the
    // second is added once more for each card after it.
    float _cardAppearSeconds = 0.3f, _secondsBetweenCards = 0.07f;

    // Instances of _cardTemplate, which Setup brings to the number of cards in the set.
    std::vector<base::Ref<CardView>> _cards;
};

class CollectionCompleteModalController : public AlbumModalController<CollectionCompleteModalViewPresenter> {
public:
    // Has to come before OnShow, which leaves the view unfilled without a set.
    void Setup(CardSetRow set) { _set = std::move(set); }
    using ModalsController::Setup;

protected:
    void OnShow() override;
    void PlayOpeningSound() override;

private:
    CardSetRow _set;
};

}  // namespace Zelk
