/*
 * Turns collected event tiles into rising score labels. A power-up gives its labels at once, a
 * lone tile gives one, and tiles of a larger match gather by skin in _matches until ShowMatch
 * counts them. All of them end in Show, which spaces out labels that fall on the same spot.
 */
#include "level/overlays/EventScoreLabels.h"

#include "core/text/TextUtility.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(EventScoreLabels, BASE(engine::Component), FIELD(_gatherSeconds), FIELD(_collectEventTileDelay));

void EventScoreLabels::OnCollected(const ActionCollectGoal& action, Coords cell) {
    const TileResourceSelector& resources = GetComponent<GridController>()->Tiles().Resources;
    engine::Vec2 place = TileMotionController::ToPoint(cell);
    if (action.PowerUp != TileSpeciality::None) {
        constexpr float line = 0.7f;  // of a cell
        for (const auto& [powerUp, picture] : resources.EventPowerUps) {
            if (powerUp != action.PowerUp) continue;
            Show(picture, place, 1);
            // Labels for several events stack upwards, at 0, 0.7 and 1.4 above the cell, so their
            // places differ and none waits for another.
            place.y += line;
        }
        return;
    }
    if (action.SameTileCount < 2) {
        Show(resources.GetFlyingSprite(action), place, 1);
        return;
    }
    std::vector<Coords>& match = _matches[action.Skin];
    match.push_back(cell);
    // The first tile starts the wait, and those that follow within it merely join the list.
    if (match.size() == 1) ShowMatch(action);
}

// It counts the tiles that come, not those that were matched: a chained one stays, and not each bears a label.
base::Async<> EventScoreLabels::ShowMatch(ActionCollectGoal first) {
    co_await base::Seconds(_gatherSeconds);
    // Emptying the list lets the next tile of this skin start a new match. Five gathered tiles put
    // the label at index 2, with a count of 5.
    const std::vector<Coords> match = std::exchange(_matches[first.Skin], {});
    Show(GetComponent<GridController>()->Tiles().Resources.GetFlyingSprite(first),
         TileMotionController::ToPoint(match[match.size() / 2]), int(match.size()));
}

base::Async<> EventScoreLabels::Show(std::string picture, engine::Vec2 place, int count) {
    if (picture.empty()) co_return;  // the event has none for this
    // The place is remembered even when it differs, so the comparison is with the latest label
    // alone.
    if (std::exchange(_lastSpawnPos, place) == place) co_await base::Seconds(_collectEventTileDelay);
    AudioProxy::PlaySound("TileKindLanding");
    GetComponent<GridController>()->Fx().Spawn(FxType::CollectEventTile, place,
                                               {.picture = picture, .text = "+ " + ToCurrency(count)});
}

}  // namespace Zelk
