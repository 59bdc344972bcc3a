/*
 * Shows the points of an action as a text effect at its cell, in a tile colour and after a random
 * delay.
 */
#include "match3/view/ScoreRenderer.h"

#include "base/Random.h"
#include "core/text/TextUtility.h"
#include "match3/view/GridController.h"

#include <cmath>

namespace Zelk::ScoreRenderer {

// Halves go to the even neighbour.
std::string MultiplierText(float multiplier) {
    // 3.5 gives "x4", but 2.5 gives "x2" and 1.2 gives "x1".
    return multiplier > 1 ? "x" + std::to_string(std::lrint(multiplier)) : std::string();
}

void SpawnScore(GridController& board, const ActionScoreText& action) {
    if (action.Score <= 0) return;
    const M3Settings& settings = M3Settings::Get();
    base::Random& random = base::Random::Shared();
    // Starts at 1, so the kind with value 0 is not drawn.
    const auto anyKind = static_cast<TileKinds>(random.Range(1, static_cast<int>(TileKinds::COUNT)));
    const engine::Color colour = settings.GetTileColor(action.AssignRandomColor ? anyKind : action.TileKind);
    // Runs after SpawnScore has returned, hence the copy of the action; the board is held by
    // reference and owns the tween.
    const auto show = [&board, action, colour] {
        const std::string text = ToCurrency(action.Score), note = MultiplierText(action.ComboMultiplier);
        board.Fx().Spawn(FxType::ScoreText, TileMotionController::ToPoint(action.Coords),
                         {.col = colour, .text = text, .note = note});
    };
    engine::Tween::Wait(random.Range(0.0f, settings.ScoreMaxRandomTimeOffset)).SetOwner(&board).OnComplete(show);
}

}  // namespace Zelk::ScoreRenderer
