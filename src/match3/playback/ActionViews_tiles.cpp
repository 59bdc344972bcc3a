#include "engine/motion/Tween.h"
#include "match3/playback/ActionViews.h"
#include "match3/view/M3Settings.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Vec2;

// It swells, lights up, and bursts at its largest.
void ActionViews::Pop(TileView& view, float seconds, float charge) const {
    if (view.Animator.IsDestroying()) return;
    view.Animator.Destroy(seconds, charge);
    const Vec2 place = view.Motion.Position();
    const engine::Color colour = FxRenderer::ColourOf(view.ShownTile().Kind);
    _turn.After(charge + seconds * TileAnimator::DestroyTurn,
                [&fx = Board().Fx(), place, colour] { fx.Burst("board/match", place, colour); });
}

static void PlayHit(const Tile& tile) {
    if (const std::string_view sound = HitSoundOf(tile); !sound.empty()) AudioProxy::PlaySound(std::string(sound));
}

// It loses a layer and stays.
void ActionViews::Knock(int tileId) const {
    TileView* view = Tiles().GetTileViewById(tileId);
    if (!view) return;
    PlayHit(view->ShownTile());
    view->Animator.Swell(0.12f, 0.2f);
    Board().Fx().Burst("board/chips", view->Motion.Position());
}

void ActionViews::Show(const ActionRemoveHp& action, const Cells&) const { Knock(action.TileId); }
void ActionViews::Show(const ActionRemoveState& action, const Cells&) const { Knock(action.TileId); }

// The old tile may have covered more cells than the new one does.
void ActionViews::Show(const ActionReplace& action, const Cells&) const {
    const Cell* cell = _turn.Shown().GetCell(action.Start);
    if (cell && cell->HasMultiSizeCellReference()) _turn.Shown().RefrehsAllCellsMultisizeCaches();
}

void ActionViews::Show(const ActionRemoveTile& action, const Cells&) const {
    Ticks().NotifyTileRemoved(action.TileId);
    if (TileView* view = Tiles().GetTileViewById(action.TileId)) {
        PlayHit(view->ShownTile());
        Pop(*view, M3Settings::Get().Match.Duration);
    }
    Tiles().ReleaseTileWhenCan(action.TileId, M3Settings::Get().Match.Duration);
}

// The tile goes up in pieces; nothing falls onto them for a moment.
void ActionViews::Show(const ActionVisualizeTileDestroy& action, const Cells&) const {
    const auto& settings = M3Settings::Get().TileDestroyByBooster;
    if (TileView* view = Tiles().GetTileViewById(action.TileId)) Pop(*view, settings.Duration);
    Ticks().Objects.Occupy(action.Target, settings.BusyTime);
}

void ActionViews::BringTileTo(Coords cell) const {
    TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), cell);
    if (!view || view->Motion.Position() == TileMotionController::ToPoint(cell)) return;
    const Vec2 stood = view->Motion.Position();
    view->Motion.SetPosAndFreeze(cell);
    view->Animator.GlideFrom(stood - view->Motion.Position());
}

// The player's own swap has brought them there already.
void ActionViews::Show(const ActionSwapBoth& action, const Cells&) const {
    BringTileTo(action.Start);
    BringTileTo(action.End);
}

void ActionViews::Show(const ActionPerformTileMovement& action, const Cells&) const {
    TileView* view = Tiles().GetTileViewById(action.TileId);
    if (!view || Coords(action.SettleCoords) == Coords::OutOfGrid) {
        Ticks().RemoveFutureTargetLock(action.SettleCoords, action.TileId);
        return;
    }
    std::vector<Coords> path(action.Path.begin(), action.Path.end());
    view->Motion.MakeFreeFallToTarget(path, action.Teleportations, action.SettleCoords, action.TileId);
}

// It comes in right behind the one that has just left.
void ActionViews::Show(const ActionSpawnFromSpawner& action, const Cells&) const {
    TileView* view = Tiles().GetTileViewById(action.Tile.Id);
    if (!view) return;
    const auto [above, speed] = Ticks().RoomOver(action.Coords);
    view->Motion.Enter(action.Coords, above, speed);
}

// A special one is admired for a moment before it falls.
void ActionViews::Show(const ActionSpawn& action, const Cells& cells) const {
    Ticks().Objects.Free(action.Start);
    TileView* view = Tiles().GetTileViewById(action.Tile.Id);
    if (!view) return;
    view->Animator.Appear();
    static const std::pair<TileSpeciality, const char*> sounds[] = {
        {TileSpeciality::RowBreaker, "HorLinebreakerFormation"},
        {TileSpeciality::ColumnBreaker, "VerLinebreakerFormation"},
        {TileSpeciality::Bomb, "BombFormation"},
        {TileSpeciality::Propeller, "BombFormation"},
        {TileSpeciality::ColorBomb, "ColorBombFormation"},
    };
    for (const auto& [speciality, sound] : sounds) {
        if (speciality != action.Tile.Speciality) continue;
        AudioProxy::PlaySound(sound);
        Board().Fx().Burst("board/form", view->Motion.Position());
        _turn.Events().Haptic(ImpactPreset::MediumImpact);
        _turn.Hold(cells, 0.12f);
    }
}

const Tile* ActionViews::FindNewTile(int tileId) const {
    const auto& actions = _turn.Record().Actions;
    for (int place = _place + 1; place < actions.Count(); place++) {
        if (auto* spawn = actions.As<ActionSpawn>(place); spawn && spawn->Tile.Id == tileId) return &spawn->Tile;
        if (auto* replace = actions.As<ActionReplace>(place); replace && replace->Tile.Id == tileId)
            return &replace->Tile;
    }
    return nullptr;
}

// It flies over in an arc; the next action of that cell puts it down.
void ActionViews::Show(const ActionSpawnTileFromAnotherTile& action, const Cells& cells) const {
    Ticks().RemoveFutureTargetLock(action.End, action.TileId);
    const Tile* tile = FindNewTile(action.TileId);
    if (!tile) return;
    constexpr float seconds = 0.55f;
    Ticks().Objects.Occupy(action.End, seconds + 0.1f);
    const Vec2 from = TileMotionController::ToPoint(action.Start),
               way = TileMotionController::ToPoint(action.End) - from;
    base::Ref<TileView> ghost = &Tiles().Ghost(*tile, from);
    engine::Tween::Value(ghost.Get(), 0.0f, 1.0f, seconds, [ghost, from, way](float share) {
        if (ghost) ghost->Motion.SetPosition(from + way * share + Vec2{0, 4 * share * (1 - share)});
    });
    Tiles().Dismiss(*ghost, seconds);
    _turn.Hold(cells, seconds);
}

// A colour bomb may have made it.
void ActionViews::Show(const ActionAddTile& action, const Cells&) const {
    if (TileView* view = Tiles().GetTileViewById(action.Tile.Id)) view->Animator.Appear();
}

void ActionViews::Show(const ActionPlayTileAnim& action, const Cells& cells) const {
    const float seconds = std::min(action.Delay, 0.4f);  // nobody likes to wait for long
    if (TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.Coords))
        view->Animator.Swell(0.15f, std::max(seconds, 0.3f));
    _turn.Hold(cells, seconds);
}

void ActionViews::Show(const ActionMoveTornadoTiles& action, const Cells& cells) const {
    AudioProxy::PlaySound("TornadoMove");
    for (const auto& move : action.FromToCoords) BringTileTo(move.To);
    _turn.Hold(cells, 0.3f);
}

void ActionViews::Show(const ActionMoveGondola& action, const Cells& cells) const {
    BringTileTo(action.TargetCoords());
    _turn.Hold(cells, 0.3f);
}

// All fly to their new places at once.
void ActionViews::Show(const ActionShuffle& action, const Cells& cells) const {
    AudioProxy::PlaySound(action.ByBooster ? "ShuffleBoost" : "ShuffleSimple");
    for (const auto& move : action.Moves) BringTileTo(move.Target);
    cells->HoldAll();
    _turn.Hold(cells, 0.5f);
}

void ActionViews::Show(const ActionRemoveBackgroundHp& action, const Cells&) const {
    if (action.IsWallOnly) return;
    AudioProxy::PlaySound("BackgroundDestroy");
    for (const Coords cell : action.IsIvyHit && !action.IvyCells.IsEmpty() ? action.IvyCells : CellSet())
        Board().Fx().Burst("leaves", TileMotionController::ToPoint(cell));
    Board().Fx().Burst("puff", TileMotionController::ToPoint(action.Start));
}

}  // namespace Zelk
