#pragma once

#include "config/IConfig.h"
#include "engine/motion/Skeleton.h"
#include "hud/GoalResourcesPanel.h"
#include "hud/LevelBanner.h"
#include "hud/TurnsPanelController.h"
#include "level/BoostButtonsController.h"
#include "level/GameController.h"
#include "level/LevelExitMenu.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

// All that one sees during a level, and how it follows the board.
class LevelScreenView : public ScreensViewPresenter {
public:
    DESCRIBED;

    void Setup(const Level& level, const std::string& title);
    void HideInstant();
    // The panels slide in, and the board opens. Done when all stands in its place.
    base::Async<> Reveal();
    // What is bought in the middle of a level.
    void AnimateNewMoves(int toAdd);

    GameController& Game() const { return *_game; }
    GoalResourcesPanel& Goals() const { return *_goals; }
    TurnsPanelController& Turns() const { return *_turns; }
    BoostButtonsController& Boosts() const { return *_boosts; }
    LevelExitMenu& ExitMenu() const { return *_exitMenu; }

    base::Event<> MenuClicked;

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override;

private:
    void OnMovesChanged(int moves);
    void OnGoalCollected(const ActionCollectGoal& action);
    void OnResult(LevelOutcome outcome);
    void OnVictory();
    void OnAward(const ActionAward& award);

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<GoalResourcesPanel> _goals;
    base::Ref<TurnsPanelController> _turns;
    base::Ref<BoostButtonsController> _boosts;
    base::Ref<LevelExitMenu> _exitMenu;
    base::Ref<LevelBanner> _banner;
    base::Ref<engine::SceneObject> _top, _bottom, _boardPart, _skip;
    base::Ref<engine::Label> _title;
    base::Ref<engine::Button> _menu, _skipButton;
    base::Ref<engine::Skeleton> _mascot;
    base::Ref<engine::Particles> _joy;
    base::Ref<IConfig> _config;
};

}  // namespace Zelk
