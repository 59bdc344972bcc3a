/*
 * Drives all the falling tiles of the board and settles who may enter which cell, and when.
 * BuildFreeFallTargetPriority enters a turn's tiles in a queue for each cell they will come to,
 * and TryMoveTo lets in just the first of that queue. The locks tell actions which tiles have yet
 * to land, and the waiting cells let a ring of tiles that block each other be found. A turn must
 * be entered before its tiles fall, and a tile that is removed must be taken out again, or those
 * behind it would wait in vain.
 */
#include "match3/playback/TileTickPlayer.h"

#include "match3/view/TileController.h"
#include "ui/audio/AudioProxy.h"

#include <algorithm>

namespace Zelk {

void TileTickPlayer::Update(float seconds) {
    _anyMoved = false;
    // Long frames are cut up: if the longest step were 0.02, then 0.05 would become 0.02, 0.02 and
    // 0.01. _anyMoved is cleared once above, so it covers all of them.
    for (; seconds > LongestStep; seconds -= LongestStep) Step(LongestStep);
    Step(seconds);
}

void TileTickPlayer::Step(float seconds) {
    const auto& falling = M3Settings::Get().TileFallingSettings;
    Objects.Step(seconds);
    // From the lowest goal up, so that each finds its way cleared by those ahead.
    for (TileView* tile : _tiles.GetAllTileViewsOrdered()) {
        // Read before the update, because settling resets the speed. A landing at a quarter of
        // full speed gives the animation a strength of 0.5.
        const float speed = -tile->Motion.VerticalSpeed();
        switch (tile->Motion.Update(seconds, *this)) {
        case TileTransformUpdateResult::JustStartedFreeFall:
            tile->Animator.Fall();
            break;
        case TileTransformUpdateResult::Settle:
            tile->Animator.Settle(std::sqrt(engine::Clamp01(speed / -falling.MaxFallingSpeed)));
            if (speed > falling.AudibleSpeed) AudioProxy::PlaySound("TileLand");
            break;
        case TileTransformUpdateResult::None:
            break;
        }
    }
}

void TileTickPlayer::Clear() {
    Objects.Clear();
    for (auto& queue : _entering) queue.clear();
    _locks.clear();
    _waitingFor.fill(Coords::OutOfGrid);
}

void TileTickPlayer::BuildFreeFallTargetPriority(const GameSimulation& turn, int firstPlace) {
    const auto add = [&](Coords cell, int tileId, int place) {
        _entering[IndexOf(cell)].push_back(tileId);
        // A tile has one lock in each turn, on the last cell it comes to, though it queues at
        // every cell on its way. If tile 7 moves to one cell at place 2 and to the next at place
        // 5, the second lock replaces the first. Locks from earlier turns stay.
        std::erase_if(_locks,
                      [&](const FutureTargetLock& lock) { return lock.tileId == tileId && lock.place >= firstPlace; });
        _locks.push_back({cell, tileId, firstPlace + place});
    };
    for (int place = 0; place < turn.Actions.Count(); place++) {
        if (auto* move = turn.Actions.As<ActionMove>(place)) add(move->End, move->TileId, place);
        if (auto* move = turn.Actions.As<ActionTeleport>(place)) add(move->End, move->TileId, place);
        if (auto* spawn = turn.Actions.As<ActionSpawnFromSpawner>(place)) add(spawn->Coords, spawn->Tile.Id, place);
        if (auto* spawn = turn.Actions.As<ActionSpawnTileFromAnotherTile>(place)) add(spawn->End, spawn->TileId, place);
        // It does not fall, but whoever comes after it must not be there first.
        if (auto* spawn = turn.Actions.As<ActionSpawn>(place))
            _entering[IndexOf(Coords(spawn->Start))].push_back(spawn->Tile.Id);
    }
}

// The place counts among all turns that play, like the one in the lock. A lock set by the action
// itself does not count.
bool TileTickPlayer::AreThereFutureTargetLocks(Coords cell, int place) const {
    return std::any_of(_locks.begin(), _locks.end(),
                       [&](const FutureTargetLock& lock) { return lock.place < place && Coords(lock.cell) == cell; });
}

void TileTickPlayer::RemoveFutureTargetLock(Coords cell, int tileId) {
    std::erase_if(_locks,
                  [&](const FutureTargetLock& lock) { return lock.tileId == tileId && Coords(lock.cell) == cell; });
}

void TileTickPlayer::NotifyTileRemoved(int tileId) {
    std::erase_if(_locks, [&](const FutureTargetLock& lock) { return lock.tileId == tileId; });
    for (auto& queue : _entering) std::erase(queue, tileId);
}

// Empty queues let nobody in. A tile that comes through a cell twice is queued there twice, and
// each entry uses up one.
bool TileTickPlayer::TryMoveTo(int tileId, Coords cell) {
    auto& queue = _entering[IndexOf(cell)];
    if (queue.empty() || queue.front() != tileId) return false;
    queue.erase(queue.begin());
    CellEntered(cell);
    return true;
}

bool TileTickPlayer::Occupied(Coords cell) const { return CoordsAreBlocked(cell) || _tiles.StandingOn(cell); }

float TileTickPlayer::SpeedOfTileOn(Coords cell) const {
    const TileView* tile = CoordsAreBlocked(cell) ? nullptr : _tiles.StandingOn(cell);
    return tile && tile->Motion.Mode() == TileTransformMode::FreeFall ? tile->Motion.VerticalSpeed() : 0;
}

// Only lower ones count, and only those that move: so no two ever wait for each other.
const TileMotionController* TileTickPlayer::TileAhead(const TileMotionController& tile, engine::Vec2 place) const {
    const engine::Vec2 room = M3Settings::Get().TileFallingSettings.Room;
    for (const TileView* view : _tiles.GetAllTileViews()) {
        const TileMotionController& other = view->Motion;
        if (other.Mode() != TileTransformMode::FreeFall || other.Position().y >= tile.Position().y) continue;
        // Below 1 the step would end within the other tile's room. The second test lets a tile
        // that is already too close go on as long as the gap does not shrink: from 0.7 to 0.75 is
        // allowed, from 0.7 to 0.6 is not.
        const float then = ((place - other.Position()) / room).LengthSquared();
        if (then < 1 && then < ((tile.Position() - other.Position()) / room).LengthSquared()) return &other;
    }
    return nullptr;
}

std::pair<float, float> TileTickPlayer::RoomOver(Coords cell) const {
    for (const TileView* tile : _tiles.GetAllTileViews()) {
        const engine::Vec2 place = tile->Motion.Position();
        if (tile->Motion.Mode() != TileTransformMode::FreeFall || std::lround(place.x) != cell.X) continue;
        // How far over the cell a new tile must start to be one cell above the falling one. With
        // the cell at height 8 and that tile at 7.6 this is 0.6, so the new one starts at 8.6.
        // Once the tile is a whole cell below, it no longer matters.
        const float above = place.y + 1 - static_cast<float>(cell.Y);
        if (above > 0 && above <= 1) return {above, tile->Motion.VerticalSpeed()};
    }
    return {1, 0};
}

bool TileTickPlayer::AllFrozen() const {
    return std::all_of(_tiles.GetAllTileViews().begin(), _tiles.GetAllTileViews().end(),
                       [](const TileView* tile) { return tile->Motion.IsFrozen(); });
}

// Falls that a later action has caused are left out, but a tile that is moved by a swap counts
// whoever sent it.
bool TileTickPlayer::AllFrozenBefore(int place) const {
    return std::ranges::all_of(_tiles.GetAllTileViews(), [place](const TileView* tile) {
        return tile->Motion.IsFrozen() || (tile->Motion.IsFalling() && tile->Motion.SentBy > place);
    });
}

// Follows the chain from cell to cell: if A waits for B and B for C, then A waits for C too. The
// cells already seen end the search in a ring that does not contain the one asked for.
bool TileTickPlayer::IsWaitingForCoords(Coords cell, Coords waitingFor) const {
    CellSet seen;
    for (Coords next = cell; next != Coords::OutOfGrid && !seen.Contains(next);) {
        seen.Add(next);
        next = _waitingFor[IndexOf(next)];
        if (next == waitingFor) return true;
    }
    return false;
}

// Its picture goes on down, out of sight.
void TileTickPlayer::OnTeleported(int tileId, Coords entrance, Coords exit, float speed) {
    const TileView* view = _tiles.GetTileViewById(tileId);
    if (!view) return;
    const auto sink = [](float share, TileAnimator::Pose& pose) { pose.offset.y -= share; };
    // The time to sink one cell, at half of full speed or more, so that a tile which has hardly
    // begun to fall does not linger. With a full speed of 10, a speed of 2 counts as 5 and gives
    // 0.2 seconds.
    const float seconds = 1 / std::max(speed, -M3Settings::Get().TileFallingSettings.MaxFallingSpeed / 2);
    _tiles.Ghost(view->ShownTile(), TileMotionController::ToPoint(entrance), seconds, sink).ShowsAbove =
        static_cast<float>(entrance.Y) - 0.5f;
    AudioProxy::PlaySound("TeleportUse");
    TeleportUsed(entrance);
    TeleportUsed(exit);
}

void TileTickPlayer::SetTeleports(const Grid& grid) {
    _exits.fill(Coords::OutOfGrid);
    for (const Cell& cell : grid.Cells())
        if (cell.Is(CellState::TeleportEnd) && Coords(cell.Teleport.StartCoords) != Coords::OutOfGrid)
            _exits[IndexOf(cell.Teleport.StartCoords)] = cell.Coords();
}

bool TileTickPlayer::IsTeleport(Coords from, Coords to) const {
    // Cells without a teleport have OutOfGrid as their exit, so without the first test that value
    // would match them.
    return to != Coords::OutOfGrid && Coords(_exits[IndexOf(from)]) == to;
}

}  // namespace Zelk
