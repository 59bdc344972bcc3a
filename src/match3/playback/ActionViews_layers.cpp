#include "match3/playback/ActionViews.h"
#include "match3/rules/TileRules.h"
#include "ui/audio/AudioProxy.h"

// Layers of tiles and of cells, and their counters. What a tile loses flies off by itself: see UpdateTiles.
namespace Zelk {

// --- On tiles ---

// It may have looked like its end, but it has more lives.
void ActionViews::Show(const ActionRemoveHp& action, const Cells&) const {
    TileView* view = Tiles().GetTileViewById(action.TileId);
    if (!view) return;
    view->Revive();
    view->Animator.Stop(TileGesture::Shaking);
    // Hives, hats and toads give something for each hit, and show nothing else of it. Skunks answer as they spray.
    const Tile& tile = view->ShownTile();
    if (tile.Speciality == TileSpeciality::Skunk || tile.Speciality == TileSpeciality::TukTuk) return;
    if (RulesOf(tile.Speciality).Is(TileTrait::DiesRepeatedly) && !tile.HasAnyArmor() && view->Play("Hit")) return;
    view->Animator.Play(TileGesture::Hit);
}

void ActionViews::Show(const ActionRemoveState& action, const Cells&) const {
    Collect(action.AffectedGoal, action.Start, action.Hit);
}

void ActionViews::Show(const ActionAddModifier& action, const Cells&) const {
    Events().TileModCreated(action.Mod);
    if (!HasAny(action.Mod, TileState::AnimalMod) || Coords(action.Source) == Coords::OutOfGrid) return;
    // It hops over from the frame that it was scared out of; its look waits for that.
    const float seconds = Settings().AnimalHopTime;
    const auto way = [from = PointOf(action.Source), to = PointOf(action.Target), seconds](float time) {
        const float share = engine::Clamp01(time / seconds);
        return engine::Lerp(from, to, share) + engine::Vec2{0, 2.4f * share * (1 - share)};
    };
    Fx().Fly(FxType::AnimalRelease, way,
             {.duration = seconds, .picture = Tiles().Resources.GetGoalSprite(GoalType::Animal)});
}

// No pin falls before the curtain is open.
void ActionViews::Show(const ActionOpenBowling& action, const Cells& cells) const {
    constexpr float opening = 0.35f;
    if (TileView* view = Tiles().GetTileViewById(action.TileId); view && view->Play("Open")) _turn.Hold(cells, opening);
}

void ActionViews::Show(const ActionAddBarTileOccupier& action, const Cells&) const {
    Ticks().Objects.Occupy(action.Coords, Settings().GetDestroyBusyTime(action.TileSpeciality));
}

void ActionViews::Show(const ActionShelfMug& action, const Cells&) const {
    Fx().Spawn(FxType::ShelfMugDestroy, PointOf(action.Coords));
    if (TileView* view = Tiles().GetTileViewById(action.TileId)) view->Play("Hit");
    for (const Coords cell : action.ShelfCells)
        Ticks().Objects.Occupy(cell, Settings().GetDestroyBusyTime(TileSpeciality::Shelf));
}

// --- On cells ---

void ActionViews::Show(const ActionRemoveBackgroundHp& action, const Cells& cells) const {
    AudioProxy::PlaySound("BackgroundDestroy");
    if (action.IsIvyHit) {
        CellSet covered = action.IvyCells;
        covered.Add(action.Start);
        for (const Coords cell : covered) {
            Collect(action.AffectedGoal, cell, action.Hit);
            Fx().Spawn(FxType::IvyDestroy, PointOf(cell));
        }
        return _turn.Hold(cells, Settings().IvyDestroyDelay);
    }
    if (action.IsWallOnly) return;
    const bool isGrass = HasAny(action.State, CellState::BackOne | CellState::BackDouble);
    Fx().Spawn(!isGrass                      ? FxType::PetalRemove
               : action.BackgroundCount == 2 ? FxType::BackgroundDoubleRemove
                                             : FxType::BackgroundRemove,
               PointOf(action.Start));
    Collect(action.AffectedGoal, action.Start, action.Hit);
}

void ActionViews::Show(const ActionRemoveDestructibleWall& action, const Cells&) const {
    if (action.WallCount == 0) Collect(GoalType::DestructibleWall, action.DamagedCoords, action.Hit);
    AudioProxy::PlaySound("WallHit");
    for (const Coords cell : {Coords(action.DamagedCoords), action.Beyond()})
        Board().Animate(cell, CellAnimation::WallHit);
    Fx().Spawn(action.WallCount == 2   ? FxType::DestructibleWallTripleRemove
               : action.WallCount == 1 ? FxType::DestructibleWallDoubleRemove
                                       : FxType::DestructibleWallSingleRemove,
               engine::Lerp(PointOf(action.DamagedCoords), PointOf(action.Beyond()), 0.5f));
}

// The board has the layer at once. It is seen to be sown from the pot or bush, cell after cell, and a sign there says
// by how much the goal has grown.
void ActionViews::Show(const ActionSpawnInCells& action, const Cells&) const {
    const bool isPetal = action.CellState == CellState::Petal;
    const FxType sprouting = isPetal ? FxType::PetalAnticipation : FxType::GrassAnticipation;
    const std::string picture = Tiles().Resources.GetGoalSprite(isPetal ? GoalType::Petal : GoalType::Backgrounds);
    const engine::Vec2 source = PointOf(action.SourceCoords) + (isPetal ? engine::Vec2() : engine::Vec2{0.5f, 0.5f});
    const float flight = Settings().SpawnAnticipationDelay;
    float delay = 0;
    int sown = 0;
    for (const Coords cell : action.CoordsList) {
        if (!_turn.Shown().Contains(cell)) continue;
        const auto way = [source, to = PointOf(cell), flight](float time) {
            const float share = engine::Clamp01(time / flight);
            return engine::Lerp(source, to, share) + engine::Vec2{0, 3 * share * (1 - share)};
        };
        _turn.After(delay, [&fx = Fx(), way, flight, picture] {
            fx.Fly(FxType::Seed, way, {.duration = flight, .picture = picture});
        });
        _turn.After(delay + flight, [&fx = Fx(), sprouting, cell] { fx.Spawn(sprouting, PointOf(cell)); });
        Board().Animate(cell, CellAnimation::Appear, delay + flight);
        // Told at once, since it may be hit again before it shows.
        if (action.GoalType != GoalType::None) Events().GoalAdded(action.GoalType);
        delay += Settings().SpawnAnticipationWaitTime;
        sown++;
    }
    if (sown > 0) Fx().Spawn(FxType::GoalAdded, source, {.picture = picture, .text = "+" + std::to_string(sown)});
}

}  // namespace Zelk
