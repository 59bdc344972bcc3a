#pragma once

#include "hud/GoalResourceItem.h"
#include "player/LevelOutcome.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// "So close!": what is still missing, and a way to go on.
class OutOfMovesViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    struct Offer {
        int Moves = 0;
        int64_t Price = 0;
        std::string PriceSprite;
        int64_t Balance = 0;
        std::vector<std::string> ExtraBoosters;  // their pictures
    };
    // Until there is an offer, the player can only go.
    void UpdateContent(LevelOutcome outcome, const std::vector<GoalViewData>& goalsLeft);
    void SetupOffer(const Offer& offer);
    void ShakePrice();

    base::Event<> TriedToPurchase;

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Label> _title, _description, _price, _balance, _movesCount;
    base::Ref<engine::Image> _priceIcon;
    base::Ref<engine::SceneObject> _offer, _goals, _extras;
    base::Ref<GoalResourceItem> _goalTemplate;
    base::Ref<engine::Image> _extraTemplate;
    base::Ref<engine::Button> _buy, _giveUp;
};

}  // namespace Zelk
