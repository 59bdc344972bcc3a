#pragma once

#include "level/InputController.h"
#include "level/Match3LevelContext.h"
#include "level/Match3ResourceProvider.h"
#include "level/help/TileMechanicHelpPanel.h"
#include "level/hud/GoalResourcesPanel.h"
#include "level/hud/LevelRevealer.h"
#include "level/hud/LevelSkipper.h"
#include "level/hud/Match3CharacterController.h"
#include "level/hud/SuperBoostPanelController.h"
#include "level/hud/TurnsPanelController.h"
#include "level/modals/LevelExitMenu.h"
#include "level/overlays/AwardRenderer.h"
#include "ui/components/ViewUtilities.h"
#include "ui/screens/ScreensViewPresenter.h"
#include "ui/themes/Palette.h"

namespace Zelk {

// All that one sees during a level, and how it follows the board. Every kind of level has this same view: its
// controller finds the parts here, and has no reference into the scene of its own.
class LevelScreenView : public ScreensViewPresenter {
public:
    DESCRIBED;

    base::Async<> CacheResources() override { return _resources.CacheResources(); }
    void DisposeResources() override { _resources.DisposeResources(); }
    void AddServices(Match3LevelContext& context) const;

    // For a new attempt, whose board stands already. Nothing of it is seen yet.
    void Setup(const Level& level, IContext& levelContext, bool isRetry);
    // In the colours of an event, until the next Setup.
    void ApplyPalette(const IPalette& palette) const {
        _palette->Apply(&palette);
        _exitMenu->ApplyPalette(&palette);
    }
    void SetLevelName(const std::string& name) { _title->text = name; }  // on the goals, in place of "Level 7"
    // Fades in below the goals; nothing for an empty one.
    void ShowTitle(const std::string& title);
    // The panels slide in, and the board opens. Done when all stands in its place.
    base::Async<> Reveal();
    // Those that were brought along, or bought in the middle of a level. The game has them already.
    void AnimateNewMoves(int added);
    // All that was collected has been counted.
    bool AreGoalsCounted() const { return !_goals->AwaitsAny(); }
    // It is lost for good.
    void ShowLoss(bool costsLife);
    float SecondsOfLoss(LevelOutcome outcome) const;

    GameController& Game() const { return *_game; }
    BoostButtonsController& Boosts() const { return *_boosts; }
    LevelExitMenu& ExitMenu() const { return *_exitMenu; }
    void SetMenuButtonInteractable(bool interactable) { _menu->interactable = interactable; }

    base::Event<> MenuClicked;

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override;
    void OnShow() override { _resources.SetAudioContexts(true); }
    void OnHide() override;

private:
    void FollowBoard(BoardEvents& board);
    void JoinHints();
    void OnMovesChanged(int moves);
    void OnGoalCollected(const ActionCollectGoal& action);
    void OnResult(LevelOutcome outcome);
    void OnVictory();
    void OnBonusTime();
    void OnEnded(LevelOutcome outcome);
    void OnDiscoRushCollect(const ActionSpawnDiscoRushCollect& action);
    void WarnOfClocks();

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<InputController> _input;
    base::Ref<GoalResourcesPanel> _goals;
    base::Ref<TurnsPanelController> _turns;
    base::Ref<BoostButtonsController> _boosts;
    base::Ref<BoostDescriptionPanel> _boostDescription;
    base::Ref<SuperBoostPanelController> _superBoost;
    base::Ref<LevelRevealer> _revealer;
    base::Ref<LevelSkipper> _skipper;
    base::Ref<Match3CharacterController> _character;
    base::Ref<LevelExitMenu> _exitMenu;
    base::Ref<BackgroundImageController> _scenery;
    base::Ref<engine::CanvasGroup> _boardPart;
    base::Ref<engine::Label> _title, _wonderTitle;
    base::Ref<engine::SceneObject> _additions;
    base::Ref<engine::Button> _menu;
    std::vector<base::Ref<engine::Particles>> _joy;
    base::Ref<PaletteApplier> _palette;
    engine::Asset<PaletteSettings> _defaultPalette;
    base::Ref<OverlaysRenderer> _overlays;
    base::Ref<AwardRenderer> _awards;
    base::Ref<TileMechanicHelpPanel> _help;
    float _gridFallNextScreenTransitionDelay = 1.2f, _gridFallNextScreenTransitionDelayTickingBomb = 2;
    Match3ResourceProvider _resources;
};

}  // namespace Zelk
