#pragma once

#include "engine/Math.h"
#include "match3/rules/Coords.h"

#include <functional>
#include <vector>

namespace Zelk {

class TileTickPlayer;

// Blocked: on its way, but somebody stands in the next cell. SwapControlled and ZeroGravity: others place it.
enum class TileTransformMode : uint8_t { Frozen, FreeFall, ZeroGravity = 3, SwapControlled, Blocked };

enum class TileTransformUpdateResult : uint8_t { None, Settle, JustStartedFreeFall };

// Where one tile is on the board, in cells, and how it falls: along the cells that the turn has recorded, ever faster,
// and into each of them only when it is free and this tile's turn has come.
class TileMotionController {
public:
    engine::Vec2 Position() const { return _position; }
    void SetPosition(engine::Vec2 position) { _position = position; }
    TileTransformMode Mode() const { return _mode; }
    void SetMode(TileTransformMode mode) { _mode = mode; }
    bool IsFrozen() const { return _mode == TileTransformMode::Frozen; }
    bool IsFalling() const { return _mode == TileTransformMode::FreeFall || _mode == TileTransformMode::Blocked; }
    float VerticalSpeed() const { return _verticalSpeed; }
    // The cell that it keeps others out of; while it falls, the one that it is about to reach.
    Coords CurrentlyOnCoords() const { return _currentlyOn; }
    engine::Vec2 TargetPosition() const { return IsFalling() ? ToPoint(_settleTarget) : _position; }

    void SetPosAndFreeze(Coords cell);
    // The path begins where the tile stands. A tile that falls already goes on with it.
    void MakeFreeFallToTarget(const std::vector<Coords>& path, int teleportations, Coords target, int tileId);
    int SentBy = 0;  // the place of the action that has made it fall, among all turns that play
    // Comes in from above the board, behind another tile and as fast as that.
    void Enter(Coords cell, float above, float speed);
    // Where a swap has brought it after that share of its time: fast at first, so that it answers at once.
    void QuadLerpPos(engine::Vec2 first, engine::Vec2 second, float factor) {
        _position = engine::Lerp(first, second, std::min(std::sqrt(factor), 1.0f));
    }
    TileTransformUpdateResult Update(float seconds, TileTickPlayer& board);

    // A tile that comes in through a spawner or a teleport shows only below this height; all others wholly.
    float ShowsBelow() const { return _showsBelow; }
    static constexpr float NoHeight = 100;

    static engine::Vec2 ToPoint(Coords cell) { return {static_cast<float>(cell.X), static_cast<float>(cell.Y)}; }

private:
    struct Step {
        engine::Vec2 position;
        Coords cell;
        bool teleports = false;
    };
    Step NextStep(float seconds, const TileTickPlayer& board) const;
    // The same, but short of the tile ahead.
    Step KeptBehind(float seconds, const TileTickPlayer& board);
    void Fall(float seconds, TileTickPlayer& board);
    void Go(const Step& step, float seconds, TileTickPlayer& board);
    void Block(Coords cell, TileTickPlayer& board);
    float SpeedAfter(float seconds);
    void ResetVelocity();

    engine::Vec2 _position;
    TileTransformMode _mode = TileTransformMode::Frozen, _previousMode = TileTransformMode::Frozen;
    Coords _currentlyOn = Coords::OutOfGrid, _settleTarget = Coords::OutOfGrid;
    std::vector<Coords> _path;
    size_t _checkpoint = 0;  // a path through teleports may come to a cell twice
    int _teleportationsLeft = 0;
    int _tileId = -1;
    float _verticalSpeed = 0, _acceleratingTime = 0;
    float _showsBelow = NoHeight;
};

}  // namespace Zelk
