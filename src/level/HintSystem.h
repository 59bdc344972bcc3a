#pragma once

#include "config/tables/Levels.h"
#include "level/GameController.h"
#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/view/GridController.h"
#include "ui/audio/UserSettings.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// When a shovel would finish the level, and where.
namespace ShovelGoalTargetCondition {
bool IsSatisfiedBy(const GoalsSystem& goals);
CellSet FindTargetCoords(const Grid& grid);
}  // namespace ShovelGoalTargetCondition

// Helps a player who has stopped moving, on the board beside it. It shows the best moves one after the other: the two
// tiles lean towards each other, and those that they would match with swell. Late in a level it points once at what a
// shovel could do. Its time stands still while the board plays or is locked.
class HintSystem : public ContextedUiBehaviour {
public:
    DESCRIBED;

    // For a tutorial, and while a booster is in hand.
    void SetHintsActiveAndEnabled(bool activeAndEnabled);
    void RefreshHintsActiveState();
    void ShowPossibleMove(const PossibleMove& move, bool shouldHighlight, float hintMoveDistance, int loops);
    // What is shown stops; the time goes on.
    void ResetAllHints();
    void ResetHighlight();
    const std::optional<PossibleMove>& CurrentMove() const { return _currentMove; }

    // No booster is hinted at unless somebody says that the player has it.
    std::function<bool(const std::string& booster)> IsBoosterAvailable;
    base::Event<const std::string&, float, int> BoosterHinted;  // the seconds of a pulse, and how many
    base::Event<> BoosterHintStopped;

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override { EndLevel(); }

private:
    void SetHintsActive(bool active);
    void EndLevel();
    base::Async<> ShowHint();
    void CancelShowPossibleMove();
    void TryLaunchSpecialHint();
    void HighlightAction();

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<SwapMachine> _input;
    base::Ref<UserSettings> _userSettings;
    std::optional<HintSystemConfig> _config;
    bool _enabled = true, _wasLocked = true;

    // Seconds, while they run.
    std::optional<float> _untilHint, _untilSpecialHint, _untilHighlightReset;
    size_t _index = 0;  // of the next among the best moves
    int _resets = 0;    // a move that is found after one of them is for another board
    std::optional<PossibleMove> _currentMove;
    bool _isShovelHinted = false;
};

}  // namespace Zelk
