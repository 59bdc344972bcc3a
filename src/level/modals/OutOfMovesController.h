#pragma once

#include "core/messages/MessageDispatcher.h"
#include "level/LevelMessages.h"
#include "level/modals/Offers.h"
#include "level/modals/OutOfMovesViewPresenter.h"
#include "player/IPlayerManager.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// A lost level is not over yet: more moves for coins, each time at a higher price, or giving up. The level hears of
// the one by MoreMovesAddedEvent, and of the other by its callback; however this closes, it hears of exactly one.
class OutOfMovesController : public BaseModalsController<OutOfMovesViewPresenter> {
public:
    static constexpr int DefaultMovesOffered = 5, InventoryMovesAddCount = 5;

    void Setup(const OutOfMovesContentData& data) { _data = data; }
    using ModalsController::Setup;
    // Asked again before each warning: an event may have ended meanwhile.
    void SetupLosses(std::function<std::vector<LevelLoss>()> losses) { _losses = std::move(losses); }
    // The goals look as they do on the board.
    void SetupLevel(std::shared_ptr<const Level> level, const GoalState& goalsLeft, const TileResourceSelector& looks,
                    base::Delegate<> giveUp);
    void SetupBoard(const BoardAndGoals& onScreen) { _board = onScreen; }

    // By the number of tries: that of the nearest one below, or else the first.
    static int MovesFor(int timesPlayed, const base::OrderedMap<int, int>& escalatingMoves);
    // "linecrush, bomb+propeller"
    static std::vector<std::string> SplitBoosters(std::string_view list);

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnPostHide() override;
    void PlayOpeningSound() override;

private:
    using Mode = OutOfMovesViewContentMode;

    void SelectOffer();
    void ShowOffer();
    void SwitchTo(Mode mode);
    void Buy();
    void UseInventory();
    void GoOn(int moves, bool isPurchase);
    base::Async<> Detour(std::function<base::Async<>()> way);
    void OnMovesWon(const MovesWonEvent& won);
    void GiveUp();
    void Peek();
    void EndPeek();

    base::Ref<IConfig> _config;
    base::Ref<IWalletManager> _wallet;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<MessageDispatcher> _messages;

    OutOfMovesContentData _data;
    std::function<std::vector<LevelLoss>()> _losses;
    std::shared_ptr<const Level> _level;
    std::vector<GoalViewData> _goalsLeft;
    BoardAndGoals _board;
    base::Delegate<> _giveUp;  // empty once it is answered
    std::shared_ptr<const OfferConfig> _offer;
    Mode _mode = Mode::Gains, _cachedMode = Mode::Gains;
    bool _isAway = false;  // a banner has led elsewhere
};

}  // namespace Zelk
