/*
 * Turns single actions of a computed turn into what is seen, heard and felt of the tiles. A view
 * is looked up by tile id or by its cell in the shown grid, and without one the picture is left
 * out while the bookkeeping still happens. Apart from falls, a moving tile belongs to its final
 * cell from the start, and an offset that shrinks to nothing makes it seem to come from its old
 * place. What has to come later goes through _turn.After, while the holds on cells and
 * Ticks().Objects keep others from coming too early.
 */
#include "match3/playback/ActionViews.h"
#include "match3/view/Arc.h"
#include "ui/audio/AudioProxy.h"

// Tiles that come, go and move.
namespace Zelk {

using engine::Vec2;
using Pose = TileAnimator::Pose;

// --- Going ---

void ActionViews::Pop(TileView& view, const TileDestroySettings& settings, FxType burst) const {
    // A tile that is hit again while it goes is left alone, so one tile does not burst or shake
    // twice.
    if (view.Animator.IsDestroying()) return;
    const Tile& tile = view.ShownTile();
    const FxOptionalParameters tint{.col = Settings().GetTileColor(tile.Kind)};
    _turn.NoteSkin(tile);
    const bool hasBroken = view.HasOwnBurst();
    if (hasBroken) Events().QueuedHaptic(ImpactPreset::MediumImpact, HapticSource(&view));
    // A view with an exit of its own ends here, with neither Destroy nor the burst; that is why
    // the skin is noted and the haptic sent before.
    if (view.Exit()) return;
    if (tile.IsBoost()) {
        view.Animator.Hide();  // its effect has a picture of it
    } else if (_turn.Flies(tile.Id)) {
        view.Animator.Hide();
        Fx().Spawn(FxType::Match, view.Middle(), tint);
    } else {
        view.Animator.Destroy(settings);
        if (hasBroken && tile.Speciality != TileSpeciality::None) return;
        // The burst comes partway through the gesture: with a Duration of 0.4 and BurstAt of 0.5,
        // after 0.2 seconds. The middle is taken now, because the view may have moved or gone by
        // then.
        _turn.After(settings.Duration * settings.BurstAt,
                    [&fx = Fx(), burst, place = view.Middle(), tint] { fx.Spawn(burst, place, tint); });
    }
}

// Nothing falls onto its pieces for a moment.
void ActionViews::PopByHit(int tileId, Coords cell, const OptionalHit& hit) const {
    TileView* view = Tiles().GetTileViewById(tileId);
    if (!view || view->Animator.IsDestroying()) return;
    const DamageSource source = hit ? hit->DamageSource : DamageSource::None;
    const TileDestroySettings& settings = Settings().TileDestroyByBooster;
    const Tile& tile = view->ShownTile();
    // The longer of the two times counts, so a speciality can keep its cells closed longer than a
    // plain tile but not shorter.
    const float busy = std::max(settings.BusyTime, Settings().GetDestroyBusyTime(tile.Speciality));
    const Coords reach = tile.Reach();
    // Reach may point either way from the cell, so both loops run from the lower end to the
    // higher, zero included. A reach of (1, -1) gives x 0 to 1 and y -1 to 0, four cells; a reach
    // of (0, 0) gives just the cell itself.
    for (int x = std::min(reach.X, 0); x <= std::max(reach.X, 0); x++)
        for (int y = std::min(reach.Y, 0); y <= std::max(reach.Y, 0); y++)
            Ticks().Objects.Occupy(cell + Coords(x, y), busy);
    if (tile.Speciality == TileSpeciality::DropItem) {
        AudioProxy::PlaySound("DropItemFall");
        if (!_turn.Flies(tileId)) view->Animator.Destroy(TileGesture::Despawn);
    }
    Pop(*view, settings,
        source == DamageSource::Whirlpool          ? FxType::DestroyByBombBombCombo
        : source == DamageSource::RemoveColorTiles ? FxType::BoltTileDestroy
                                                   : FxType::TileRemove);
}

void ActionViews::Show(const ActionVisualizeTileDestroy& action, const Cells&) const {
    if (!action.IsCollectedWhole) PopByHit(action.TileId, action.Target, action.Hit);
}

void ActionViews::Show(const ActionRemoveTile& action, const Cells&) const {
    Ticks().NotifyTileRemoved(action.TileId);
    // A colour bomb puts a booster in its place at once.
    TileView* converted =
        action.Hit && action.Hit->OptionalWaitLink != 0 ? Tiles().GetTileViewById(action.TileId) : nullptr;
    // Hidden before PopByHit, so that the old tile is not seen beside the booster.
    if (converted) converted->Animator.Hide();
    PopByHit(action.TileId, action.Target, action.Hit);
    // Comes last, because PopByHit still has to find the view by this id.
    Tiles().ReleaseTileWhenCan(action.TileId);
}

// --- Coming ---

// It comes in right behind the one that has just left.
void ActionViews::Show(const ActionSpawnFromSpawner& action, const Cells&) const {
    TileView* view = Tiles().GetTileViewById(action.Tile.Id);
    if (!view) return;
    // Place and speed of entry depend on what is above the cell at this moment, so they are asked
    // for just before Enter.
    const auto [above, speed] = Ticks().RoomOver(action.Coords);
    view->Motion.Enter(action.Coords, above, speed);
}

static const char* FormationSoundOf(TileSpeciality speciality) {
    switch (speciality) {
    case TileSpeciality::RowBreaker:
        return "HorLinebreakerFormation";
    case TileSpeciality::ColumnBreaker:
        return "VerLinebreakerFormation";
    case TileSpeciality::ColorBomb:
        return "ColorBombFormation";
    default:
        return "BombFormation";
    }
}

// Shared by boosters that are spawned and those that are put down; the latter call it only once
// they have landed.
void ActionViews::Form(TileView& booster) const {
    AudioProxy::PlaySound(FormationSoundOf(booster.ShownTile().Speciality));
    Fx().Spawn(FxType::BoostRevealExplosion, booster.Middle());
    Events().QueuedHaptic(ImpactPreset::MediumImpact, HapticSource(&booster));
}

// A booster is admired for a moment before it falls.
void ActionViews::Show(const ActionSpawn& action, const Cells& cells) const {
    // Ends the time for which a flight to this cell has occupied it. It stands before the search
    // for the view, so the cell opens even if there is nothing to draw.
    Ticks().Objects.Free(action.Start);
    if (action.GoalType != GoalType::None) Events().GoalAdded(action.GoalType);
    TileView* view = Tiles().GetTileViewById(action.Tile.Id);
    if (!view) return;
    view->Owner().MoveToFront();
    if (!action.Tile.IsBoost()) {
        const bool hasFlown =
            Find<ActionSpawnTileFromAnotherTile>([&](auto& flight) { return flight.TileId == action.Tile.Id; });
        // A tile that has flown here was already seen as a ghost, so it only settles; another one
        // has to appear.
        return view->Animator.Play(hasFlown ? TileGesture::Settle : TileGesture::CustomAppear);
    }
    view->Animator.Play(TileGesture::FormationIntro);
    Form(*view);
    _turn.Hold(cells, Settings().FormationTime);
}

// A colour bomb may have made it.
void ActionViews::Show(const ActionAddTile& action, const Cells&) const {
    // Sent before the view is looked up, so listeners hear of the tile even when it has none.
    Events().TileCreated(action.Tile);
    if (TileView* view = Tiles().GetTileViewById(action.Tile.Id); view && !action.Tile.IsBoost()) view->Play("Appear");
}

// It flies over; the next action of that cell puts it down.
void ActionViews::Show(const ActionSpawnTileFromAnotherTile& action, const Cells& cells) const {
    Ticks().RemoveFutureTargetLock(action.End, action.TileId);
    const auto isIt = [&](auto& putting) { return Coords(putting.Start) == Coords(action.End); };
    // The ghost needs a picture of a tile that is not on the board yet, so it is taken from the
    // action that will put it there. A spawn is known by the tile id, a replacement only by its
    // cell. With neither there is no flight.
    const auto* spawn = Find<ActionSpawn>([&](auto& putting) { return putting.Tile.Id == action.TileId; }, _place);
    const auto* replace = spawn ? nullptr : Find<ActionReplace>(isIt, _place);
    if (!spawn && !replace) return;
    const GoalIconFlySettingsAsset& flight = Settings().GetAppearFlySetting(action.TileAsset);
    const float seconds = flight.TotalDuration();
    const Vec2 from = MiddleOfTileAt(action.Start), to = PointOf(action.End), centre = Board().GetCenter();
    if (TileView* source = Tiles().GetTileViewById(action.SourceTileId)) source->Play("Give");
    // It stays until the tile itself is there, which may be a frame later.
    constexpr float longer = 0.5f;
    TileView& ghost = Tiles().Ghost(spawn ? spawn->Tile : replace->Tile, from, seconds + longer,
                                    [&flight, from, to, centre, seconds](float share, Pose& pose) {
                                        // The ghost lives longer than it flies, so its share is
                                        // turned back into seconds and capped. With a flight of 1
                                        // second it lives 1.5: at share 0.5 it is 0.75 seconds
                                        // along, and from share 2/3 on it stays at the end.
                                        const float time = std::min(share * (seconds + longer), seconds);
                                        pose.offset += flight.PlaceAt(time, from, to, centre) - from;
                                        pose.scale *= flight.ScaleCurve.AtShare(time / seconds);
                                    });
    ghost.Play("Fly");
    Fx().Spawn(FxType::Anticipation, to, {.duration = seconds});
    // Closed for the flight and the forming after it; the action that puts the tile down opens the
    // cell sooner.
    Ticks().Objects.Occupy(action.End, seconds + Settings().FormationTime);
    // When the tile lands where it started, the cell is still needed and stays held.
    if (Coords(action.Start) != Coords(action.End)) cells->Release(action.Start);
    _turn.After(seconds, [cells, &flight, &ghost] {
        AudioProxy::PlaySound(flight.EndSoundUid);
        ghost.Animator.Vanish();
    });
}

// --- Boosters that the game puts down: each drops from above onto the tile that it replaces ---

std::pair<const BoostersRevealSettings&, float> ActionViews::RevealOf(const ActionReplace& action) const {
    // A replacement without its placing action gets the ordinary settings and no delay. Otherwise
    // boosters follow one another: with a pause of 0.1 the one of Index 3 starts after 0.3
    // seconds.
    const auto* placing =
        Find<ActionPlaceBooster>([&](auto& place) { return Coords(place.CellPos) == Coords(action.Start); }, _place);
    const auto& settings = Settings().BoardRevealSettings.GetBoostersRevealSettings(placing && placing->IsButlerBoost);
    return {settings, placing ? settings.PauseBetweenBoosters * static_cast<float>(placing->Index) : 0};
}

static bool IsPutDown(const ActionReplace& action) { return !action.IsVisible && action.Tile.IsBoost(); }

// Has to run while the shown grid still holds the old tile, as it is read from there. The ghost
// lasts exactly until the booster lands in Show, since both use the same delay and flight time.
void ActionViews::KeepOldTileInSight(const ActionReplace& action) const {
    const TileView* old = Tiles().GetTileViewByCoord(_turn.Shown(), action.Start);
    if (!old || !IsPutDown(action)) return;
    const auto [settings, delay] = RevealOf(action);
    Tiles().Ghost(old->ShownTile(), PointOf(action.Start), delay + settings.BoosterFlightTime, [](float, Pose&) {});
}

void ActionViews::Show(const ActionReplace& action, const Cells& cells) const {
    Ticks().Objects.Free(action.Start);
    // The old tile may have covered more cells than the new one does.
    const Cell* cell = _turn.Shown().GetCell(action.Start);
    if (cell && cell->HasMultiSizeCellReference()) _turn.Shown().RefreshMultiSizeMarks();
    if (action.GoalType != GoalType::None) Events().GoalAdded(action.GoalType);
    TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.Start);
    if (!view) return;
    view->Revive();
    // A tile with a "Land" clip is done here. One without it goes on to the bolt intro below, as
    // do boosters that are not put down.
    if (!action.Tile.IsBoost() && view->Play("Land")) return;
    if (!IsPutDown(action)) return view->Animator.Play(TileGesture::FormationByBoltIntro);
    const auto [settings, delay] = RevealOf(action);
    view->Owner().MoveToFront();
    view->Animator.FadeInAppear(settings, delay);
    _turn.After(delay + settings.BoosterFlightTime, [*this, at = Coords(action.Start), cells] {
        // Looked up again by cell, as the view found before the flight may no longer be the one
        // there.
        TileView* booster = Tiles().GetTileViewByCoord(_turn.Shown(), at);
        if (!booster) return;
        booster->Animator.Play(TileGesture::Hit);
        Form(*booster);
        Board().Shockwave(at, 0, 0.6f, 2);
    });
}

void ActionViews::Show(const ActionButlerGiftIntro&, const Cells& cells) const {
    float seconds = 0;
    // The listener writes the waiting time into seconds; if nobody listens it stays 0 and nothing
    // is held up.
    Events().ButlerGiftIntro(seconds);
    _turn.Hold(cells, seconds);
}

// --- Moving ---

void ActionViews::Show(const ActionPerformTileMovement& action, const Cells&) const {
    TileView* view = Tiles().GetTileViewById(action.TileId);
    if (!view || Coords(action.SettleCoords) == Coords::OutOfGrid) {
        // No movement will start, so the lock on the target is taken off here; otherwise it would
        // stay.
        Ticks().RemoveFutureTargetLock(action.SettleCoords, action.TileId);
        return;
    }
    std::vector<Coords> path(action.Path.begin(), action.Path.end());
    // Places run on from turn to turn: if the turn before began at 0 and had 40 actions, action 3
    // of this one is 43.
    view->Motion.SentBy = _turn.FirstPlace() + _place;
    view->Motion.MakeFreeFallToTarget(path, action.Teleportations, action.SettleCoords, action.TileId);
}

// Returns the way back from the cell to where the tile was, to be used as its first offset: a tile
// at (2, 0) sent to a cell at (5, 0) gives (-3, 0). The position must be read before the freeze
// overwrites it. The view is null if there is none or it is there already, so callers skip it.
std::pair<TileView*, Vec2> ActionViews::BringTileTo(Coords cell) const {
    TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), cell);
    if (!view || view->Motion.Position() == PointOf(cell)) return {};
    const Vec2 from = view->Motion.Position() - PointOf(cell);
    view->Motion.SetPosAndFreeze(cell);
    return {view, from};
}

static void Whirl(TileView& view, const Arc& arc, float seconds, float angle, const engine::Curve& ease) {
    view.Owner().MoveToFront();
    view.Animator.Travel(seconds, [arc, angle, ease](float share, Pose& pose) {
        pose.offset += arc.At(ease.AtShare(share));
        pose.angle += angle * ease.AtShare(share);
    });
    // Delayed by the length of the journey, so that it settles on arrival.
    view.Animator.Play(TileGesture::Settle, {.strength = 0.6f, .delay = seconds});
}

// The player's own swap has brought them there already. Only a booster that another has joined still stands where that
// one went, and mostly it is used up there: so it sets off slowly.
void ActionViews::Show(const ActionSwapBoth& action, const Cells&) const {
    for (const Coords cell : {action.Start, action.End})
        if (const auto [view, from] = BringTileTo(cell); view)
            view->Animator.Travel(Settings().CatchUpTime, [from = from](float share, Pose& pose) {
                // The offset fades from whole to nothing. With this easing a quarter of the time
                // brings the tile only 1/16 of the way.
                pose.offset += from * (1 - engine::Eased(engine::Ease::InOutCubic, share));
            });
}

void ActionViews::Show(const ActionSwapElegant& action, const Cells& cells) const {
    const float seconds = Settings().WindDuration;
    const engine::Curve ease = engine::Ease::InOutCubic;
    for (const auto& [from, to] : {std::pair(action.First, action.Second), std::pair(action.Second, action.First)}) {
        // The grid has swapped them already, so the tile that came from one cell is found at the
        // other.
        TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), to);
        if (!view) continue;
        const Arc arc{PointOf(from) - PointOf(to), {}, 1};
        Whirl(*view, arc, seconds, 360, ease);
        // The trail follows the same arc and easing as its tile. The clamp keeps it at the end if
        // it is asked for a later time.
        const auto way = [=, end = PointOf(to)](float time) {
            return end + arc.At(ease.AtShare(engine::Clamp01(time / seconds)));
        };
        Fx().Fly(FxType::WindTrail, way, {.duration = seconds});
    }
    _turn.HoldAll(cells, seconds);
}

void ActionViews::Show(const ActionShuffle& action, const Cells& cells) const {
    if (action.Moves.IsEmpty()) return;
    const ShuffleAnimationsSettings& settings = Settings().Shuffle;
    float longest = 0;
    for (const auto& move : action.Moves) {
        const auto [view, from] = BringTileTo(move.Target);
        if (!view) continue;
        // Far tiles take longer, near ones at least MinDuration: at 12 units a second and a
        // minimum of 0.3, a way of 6 takes 0.5 seconds and a way of 2 takes 0.3.
        const float seconds = std::max(from.Length() / settings.UnitsPerSecond, settings.MinDuration);
        Whirl(*view, {from, {}, settings.PerpOffset}, seconds, settings.Angle, settings.AnimationCurve);
        longest = std::max(longest, seconds);
    }
    AudioProxy::PlaySound(action.ByBooster ? "ShuffleBoost" : "ShuffleSimple");
    Fx().Spawn(FxType::CircleWave, Board().GetCenter());
    // Held for the slowest tile; those that stayed in place do not count.
    _turn.HoldAll(cells, longest);
}

void ActionViews::Show(const ActionMoveTornadoTiles& action, const Cells& cells) const {
    AudioProxy::PlaySound("TornadoMove");
    for (const auto& move : action.FromToCoords)
        if (const auto [view, from] = BringTileTo(move.To); view)
            Whirl(*view, {from, {}, 0.4f}, Settings().TornadoDuration, 0, engine::Ease::InOutSine);
    _turn.Hold(cells, Settings().TornadoDuration);
}

// Cell by cell along its river, with a stroke for each, and its bow turned to where it goes next.
void ActionViews::Show(const ActionMoveGondola& action, const Cells& cells) const {
    const Coords target = action.TargetCoords();
    TileView* view = action.Path.IsEmpty() ? nullptr : BringTileTo(target).first;
    // One point more than there are steps, all measured from the target, because the view stands
    // there already.
    std::vector<Vec2> path{PointOf(action.StartCoords) - PointOf(target)};
    for (const auto& step : action.Path) path.push_back(PointOf(step.Coords) - PointOf(target));
    const float steps = static_cast<float>(action.Path.Count());
    const float longest = action.FastSpeed ? Settings().GondolaFastTime : Settings().GondolaLongestTime;
    const float seconds = view ? std::min(Settings().GondolaStepTime * (steps + 1), longest) : 0;
    if (view) {
        view->Animator.Travel(seconds, [path, steps, turns = action.Path](float share, Pose& pose) {
            const float far = engine::Eased(engine::Ease::InOutSine, share) * steps;
            // Capped to the last leg, so that path[at + 1] exists at the very end: with 4 steps
            // far becomes 4, at stays 3 and within is 1.
            const int at = std::min(static_cast<int>(far), turns.Count() - 1);
            const float within = far - static_cast<float>(at);
            const Vec2 way = path[at + 1] - path[at];
            const float ahead = engine::Degrees(std::atan2(way.y, way.x));
            pose.offset += path[at] + way * within;
            // The remainder picks the shorter way round: from 170 to -170 degrees it turns by 20,
            // not by -340.
            pose.heading = ahead + std::remainder(turns[at].Orientation - ahead, 360.0f) * within;
        });
        for (int step = 0; step < action.Path.Count(); step++)
            _turn.After(seconds * static_cast<float>(step) / steps, [*this, id = action.TileId] {
                if (TileView* boat = Tiles().GetTileViewById(id)) boat->Play("Row");
            });
    }
    if (Coords(action.StartCoords) != target) cells->Release(action.StartCoords);
    // Without a journey seconds is 0, so the goal is still collected, just without waiting. The
    // flag is checked on arrival, against the grid as it is shown then.
    _turn.After(seconds, [*this, &action, cells] {
        const Cell* goal = _turn.Shown().GetCell(action.GoalCoords);
        if (!action.GoalCollected || !goal || !goal->Is(CellState::FlagEnd)) return;
        Board().Animate(action.GoalCoords, CellAnimation::FlagEndCollect);
        Collect(GoalType::Gondola, action.GoalCoords, action.Hit);
    });
}

}  // namespace Zelk
