#include "match3/playback/ActionViews.h"
#include "ui/audio/AudioProxy.h"

// Layers of tiles and of cells, and their counters. What a tile loses flies off by itself: see UpdateTiles.
namespace Zelk {

// --- On tiles ---

// It may have looked like its end, but it has more lives.
void ActionViews::Show(const ActionRemoveHp& action, const Cells&) const {
    TileView* view = Tiles().GetTileViewById(action.TileId);
    if (!view) return;
    view->Animator.Revive();
    view->Animator.Stop(TileGesture::Shaking);
    view->Animator.Play(TileGesture::Hit);
}

void ActionViews::Show(const ActionRemoveState& action, const Cells&) const {
    Collect(action.AffectedGoal, action.Start, action.Hit);
}

void ActionViews::Show(const ActionAddModifier& action, const Cells&) const {
    Events().TileModCreated(action.Mod);
    if (TileView* view = Tiles().GetTileViewById(action.TileId)) view->Animator.Play(TileGesture::TapFeedback);
}

void ActionViews::Show(const ActionReduceTicking& action, const Cells&) const {
    constexpr int warningThreshold = 3;
    TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.Start);
    if (!view) return;
    const int left = view->ShownTile().GetParam(TileParamEnum::TickingCount);
    if (left >= 0) AudioProxy::PlaySound(left == 0 ? "TickingBombExplosion" : "TickingBombTick");
    if (left == 0) Fx().Spawn(FxType::TickingBombExplosion, view->Middle());
    view->Animator.Play(left <= warningThreshold ? TileGesture::Warning : TileGesture::TapFeedback);
}

void ActionViews::Show(const ActionOpenBowling& action, const Cells&) const {
    if (TileView* view = Tiles().GetTileViewById(action.TileId)) view->Animator.Play(TileGesture::TapFeedback);
}

void ActionViews::Show(const ActionAddBarTileOccupier& action, const Cells&) const {
    Ticks().Objects.Occupy(action.Coords, Settings().GetDestroyBusyTime(action.TileSpeciality));
}

void ActionViews::Show(const ActionShelfMug& action, const Cells&) const {
    Fx().Spawn(FxType::TileRemove, PointOf(action.Coords));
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
    Board().Animate(action.DamagedCoords, CellAnimation::WallHit);
    Fx().Spawn(action.WallCount == 3   ? FxType::DestructibleWallTripleRemove
               : action.WallCount == 2 ? FxType::DestructibleWallDoubleRemove
                                       : FxType::DestructibleWallSingleRemove,
               PointOf(action.DamagedCoords));
}

// The board has the layer at once; it shows cell after cell.
void ActionViews::Show(const ActionSpawnInCells& action, const Cells&) const {
    const FxType sprouting =
        action.CellState == CellState::Petal ? FxType::PetalAnticipation : FxType::GrassAnticipation;
    float delay = 0;
    for (const Coords cell : action.CoordsList) {
        if (!_turn.Shown().Contains(cell)) continue;
        Board().Animate(cell, CellAnimation::Appear, delay + Settings().SpawnAnticipationDelay);
        _turn.After(delay, [&fx = Fx(), sprouting, cell] { fx.Spawn(sprouting, PointOf(cell)); });
        // Told at once, since it may be hit again before it shows.
        if (action.GoalType != GoalType::None) Events().GoalAdded(action.GoalType);
        delay += Settings().SpawnAnticipationWaitTime;
    }
}

void ActionViews::Show(const ActionReduceTntCount& action, const Cells&) const {
    const Cell* cell = _turn.Shown().GetCell(action.TntCoords);
    if (cell && !cell->Is(CellState::Tnt)) Collect(GoalType::Tnt, action.TntCoords, action.Hit);
}

}  // namespace Zelk
