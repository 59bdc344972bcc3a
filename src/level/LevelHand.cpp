#include "level/LevelHand.h"

#include "engine/scene/Scene.h"
#include "ui/modals/ModalsController.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

namespace {

// What a turn is worth: how much it brings the goals forward, then how many layers it takes. What it adds to a goal, as
// a pot that strews petals, is no loss.
struct Progress {
    int goals = 0;
    float layers = 0;

    Progress(const LevelState& before, const LevelState& after) {
        const GoalState &left = before.goals.GoalProgressLeft(), &leftAfter = after.goals.GoalProgressLeft();
        for (const auto& [goal, count] : left - leftAfter) goals += goal == GoalType::Score ? 0 : count;
        for (const auto& [key, count] : AssistState(left, before.grid) - AssistState(leftAfter, after.grid))
            layers += key == GoalType::Score ? 0 : static_cast<float>(count);
    }
    friend auto operator<=>(const Progress&, const Progress&) = default;
};

}  // namespace

GameController* LevelHand::Game() { return engine::Scene::Current().FindComponent<GameController>(); }

IContext& LevelHand::Services() {
    struct Asker : ContextedUiBehaviour {
        base::Ref<IContext> context;
        void InitWithContextInternal(IContext& given) override { context = &given; }
    };
    auto& asker = engine::SceneObject::Create("Asker").AddComponent<Asker>();
    asker.Owner().Destroy();
    return *asker.context;
}

std::optional<PlayerInput> LevelHand::FindMove(const GameController& game, Aim aim) {
    std::optional<PlayerInput> best;
    std::optional<Progress> most;
    const LevelState& level = game.Player().Level();
    for (const Cell& cell : level.grid.Cells()) {
        for (const Coords to : {cell.Coords() + Coords(1, 0), cell.Coords() + Coords(0, 1)}) {
            if (level.grid.HasWallBetween(cell.Coords(), to)) continue;  // no finger gets past a fence
            const PlayerInput input = PlayerInputSwap(cell.Coords(), to);
            const SharedTurn turn = game.Player().SimulateSync(input);
            if (!turn->record.IsNotEmpty()) continue;
            const bool isWon = turn->record.Result == SimulationResult::SuccessWin;
            if (isWon && aim == Aim::Win) return input;
            if (isWon && best) continue;
            const Progress progress(level, turn->after);
            if (most && (aim == Aim::Win ? progress <= *most : progress >= *most)) continue;
            best = input;
            most = progress;
        }
    }
    return best;
}

void LevelHand::Swipe(Coords from, Coords to) {
    auto* board = engine::Scene::Current().FindComponent<GridController>();
    // The world of the screens' canvas is the screen itself.
    const auto place = [&](Coords cell) { return board->ToWorldPosition({float(cell.X), float(cell.Y)}); };
    const engine::Vec2 start = place(from), end = place(to);
    engine::Touches::Press(0, start);
    _step();
    engine::Touches::Move(0, (start + end) / 2);
    _step();
    engine::Touches::Move(0, end);
    _step();
    engine::Touches::Release(0, end);
    _step();
}

void LevelHand::SkipDialog() {
    if (!Game()) return;
    ModalsController* modal = Services().Resolve<IModalsManager>()->CurrentActiveModal();
    if (modal && modal->Type() == ModalsType::DialogModal) modal->Hide();
}

// Tries again when a touch was lost, as when a window was still closing; but something may lie over the board for good.
bool LevelHand::Move(Aim aim) {
    constexpr int mostTouches = 10;
    const auto isOpen = [] { return !Game()->IsInputLocked() && !Game()->Player().IsPlaying(); };
    int touches = 0;
    for (int frames = 30 * 60; frames > 0 && touches < mostTouches && Game() && !Game()->GameEnded(); frames--) {
        _step();
        SkipDialog();
        if (!Game() || !isOpen()) continue;
        const auto move = FindMove(*Game(), aim);
        if (!move) return false;
        const int moves = Game()->RemainingMoves();
        Swipe(move->First, move->Second);
        touches++;
        for (int wait = 60; wait > 0; wait--) {
            if (!Game() || Game()->GameEnded() || Game()->RemainingMoves() != moves) return true;
            _step();
        }
    }
    return false;
}

}  // namespace Zelk
