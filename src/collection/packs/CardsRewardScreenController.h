#pragma once

#include "collection/CollectionManager.h"
#include "collection/cards/CardFlight.h"
#include "collection/cards/CardView.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class BottomBarController;

// A pack tears open, its cards come out and turn over, and a tap sends them to their tab.
class CardsRewardScreenViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Reveal(CardPack pack, BottomBarController& bar);

    // Of so many cards, from the middle of all and in cards' widths and heights: 5 lie as 3 and 2, 7 as 4 and 3.
    static std::vector<engine::Vec2> Slots(int count);

protected:
    void OnCloseButtonClick() override;
    void OnHide() override;

private:
    base::Async<> Play(CardPack pack);
    base::Async<> Draw(base::Ref<CardView> card, AwardedCard awarded, engine::Vec2 slot, float size);
    base::Async<> FlyToTab();
    base::Async<> FlyCard(base::Ref<CardView> card, float side);
    void ShowCount(int cards);

    base::Ref<engine::Animator> _stage;  // of all but the cards: "Open", "Emptied", "Ready", "Leave"
    base::Ref<engine::SceneObject> _pack, _rewardsHolder;
    base::Ref<engine::Label> _rewardCountText;
    base::Ref<CardView> _protoCard;
    engine::Vec2 _slotSize;
    engine::Curve _scaleByNumberOfCardsCurve;
    CardFlight _draw, _flyToTab;
    float _secondsBetweenDraws = 0.2f, _tokenDelaySeconds = 0.5f, _secondsBetweenFlights = 0.08f;
    float _secondsAfterLanding = 0.3f;

    base::Ref<BottomBarController> _bar;
    std::vector<base::Ref<CardView>> _cards;
};

// Shows cards that are the player's already.
class CardsRewardScreenController : public BaseModalsController<CardsRewardScreenViewPresenter> {
public:
    void SetRewards(CardPack pack) { _pack = std::move(pack); }
    bool CanBypassTransition() const override { return true; }

protected:
    void OnShow() override;

private:
    CardPack _pack;
};

}  // namespace Zelk
