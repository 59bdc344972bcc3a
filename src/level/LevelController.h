#pragma once

#include "config/IConfig.h"
#include "core/ILocalizationManager.h"
#include "core/MessageDispatcher.h"
#include "level/ILevelLoader.h"
#include "level/LevelScreenView.h"
#include "player/IBoosterManager.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/PlayerProfileLocal.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

// The screen of a level, from its first look to its result. The board counts for itself (GameController); here is what
// an attempt costs and brings, and what the player sees next. Levels of events override single steps.
class LevelController : public BaseScreensController<LevelScreenView> {
public:
    ~LevelController() override;

protected:
    void OnContextInitialized() override;
    void OnShow() override;
    void OnHide() override;
    void OnTransitionCompleted() override;

    // --- The start ---
    void PrepareLevel();
    base::Async<> RunGame();
    std::vector<std::string> TakeEquippedBoosters();
    base::Async<> PlaceBoosters(std::vector<std::string> boosters);
    void OnFirstMove();
    void OnRemainingMovesChanged(int moves);

    // --- The result. Each attempt is booked once ---
    void OnLevelResultPredicted(LevelOutcome outcome);
    void OnWon();  // the board still plays; from now on the win is the player's, whatever happens to the game
    void BookWin();
    void BookLoss(LevelOutcome outcome);
    void ReturnLife();
    void SaveLevelData(LevelOutcome outcome);

    // --- The end ---
    void OnLevelEnded(LevelOutcome outcome);
    void EndLevel(LevelOutcome outcome);
    void ReportLevelEnded(LevelOutcome outcome);
    void HandleInventoryOnLevelEnded(LevelOutcome outcome);
    void ShowSuccess();
    base::Async<> HandlePostLevelLose(LevelOutcome outcome);
    void RetryLevelAfterLose();
    virtual void ShowFallbackScreen() { ScreensBuilder->ShowScreen(ScreenType::EpisodeScreen); }

    // --- More moves, and leaving ---
    void ShowOutOfMoves(LevelOutcome outcome);
    void OnMoreMovesAdded(int moves, const std::vector<std::string>& boosters);
    base::Async<> GoOnWith(std::vector<std::string> boosters);
    void OnControlMenuClicked();
    void OnLeave();

    GameController& Game() const { return View().Game(); }
    std::shared_ptr<Location> CurrentLocation() const { return _playerManager->CurrentLocation(); }

    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILivesManager> _livesManager;
    base::Ref<IBoosterManager> _boosterManager;
    base::Ref<IWalletManager> _walletManager;
    base::Ref<PlayerProfileLocal> _profile;
    base::Ref<ILevelLoader> _loader;
    base::Ref<ILocalizationManager> _localization;
    base::Ref<IConfig> _config;
    base::Ref<MessageDispatcher> _messages;

    std::shared_ptr<Level> _level;
    std::vector<std::string> _spentAutoBoostersAtStart;
    int _attempt = 0;  // whoever has waited asks whether it is still the same one
    int _purchasePlus5Counter = 0;
    bool _resultReceived = false;  // and booked
    bool _isLevelEnded = false;
    bool _nextStageReached = false;
    bool _hasSpentLife = false, _hadMoreThanMaxLives = false;
};

}  // namespace Zelk
