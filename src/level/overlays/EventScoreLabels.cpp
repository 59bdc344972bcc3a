#include "level/overlays/EventScoreLabels.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(EventScoreLabels, BASE(engine::Component), FIELD(_gatherSeconds), FIELD(_collectEventTileDelay));

void EventScoreLabels::OnCollected(const ActionCollectGoal& action, Coords cell) {
    const TileResourceSelector& resources = GetComponent<GridController>()->Tiles().Resources;
    if (action.PowerUp != TileSpeciality::None) {
        for (const auto& [powerUp, picture] : resources.EventPowerUps)
            if (powerUp == action.PowerUp) Show(picture, cell, 1);
        return;
    }
    if (action.SameTileCount < 2) {
        Show(resources.GetFlyingSprite(action), cell, 1);
        return;
    }
    std::vector<Coords>& match = _matches[action.Skin];
    match.push_back(cell);
    if (match.size() == 1) ShowMatch(action);
}

// It counts the tiles that come, not those that were matched: a chained one stays, and not each bears a label.
base::Async<> EventScoreLabels::ShowMatch(ActionCollectGoal first) {
    co_await base::Seconds(_gatherSeconds);
    const std::vector<Coords> match = std::exchange(_matches[first.Skin], {});
    Show(GetComponent<GridController>()->Tiles().Resources.GetFlyingSprite(first), match[match.size() / 2],
         int(match.size()));
}

base::Async<> EventScoreLabels::Show(std::string picture, Coords cell, int count) {
    if (picture.empty()) co_return;  // the event has none for this
    if (std::exchange(_lastSpawnPos, cell) == cell) co_await base::Seconds(_collectEventTileDelay);
    AudioProxy::PlaySound("TileKindLanding");
    GetComponent<GridController>()->Fx().Spawn(FxType::CollectEventTile, TileMotionController::ToPoint(cell),
                                               {.picture = picture, .text = "+ " + std::to_string(count)});
}

}  // namespace Zelk
