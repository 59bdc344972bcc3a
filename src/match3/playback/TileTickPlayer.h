#pragma once

#include "base/Event.h"
#include "engine/Math.h"
#include "match3/playback/BoardObjects.h"
#include "match3/rules/GameSimulation.h"

#include <array>

namespace Zelk {

class TileController;
class TileMotionController;

// Moves everything on the board in small steps, and knows what keeps what from moving: who stands where, who may enter
// a cell next, who waits for whom.
class TileTickPlayer {
public:
    explicit TileTickPlayer(TileController& tiles) : _tiles(tiles) {}

    static constexpr float LongestStep = 0.02f;

    // In steps so short that no tile passes over a cell.
    void Update(float seconds);

    // Reads off a turn in which order tiles come into each cell, and where each of them ends. Goes on after what was
    // read before.
    void BuildFreeFallTargetPriority(const GameSimulation& turn, int firstPlace);
    void Clear();

    // A tile that an action before that place of the turn has sent here is still on its way.
    bool AreThereFutureTargetLocks(Coords cell, int place) const;
    void RemoveFutureTargetLock(Coords cell, int tileId);
    void NotifyTileRemoved(int tileId);

    // Also true while something keeps the cell closed.
    bool Occupied(Coords cell) const;
    bool CoordsAreBlocked(Coords cell) const { return Objects.IsClosed(cell); }
    // Only for the tile whose turn it is, which then has had it.
    bool TryMoveTo(int tileId, Coords cell);
    // Of a tile on its way; 0 for all others.
    float SpeedOfTileOn(Coords cell) const;
    // A falling tile below that one, which it would come too near by going there; null if the way is clear.
    const TileMotionController* TileAhead(const TileMotionController& tile, engine::Vec2 place) const;
    bool AllFrozen() const;
    // But for those that fall with later actions: the tiles of the next turn may be waiting for this one.
    bool AllFrozenBefore(int place) const;
    // Whether any tile got on in the last update.
    bool AnyMoved() const { return _anyMoved; }
    void NoteMove() { _anyMoved = true; }
    // How far above a free cell a new tile can come in, and how fast, to follow the one that has just left it.
    std::pair<float, float> RoomOver(Coords cell) const;

    void AddToWaitingCoords(Coords cell, Coords waitingFor) { _waitingFor[IndexOf(cell)] = waitingFor; }
    void RemoveFromWaitingCoords(Coords cell) { _waitingFor[IndexOf(cell)] = Coords::OutOfGrid; }
    // Whether the tile there waits for the other cell, be it through others. A ring that leaves that cell out says no.
    bool IsWaitingForCoords(Coords cell, Coords waitingFor) const;

    // A tile has gone in there, and comes out elsewhere.
    void OnTeleported(int tileId, Coords entrance, Coords exit, float speed);
    void SetTeleports(const Grid& grid);
    bool IsTeleport(Coords from, Coords to) const;

    BoardObjects Objects;
    base::Event<Coords> TeleportUsed;  // for both of its ends
    base::Event<Coords> CellEntered;

private:
    struct FutureTargetLock {
        SmallCoords cell;
        int tileId, place;
    };
    void Step(float seconds);

    TileController& _tiles;
    bool _anyMoved = false;
    std::array<std::vector<int>, NoCell + 1> _entering;  // tile ids by cell, the next one first
    std::vector<FutureTargetLock> _locks;                // one a tile and turn
    std::array<SmallCoords, NoCell + 1> _waitingFor;
    std::array<SmallCoords, NoCell + 1> _exits;  // of teleports, by their entrance
};

}  // namespace Zelk
