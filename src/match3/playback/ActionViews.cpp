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
        for (int i = 0; i < action->CoordsList.Count(); i++) objects.Announce(action->FirstWaitLink + i);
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
    if constexpr (requires { action.Hit; }) {
        int tileId = Tile::NoId;
        if constexpr (requires { action.TileId; }) tileId = action.TileId;
        return WaitsForHit(action.Hit, tileId);
    }
    return false;
}

bool ActionViews::IsOnItsWay(int tileId) const {
    const TileView* view = Tiles().GetTileViewById(tileId);
    return view && !view->Motion.IsFrozen();
}

// By what dealt the hit: what flies must have come, what falls must have landed.
bool ActionViews::WaitsForHit(const OptionalHit& hit, int tileId) const {
    if (hit) {
        const BoardObjects& objects = Ticks().Objects;
        if (hit->OptionalWaitLink != 0) return objects.IsExpected(hit->OptionalWaitLink);
        if (HasAny(hit->DamageSource, DamageSource::AutoMatch)) {
            const auto& matches = _turn.Record().MatchIds;
            if (hit->MatchIds < 0 || static_cast<size_t>(hit->MatchIds) >= matches.size()) return false;
            for (const int matched : matches[hit->MatchIds])
                if (IsOnItsWay(matched)) return true;
            return false;
        }
        if (hit->BoostInfo) return objects.IsExpected(hit->BoostInfo.Id, hit->Coords);
    }
    return IsOnItsWay(tileId);
}

// Earlier actions may still have to bring the tile here, or to empty the cell.
bool ActionViews::Waits(const ActionMove& action) const {
    const Cell* start = _turn.Shown().GetCell(action.Start);
    const Cell* end = _turn.Shown().GetCell(action.End);
    return start && end && (start->Tile.Id != action.TileId || !end->CanAcceptTile());
}

bool ActionViews::Waits(const ActionAnimateMatches& action) const {
    for (const Coords cell : MatchedCoords(action)) {
        const Cell* shown = _turn.Shown().GetCell(cell);
        if (Ticks().AreThereFutureTargetLocks(cell, _turn.FirstPlace() + _place) ||
            (shown && IsOnItsWay(shown->Tile.Id)))
            return true;
    }
    return false;
}

bool ActionViews::Waits(const ActionSpawnFromSpawner& action) const {
    const Cell* cell = _turn.Shown().GetCell(action.Coords);
    // The last question lets the tile in, so it is asked only when all else is well.
    return cell && (!cell->CanAcceptTile() || Ticks().Occupied(action.Coords) ||
                    Ticks().AreThereFutureTargetLocks(action.Coords, _turn.FirstPlace() + _place) ||
                    !Ticks().TryMoveTo(action.Tile.Id, action.Coords));
}

bool ActionViews::Waits(const ActionSpawnTileFromAnotherTile& action) const {
    return IsOnItsWay(action.SourceTileId) || !Ticks().TryMoveTo(action.TileId, action.End);
}

bool ActionViews::Waits(const ActionPerformTileMovement& action) const { return IsOnItsWay(action.TileId); }

bool ActionViews::Waits(const ActionEndTurnCheckpoint&) const { return !Ticks().AllFrozen(); }

bool ActionViews::Waits(const ActionShuffle&) const { return !Ticks().AllFrozen(); }

// The one of a propeller comes when that one starts.
bool ActionViews::Waits(const ActionSmallCrossExplosion& action) const {
    const auto& actions = _turn.Record().Actions;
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
    const auto& actions = _turn.Record().Actions;
    return actions.As<ActionMatchesSound>(_place) || actions.As<ActionTweenShakeBoard>(_place) ||
           actions.As<ActionPureHapticFeedback>(_place) || actions.As<ActionTryIncrementSuperBoost>(_place);
}

// --- Showing ---

void ActionViews::Play(const Cells& cells) const {
    const CellSet affected = _turn.Record().AffectedCoords(_place);
    _turn.Record().ApplyAction(_place, _turn.Shown());
    UpdateTiles(affected);
    _turn.Record().Actions.Visit(_place, [&](const auto& action) { Show(action, cells); });
}

// New tiles come up in their cells; others show what has changed of them.
void ActionViews::UpdateTiles(const CellSet& cells) const {
    for (const Coords coords : cells) {
        const Cell* cell = _turn.Shown().GetCell(coords);
        if (!cell || !cell->HasTile()) continue;
        const bool isNew = !Tiles().GetTileViewById(cell->Tile.Id);
        TileView& view = Tiles().GetOrCreateTileView(cell->Tile);
        if (isNew) view.Motion.SetPosAndFreeze(coords);
    }
}

}  // namespace Zelk
