#pragma once

#include "collection/album/AlbumModalController.h"
#include "collection/cards/CardFlight.h"
#include "collection/cards/CardView.h"

namespace Zelk {

struct WildCardChange {
    CardRow card;
    base::Ref<engine::SceneObject> from;  // the wild cards' button
    base::Ref<engine::SceneObject> to;    // the card's set; without one it vanishes where it is
    base::Delegate<> onCardHitSetItem;
};

// A wild card spins, becomes the card that the player chose, and flies into its set. It takes no taps.
class WildCardTransformScreenViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Transform(WildCardChange change) { Start(Play(std::move(change))); }

private:
    base::Async<> Play(WildCardChange change);

    base::Ref<engine::Animator> _stage;  // of all but the cards: "Dim", "Titles", "Leave"
    base::Ref<engine::SceneObject> _wildCard, _wildCardImage, _targetPosition;
    base::Ref<CardView> _card;
    CardFlight _wildCardFly, _cardGrowth, _cardFly;
    float _cardHideDelaySeconds = 0.4f;
};

class WildCardTransformScreenController : public AlbumModalController<WildCardTransformScreenViewPresenter> {
public:
    void SetData(WildCardChange change) { _change = std::move(change); }

protected:
    void OnShow() override;

private:
    WildCardChange _change;
};

}  // namespace Zelk
