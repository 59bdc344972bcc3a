#pragma once

#include "level/ILevelLoader.h"
#include "level/LevelScreenView.h"
#include "level/boosters/SuperBoostSystem.h"
#include "level/debug/IForceWinLosable.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "player/ILivesManager.h"
#include "player/Inventory.h"
#include "player/PlayerProfileLocal.h"
#include "player/wallet/IWalletManager.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

// The screen of a level, from its first look to its result. The board counts for itself (GameController); here is what
// an attempt costs and brings, and what the player sees next. Levels of events override single steps.
class LevelController : public BaseScreensController<LevelScreenView>, public IForceWinLosable {
public:
    bool IsInSameGroup(ScreenType type) const override { return HasAny(ScreenType::Levels, type); }
    void DisposeContext() override;
    // Null while no level is shown.
    IContext* LevelContext() const { return _levelContext.get(); }

    void ForceWin() override;
    void ForceLose() override;
    void CollectGoals() override;
    void GetReplayData() override;
    void SetCustomMoves(int moves) override;
    void ShowOutOfMoves() override;
    std::vector<std::string> GetEligibleBoosters() const override;
    void SetCustomBoosterAmount(const std::string& boosterUid, int boosterCount) override;
    void SetSuperDiscoBallValue(float value) override;
    void DebugPlayFallGridAnimation() override;

protected:
    void OnContextInitialized() override;
    void OnShow() override;
    void OnHide() override;
    void OnTransitionCompleted() override;

    // --- The start ---
    void InitializeContext();
    void ReleaseContext();
    virtual void RegisterSpecificServices(Match3LevelContext&) {}
    virtual void PrepareLevel(bool isRetry);
    base::Async<> RunGame(bool isRetry);
    base::Async<> SettleBoosters(std::vector<std::string> own, std::vector<std::string> gifts);
    bool IsBoosterInTheAir() const;
    std::vector<std::string> EquippedBoosters() const;
    void AutoBoostEquippedHandler(const EquippedAutoBoostAppliedEvent& applied);
    virtual void OnFirstMove();
    void OnTurnPlayed(const GameSimulation& turn);

    // --- The result. Each attempt is booked once ---
    void OnLevelResultPredicted(LevelOutcome outcome);
    void OnResultKnown(LevelOutcome outcome);
    virtual void BookWin();
    void BookRewardOfWin();                           // the part that does not depend on a place
    virtual void TellOfResult(LevelOutcome outcome);  // to the road and its listeners
    void ProcessOnLevelWinGameEvents();
    virtual void BookLoss(LevelOutcome outcome);
    void ReturnLife();
    void SaveLevelData(LevelOutcome outcome);

    // --- The end ---
    virtual void OnLevelEnded(LevelOutcome outcome);
    void EndLevel(LevelOutcome outcome);
    void ReportLevelEnded(LevelOutcome outcome);
    void HandleInventoryOnLevelEnded(LevelOutcome outcome);
    virtual void OnSuccess();
    base::Async<> HandlePostLevelLose(LevelOutcome outcome);
    virtual bool CanRetryLevelAfterLose() const { return true; }
    virtual ModalsType RetryWindow() const { return ModalsType::LevelStart; }
    void RetryLevelAfterLose();
    virtual void OnConfirmedLevelExitWithoutRetry();
    virtual ScreenType FallbackScreen() const { return ScreenType::EpisodeScreen; }
    void ShowFallbackScreen();

    // --- More moves, and leaving ---
    base::Async<> OfferMoreMoves(LevelOutcome outcome);
    base::Async<> ShowBoosterOfferModalOrExit(LevelOutcome outcome);
    void AddMoves(int moves);
    void MoreMovesAddedHandler(const MoreMovesAddedEvent& added);
    void OnControlMenuClicked();
    std::optional<LoseLifePanel::Cost> CostOfLeaving() const;
    void OnLeave();
    void OnStuck(std::string details) { _reporter->ReportStuckEvent(*_level, details); }

    GameController& Game() const { return View().Game(); }
    // For whoever has waited: the player may have left, or begun again.
    bool IsStill(int attempt) const { return _levelContext && attempt == Game().AttemptNumber(); }
    Inventory& Things() const;
    std::string ReportedName(const std::string& booster) const;

    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILivesManager> _livesManager;
    base::Ref<IBoosterManager> _boosterManager;
    base::Ref<IWalletManager> _walletManager;
    base::Ref<PlayerProfileLocal> _profile;
    base::Ref<ILevelLoader> _loader;
    base::Ref<IConfig> _config;
    base::Ref<MessageDispatcher> _messages;

    // While a level is shown.
    std::shared_ptr<Level> _level;
    std::unique_ptr<Match3LevelContext> _levelContext;
    base::Ref<ILevelAnalyticsReporter> _reporter;
    base::Ref<GameEventMatch3ManagersCollection> _events;
    base::Ref<ExtraBoostersHelper> _extraBoosters;

    struct Attempt {
        std::vector<std::string> spentAutoBoostersAtStart;  // with the gifts
        int purchasePlus5Counter = 0;
        bool resultReceived = false;  // and booked
        bool isLevelEnded = false;
        bool nextStageReached = false;
        bool hasSpentLife = false, mayHaveMoreThanMaxLives = false;
    } _attempt;
};

}  // namespace Zelk
