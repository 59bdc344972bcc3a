#pragma once

#include "hud/widgets/PurchaseButton.h"
#include "hud/widgets/RewardItem.h"
#include "level/hud/GoalResourceItem.h"
#include "level/modals/OutOfMovesContentData.h"
#include "level/modals/OutOfMovesMatch3BoardViewer.h"
#include "player/Location.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// "So close!": what is still missing, a way to go on, and what giving up would cost.
class OutOfMovesViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    struct Offer {
        int DefaultMoves = 0, Moves = 0;  // those who have tried often get more, and see them grow
        PriceDict Price;
        int InInventory = 0;  // so often the player can go on without paying
        std::vector<ItemListPanelViewData> ExtraBoosters;
    };
    void SetupLevel(Stage paletteStage, const std::vector<GoalViewData>& goalsLeft);
    // Without one the player can only go.
    void SetupOfferConfig(const std::optional<Offer>& offer);
    void UpdateContent(OutOfMovesViewContentMode mode, const OutOfMovesContentData& data);
    void OfferStore();
    OutOfMovesMatch3BoardViewer& BoardViewer() const { return *_boardViewer; }
    engine::SceneObject& Banner() const { return *_banner; }
    void MakeRoomForBanner(bool hasBanner);

    base::Event<> TriedToPurchase, TriedToUseInventory, TriedToGiveUp, ShowMatch3Board, HideMatch3Board;

protected:
    void OnCreate() override;
    void OnCloseButton() override;

private:
    void ShowMoves(int moves);
    void ShowLosses(const OutOfMovesContentData& data);

    base::Ref<engine::Label> _title, _description, _movesCount, _bonusCount, _notice;
    base::Ref<engine::SceneObject> _window, _shade, _gains, _goals, _extras, _warning, _losses, _peek, _banner;
    base::Ref<OutOfMovesMatch3BoardViewer> _boardViewer;
    base::Ref<GoalResourceItem> _goalTemplate;
    base::Ref<RewardItem> _extraTemplate, _lossTemplate;
    base::Ref<PurchaseButton> _buy, _peekBuy;
    base::Ref<engine::Button> _giveUp, _again, _showBoard, _closeBoard;

    OutOfMovesViewContentMode _mode = OutOfMovesViewContentMode::Gains;
    bool _hasOffer = false, _isFromInventory = false;
};

}  // namespace Zelk
