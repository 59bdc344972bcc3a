/*
 * Brings one recorded action of a turn, the one at _place, onto the visible board. Announce names
 * the flying objects that the action brings, and MustWait asks whether the things this action
 * depends on are still under way. Play then applies the action to the shown grid, refreshes the
 * tile views and lets Show do the rest, while Skip raises only a few events. Waiting is decided by
 * the Waits overload for the type of the action, from the shown grid, the motion of tiles and the
 * objects still expected.
 */
#include "match3/playback/ActionViews.h"

namespace Zelk {

void ActionViews::Announce() const {
    const auto& actions = _turn.Record().Actions;
    BoardObjects& objects = Ticks().Objects;
    if (auto* action = actions.As<ActionLinebreakers>(_place)) objects.Announce(action->RocketId);
    if (auto* action = actions.As<ActionBomb>(_place)) objects.Announce(action->BombId);
    if (auto* action = actions.As<ActionDynamiteBlast>(_place)) objects.Announce(action->WhirlpoolId);
    if (auto* action = actions.As<ActionWhirlpool>(_place)) objects.Announce(action->WhirlpoolId);
    if (auto* action = actions.As<ActionPropellerFlight>(_place)) objects.Announce(action->PropellerId);
    if (auto* action = actions.As<ActionPropellerComboFlight>(_place)) objects.Announce(action->PropellerId);
    if (auto* action = actions.As<ActionFireWorksFlight>(_place)) objects.Announce(action->FireWorksId);
    if (auto* action = actions.As<ActionMoveTukTuk>(_place)) objects.Announce(action->TuktukId);
    if (auto* action = actions.As<ActionMoveDirectionalBooster>(_place)) objects.Announce(action->BoosterId);
    if (auto* action = actions.As<ActionSpawnLightningBoltsChain>(_place)) objects.Announce(action->BoltId);
    if (auto* action = actions.As<ActionSpawnLightningBoltsFromPoint>(_place)) {
        // The bolts have consecutive ids: a first link of 10 and three cells announce 10, 11 and
        // 12.
        for (int i = 0; i < action->CoordsList.Count(); i++) objects.Announce(action->FirstWaitLink + i);
        // Zero means that there is no special bolt.
        if (action->SpecialWaitLink != 0) objects.Announce(action->SpecialWaitLink);
    }
}

// --- Waiting ---

bool ActionViews::MustWait() const {
    bool waits = false;
    _turn.Record().Actions.Visit(_place, [&](const auto& action) { waits = Waits(action); });
    return waits;
}

template <class Action>
bool ActionViews::Waits(const Action& action) const {
    // Serves the action types without an overload of their own, as a plain overload wins over the
    // template. The fields are probed at compile time: a type with a Hit waits for it, and for its
    // tile if it also has a TileId, while a type without a Hit starts at once.
    if constexpr (requires { action.Hit; }) {
        int tileId = Tile::NoId;
        if constexpr (requires { action.TileId; }) tileId = action.TileId;
        return WaitsForHit(action.Hit, tileId);
    }
    return false;
}

bool ActionViews::IsOnItsWay(int tileId) const {
    // A tile without a view counts as arrived, so an unknown id holds nothing up.
    const TileView* view = Tiles().GetTileViewById(tileId);
    return view && !view->Motion.IsFrozen();
}

// By what dealt the hit: what flies must have come, what matched must be seen to go.
bool ActionViews::WaitsForHit(const OptionalHit& hit, int tileId) const {
    // The first source that is set decides: the wait link, then the match, then the booster. Zero
    // means no link and a negative id no match. A hit with none of them falls through to the
    // motion of the tile, as if there were no hit.
    if (hit) {
        const BoardObjects& objects = Ticks().Objects;
        if (hit->OptionalWaitLink != 0) return objects.IsExpected(hit->OptionalWaitLink);
        if (hit->MatchIds >= 0) return !_turn.HasMatched(hit->MatchIds);
        if (hit->BoostInfo) return objects.IsExpected(hit->BoostInfo.Id, hit->Coords);
    }
    return IsOnItsWay(tileId);
}

// Earlier actions may still have to bring the tile here, or to empty the cell.
bool ActionViews::Waits(const ActionMove& action) const {
    const Cell* start = _turn.Shown().GetCell(action.Start);
    const Cell* end = _turn.Shown().GetCell(action.End);
    // Waits until the right tile stands at the start and the end can take one. If either cell does
    // not exist, the action is not held up.
    return start && end && (start->Tile.Id != action.TileId || !end->CanAcceptTile());
}

bool ActionViews::Waits(const ActionAnimateMatches& action) const {
    for (const Coords cell : MatchedCoords(action)) {
        const Cell* shown = _turn.Shown().GetCell(cell);
        // FirstPlace is added to count the place beyond this turn: with a first place of 40, place
        // 3 asks about 43. One locked cell or one moving tile holds back the whole match.
        if (Ticks().AreThereFutureTargetLocks(cell, _turn.FirstPlace() + _place) ||
            (shown && IsOnItsWay(shown->Tile.Id)))
            return true;
    }
    return false;
}

bool ActionViews::Waits(const ActionSpawn& action) const {
    // TryMoveTo stands last because it has an effect: it lets the tile in. The short circuit keeps
    // that from happening while the merge or the hit is still awaited.
    return _turn.IsMerging(action.Start) || WaitsForHit(action.Hit, Tile::NoId) ||
           !Ticks().TryMoveTo(action.Tile.Id, action.Start);
}

bool ActionViews::Waits(const ActionSpawnFromSpawner& action) const {
    const Cell* cell = _turn.Shown().GetCell(action.Coords);
    // The last question lets the tile in, so it is asked only when all else is well.
    return cell && (!cell->CanAcceptTile() || Ticks().Occupied(action.Coords) ||
                    Ticks().AreThereFutureTargetLocks(action.Coords, _turn.FirstPlace() + _place) ||
                    !Ticks().TryMoveTo(action.Tile.Id, action.Coords));
}

bool ActionViews::Waits(const ActionSpawnTileFromAnotherTile& action) const {
    // The new tile is let in only once its source has come to rest.
    return IsOnItsWay(action.SourceTileId) || !Ticks().TryMoveTo(action.TileId, action.End);
}

bool ActionViews::Waits(const ActionPerformTileMovement& action) const { return IsOnItsWay(action.TileId); }

bool ActionViews::Waits(const ActionEndTurnCheckpoint&) const {
    return !Ticks().AllFrozenBefore(_turn.FirstPlace() + _place);
}

bool ActionViews::Waits(const ActionShuffle&) const { return !Ticks().AllFrozenBefore(_turn.FirstPlace() + _place); }

// Nobody is told of a victory before the last goal is counted.
bool ActionViews::Waits(const ActionVictory&) const {
    // Starts as false, so the victory is held back only if an answer sets it.
    bool awaitsGoals = false;
    Events().AwaitsGoals.Guarded(awaitsGoals);
    return awaitsGoals;
}

// The one of a propeller comes when that one starts.
bool ActionViews::Waits(const ActionSmallCrossExplosion& action) const {
    const auto& actions = _turn.Record().Actions;
    // Looks one action ahead, with a bound check for the last place of the turn. If a propeller
    // takes off from this very cell and the explosion has no hit of its own, the hit of the flight
    // is used, so both wait for the same thing.
    const auto* flight = _place + 1 < actions.Count() ? actions.As<ActionPropellerFlight>(_place + 1) : nullptr;
    const bool isItsOwn = !action.Hit && flight && Coords(flight->SourceCoords) == Coords(action.Coords);
    return WaitsForHit(isItsOwn ? flight->Hit : action.Hit, Tile::NoId);
}

bool ActionViews::Waits(const ActionPropellerExplosion& action) const {
    return Ticks().Objects.IsExpected(action.PropellerId);
}

bool ActionViews::Waits(const ActionFireWorksExplosion& action) const {
    return Ticks().Objects.IsExpected(action.FireWorksId);
}

bool ActionViews::LetsOthersPass() const {
    // Goes by type alone; a new kind of action answers false until it is added here.
    const auto& actions = _turn.Record().Actions;
    return actions.As<ActionMatchesSound>(_place) || actions.As<ActionTweenShakeBoard>(_place) ||
           actions.As<ActionPureHapticFeedback>(_place) || actions.As<ActionTryIncrementSuperBoost>(_place) ||
           actions.As<ActionVizoScore>(_place) || actions.As<ActionSpawnDiscoRushCollect>(_place) ||
           actions.As<ActionUpdateSlotRewards>(_place);
}

// --- Showing ---

void ActionViews::Play(const Cells& cells) const {
    const auto& actions = _turn.Record().Actions;
    // Has to come before ApplyAction, which changes the shown grid and would take the old tile out
    // of it.
    if (const auto* replace = actions.As<ActionReplace>(_place)) KeepOldTileInSight(*replace);
    _turn.Record().ApplyAction(_place, _turn.Shown());
    // Reads the grid as the action has left it, so it follows ApplyAction. Show comes after it and
    // finds the views of new tiles already made.
    UpdateTiles(_turn.Record().AffectedCoords(_place));
    actions.Visit(_place, [&](const auto& action) { Show(action, cells); });
}

void ActionViews::Skip() const {
    // Neither the grid nor the tile views are touched here; only the events of these three types
    // still go out.
    const auto& actions = _turn.Record().Actions;
    if (auto* action = actions.As<ActionComet>(_place)) Events().CometStarted(action->TargetCoords);
    if (auto* action = actions.As<ActionVizoScore>(_place)) Events().VizoScore(*action);
    if (auto* action = actions.As<ActionTryIncrementSuperBoost>(_place)) Events().SuperBoostCharged(*action);
}

// New tiles come up in their cells; others show what has changed of them, and what they have lost flies off.
void ActionViews::UpdateTiles(const CellSet& cells) const {
    for (const Coords coords : cells) {
        const Cell* cell = _turn.Shown().GetCell(coords);
        if (!cell || !cell->HasTile()) continue;
        TileView* view = Tiles().GetTileViewById(cell->Tile.Id);
        if (!view) {
            // The view is frozen at its cell from the start, so IsOnItsWay is false for it and
            // nothing waits for a tile that has just appeared.
            Tiles().GetOrCreateTileView(cell->Tile).Motion.SetPosAndFreeze(coords);
        } else if (!view->ShownTile().IsSameAs(cell->Tile)) {
            // If the view reports no change to show, the tile gets neither the haptic nor the hit
            // gesture.
            if (!view->ShowChange(cell->Tile)) continue;
            Events().Haptic(ImpactPreset::MediumImpact);
            // Those that stand firm have their own ways to take a hit.
            if (CanTileHaveAnimatedReactions(view->ShownTile())) view->Animator.Play(TileGesture::Hit);
        }
    }
}

// --- For all of them ---

engine::Vec2 ActionViews::ComboPlace(Coords otherwise) const {
    const PlayerInput& input = _turn.Record().Input;
    // After a swap the effect belongs to the second cell of the input; any other input uses the
    // cell that was passed in.
    return PointOf(input.Type == PlayerInputType::Swap ? input.Second : otherwise);
}

engine::Vec2 ActionViews::MiddleOfTileAt(Coords coords) const {
    const Cell* cell = _turn.Shown().GetCell(coords);
    if (!cell) return PointOf(coords);
    const Cell& main = _turn.Shown().GetMainCellReference(*cell, false);
    const Coords reach = main.Tile.Reach();
    // A reach of (1, 1) gives the main cell's point plus half of PointOf(1, 1), the middle of a
    // square tile. A reach with unequal sides, such as (1, 0), gives the point of the cell that
    // was asked about.
    return main.HasTile() && std::abs(reach.X) == std::abs(reach.Y) ? PointOf(main.Coords()) + PointOf(reach) / 2
                                                                    : PointOf(coords);
}

void ActionViews::Shake(ShakeSettingsType type) const {
    Board().DoTweenShakeBoard(type);
    Events().QueuedHaptic(ImpactPreset::HeavyImpact, HapticSource(&Board()));
}

void ActionViews::Dim(bool isDim) const {
    Board().DimBoard(isDim);
    if (!isDim) return;
    // Dimming books its own undoing with the turn, so no caller has to remember it. The lambda
    // does not capture this: it holds the board by reference and the existing cells by value, as
    // they are now. The glass is brought to the front only after the board is bright again.
    _turn.Finally([&board = Board(), cells = _turn.Shown().ExistingCells()] {
        board.DimBoard(false);
        for (const Coords cell : cells) board.MoveGlassToFront(cell);
    });
}

void ActionViews::Collect(GoalType goal, Coords from, const OptionalHit& hit) const {
    // None stands for something that counts toward no goal, so no event is raised for it.
    if (goal != GoalType::None) Events().GoalCollected(ActionCollectGoal{.GoalType = goal, .From = from, .Hit = hit});
}

}  // namespace Zelk
