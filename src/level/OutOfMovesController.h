#pragma once

#include "config/IConfig.h"
#include "hud/OutOfMovesViewPresenter.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

struct OfferConfig;

// A lost level is not over yet: more moves for coins, each time at a higher price, or giving up.
class OutOfMovesController : public BaseModalsController<OutOfMovesViewPresenter> {
public:
    struct ContentData {
        LevelOutcome Outcome = LevelOutcome::OutOfMoves;
        int PurchasePlus5Counter = 0;  // in this attempt
        int TimesPlayed = 0;
        std::vector<GoalViewData> GoalsLeft;
    };
    void Setup(ContentData data) { _data = std::move(data); }
    using ModalsController::Setup;

    base::Event<int, const std::vector<std::string>&> MovesBought;  // with the boosters that come with them
    base::Event<LevelOutcome> GivenUp;

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;
    void PlayOpenningSound() override;

private:
    void SelectOffer();
    int MovesOffered() const;
    std::vector<std::string> ExtraBoosters() const;
    void Buy();

    base::Ref<IConfig> _config;
    base::Ref<IWalletManager> _wallet;
    ContentData _data;
    std::shared_ptr<const OfferConfig> _offer;
    bool _isBought = false;
};

}  // namespace Zelk
