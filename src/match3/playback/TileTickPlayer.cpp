#include "match3/playback/TileTickPlayer.h"

#include "match3/view/TileController.h"
#include "ui/audio/AudioProxy.h"

#include <algorithm>

namespace Zelk {

void TileTickPlayer::Update(float seconds) {
    constexpr float longest = 0.02f;
    _anyMoved = false;
    // After a hitch the board goes on where it was.
    seconds = std::min(seconds, 0.2f);
    for (; seconds > longest; seconds -= longest) Step(longest);
    Step(seconds);
}

void TileTickPlayer::Step(float seconds) {
    Objects.Step(seconds);
    // From the lowest goal up, so that each finds its way cleared by those ahead.
    for (TileView* tile : _tiles.GetAllTileViewsOrdered()) {
        const float speed = -tile->Motion.VerticalSpeed();
        switch (tile->Motion.Update(seconds, *this)) {
        case TileTransformUpdateResult::JustStartedFreeFall:
            tile->OnFall();
            break;
        case TileTransformUpdateResult::Settle:
            tile->OnSettle(speed);
            if (speed > 6) AudioProxy::PlaySound("TileLand");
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
        std::erase_if(_locks,
                      [&](const FutureTargetLock& lock) { return lock.tileId == tileId && lock.place >= firstPlace; });
        _locks.push_back({cell, tileId, firstPlace + place});
    };
    for (int place = 0; place < turn.Actions.Count(); place++) {
        if (auto* move = turn.Actions.As<ActionMove>(place)) add(move->End, move->TileId, place);
        if (auto* move = turn.Actions.As<ActionTeleport>(place)) add(move->End, move->TileId, place);
        if (auto* spawn = turn.Actions.As<ActionSpawnFromSpawner>(place)) add(spawn->Coords, spawn->Tile.Id, place);
        if (auto* spawn = turn.Actions.As<ActionSpawnTileFromAnotherTile>(place)) add(spawn->End, spawn->TileId, place);
    }
}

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

bool TileTickPlayer::TryMoveTo(int tileId, Coords cell) {
    auto& queue = _entering[IndexOf(cell)];
    if (queue.empty() || queue.front() != tileId) return false;
    queue.erase(queue.begin());
    return true;
}

bool TileTickPlayer::Occupied(Coords cell) const { return CoordsAreBlocked(cell) || _tiles.StandingOn(cell); }

float TileTickPlayer::SpeedOfTileOn(Coords cell) const {
    const TileView* tile = CoordsAreBlocked(cell) ? nullptr : _tiles.StandingOn(cell);
    return tile && tile->Motion.Mode() == TileTransformMode::FreeFall ? tile->Motion.VerticalSpeed() : 0;
}

std::pair<float, float> TileTickPlayer::RoomOver(Coords cell) const {
    for (const TileView* tile : _tiles.GetAllTileViews()) {
        const engine::Vec2 place = tile->Motion.Position();
        if (tile->Motion.Mode() != TileTransformMode::FreeFall || std::lround(place.x) != cell.X) continue;
        const float above = place.y + 1 - static_cast<float>(cell.Y);
        if (above > 0 && above <= 1) return {above, tile->Motion.VerticalSpeed()};
    }
    return {1, 0};
}

bool TileTickPlayer::AllFrozen() const {
    return std::all_of(_tiles.GetAllTileViews().begin(), _tiles.GetAllTileViews().end(),
                       [](const TileView* tile) { return tile->Motion.IsFrozen(); });
}

bool TileTickPlayer::IsWaitingForCoords(Coords cell, Coords waitingFor) const {
    CellSet seen;
    for (Coords next = cell; next != Coords::OutOfGrid && !seen.Contains(next);) {
        seen.Add(next);
        next = _waitingFor[IndexOf(next)];
        if (next == waitingFor) return true;
    }
    return false;
}

void TileTickPlayer::OnTeleported(int tileId, engine::Vec2 entrance) {
    if (const TileView* view = _tiles.GetTileViewById(tileId))
        _tiles.Dismiss(_tiles.Ghost(view->ShownTile(), entrance), 0.16f);
    AudioProxy::PlaySound("TeleportUse");
}

void TileTickPlayer::SetTeleports(const Grid& grid) {
    _exits.fill(Coords::OutOfGrid);
    for (const Cell& cell : grid.Cells())
        if (cell.Is(CellState::TeleportEnd) && Coords(cell.Teleport.StartCoords) != Coords::OutOfGrid)
            _exits[IndexOf(cell.Teleport.StartCoords)] = cell.Coords();
}

bool TileTickPlayer::IsTeleport(Coords from, Coords to) const {
    return to != Coords::OutOfGrid && Coords(_exits[IndexOf(from)]) == to;
}

}  // namespace Zelk
