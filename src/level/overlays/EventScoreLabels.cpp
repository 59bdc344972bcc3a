#include "level/overlays/EventScoreLabels.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(EventScoreLabels, BASE(engine::Component), FIELD(_gatherSeconds), FIELD(_collectEventTileDelay));

void EventScoreLabels::OnCollected(const ActionCollectGoal& action, Coords cell) {
    if (action.SameTileCount < 2) return Show(action, cell, 1);
    std::vector<Coords>& match = _matches[action.Skin];
    match.push_back(cell);
    if (match.size() == 1) ShowMatch(action);
}

// It counts the tiles that come, not those that were matched: a chained one stays, and not each bears a label.
base::Async<> EventScoreLabels::ShowMatch(ActionCollectGoal first) {
    co_await base::Seconds(_gatherSeconds);
    const std::vector<Coords> match = std::exchange(_matches[first.Skin], {});
    const Coords middle = match[match.size() / 2];
    if (std::exchange(_lastSpawnPos, middle) == middle) co_await base::Seconds(_collectEventTileDelay);
    Show(first, middle, int(match.size()));
}

void EventScoreLabels::Show(const ActionCollectGoal& action, Coords cell, int count) {
    GridController& board = *GetComponent<GridController>();
    AudioProxy::PlaySound("TileKindLanding");
    board.Fx().Spawn(
        FxType::CollectEventTile, TileMotionController::ToPoint(cell),
        {.picture = board.Tiles().Resources.GetFlyingSprite(action), .text = "+ " + std::to_string(count)});
}

}  // namespace Zelk
