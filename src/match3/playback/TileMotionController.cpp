/*
 * Moves one tile down its recorded path and decides at each step whether it goes on, slows down,
 * waits or settles. Update calls Fall, which asks KeptBehind for a step that keeps clear of the
 * tile ahead and then asks the board whether the next cell may be entered; Go or Block carries out
 * the answer. Height grows upwards, so falling speeds are negative and the faster of two is the
 * smaller number. MakeFreeFallToTarget has to come after SetPosAndFreeze or Enter, which clear the
 * path.
 */
#include "match3/playback/TileMotionController.h"

#include "match3/playback/TileTickPlayer.h"
#include "match3/view/M3Settings.h"

namespace Zelk {

using engine::Vec2;

void TileMotionController::ResetVelocity() {
    _acceleratingTime = 0;
    _verticalSpeed = M3Settings::Get().TileFallingSettings.StartFallingSpeed;
}

void TileMotionController::SetPosAndFreeze(Coords cell) {
    _mode = TileTransformMode::Frozen;
    ResetVelocity();
    _position = ToPoint(cell);
    _currentlyOn = _settleTarget = cell;
    _path.clear();
    _checkpoint = 0;
    _showsBelow = NoHeight;
}

// New cells go on at the end, so _checkpoint stays valid for a tile that is already falling.
void TileMotionController::MakeFreeFallToTarget(const std::vector<Coords>& path, int teleportations, Coords target,
                                                int tileId) {
    _tileId = tileId;
    _path.insert(_path.end(), path.begin(), path.end());
    if (_path.empty()) _path.push_back(target);
    _teleportationsLeft = teleportations;
    _settleTarget = target;
    _mode = TileTransformMode::FreeFall;
}

void TileMotionController::Enter(Coords cell, float above, float speed) {
    SetPosAndFreeze(cell);
    _position.y += above;
    _showsBelow = static_cast<float>(cell.Y) + 0.5f;
    const auto& falling = M3Settings::Get().TileFallingSettings;
    if (speed >= falling.StartFallingSpeed) return;
    // The larger number is the slower speed, so this caps it at full speed. With a start of -2 and
    // a limit of -10, a speed of -6 gives half the time to full speed below.
    _verticalSpeed = std::max(speed, falling.MaxFallingSpeed);
    // As if it had come all the way: from here on it gains speed like the one ahead.
    _acceleratingTime = falling.TimeToReachMaxSpeed *
                        engine::InverseLerp(falling.StartFallingSpeed, falling.MaxFallingSpeed, _verticalSpeed);
}

TileTransformUpdateResult TileMotionController::Update(float seconds, TileTickPlayer& board) {
    if (IsFalling() && !board.CoordsAreBlocked(_currentlyOn)) Fall(seconds, board);
    // Compared with the end of the last update, so a fall that was ordered in between is noticed
    // here. Coming to a block counts as settling, and going on from there as a new start.
    const TileTransformMode before = std::exchange(_previousMode, _mode);
    if (before != TileTransformMode::FreeFall && _mode == TileTransformMode::FreeFall)
        return TileTransformUpdateResult::JustStartedFreeFall;
    if (before == TileTransformMode::FreeFall && _mode != TileTransformMode::FreeFall)
        return TileTransformUpdateResult::Settle;
    return TileTransformUpdateResult::None;
}

// A cell counts as free as soon as its tile has set off, and that one may be much slower than this one.
TileMotionController::Step TileMotionController::KeptBehind(float seconds, const TileTickPlayer& board) {
    const Step whole = NextStep(seconds, board);
    const TileMotionController* ahead = whole.teleports ? nullptr : board.TileAhead(*this, whole.position);
    if (!ahead) return whole;
    Step kept{_position, _currentlyOn};
    float taken = 0;
    // Halves its way to the longest time that keeps clear, in five tries from 1/2 down to 1/32 of
    // the step. If there is room for 0.7 of it, 1/2, 1/8 and 1/16 are taken, 1/4 and 1/32 are not,
    // and 0.6875 remains. If no try fits, the tile stays where it is.
    for (float more = seconds / 2; more > seconds / 50; more /= 2) {
        const Step tried = NextStep(taken + more, board);
        if (board.TileAhead(*this, tried.position)) continue;
        kept = tried;
        taken += more;
    }
    _acceleratingTime = std::min(_acceleratingTime, ahead->_acceleratingTime);
    return kept;
}

void TileMotionController::Fall(float seconds, TileTickPlayer& board) {
    const Step step = KeptBehind(seconds, board);
    if (step.position == _position && step.cell == _currentlyOn && _position != ToPoint(_settleTarget)) return;
    // Height alone does not tell that it has arrived: before a teleport the tile may already be
    // lower than its target.
    if (step.position.y <= static_cast<float>(_settleTarget.Y) && _teleportationsLeft == 0 &&
        (step.cell == _currentlyOn || board.TryMoveTo(_tileId, step.cell))) {
        board.RemoveFutureTargetLock(_settleTarget, _tileId);
        SetPosAndFreeze(_settleTarget);
        return;
    }
    if (step.cell == _currentlyOn) return Go(step, seconds, board);
    // Two tiles that wait for each other's cells would do so for ever.
    const bool mayEnter = !board.Occupied(step.cell) || board.IsWaitingForCoords(step.cell, _currentlyOn);
    // Asked last, because a yes takes the tile off the cell's queue. A no changes nothing, so
    // asking again after the check above is harmless.
    if (mayEnter && board.TryMoveTo(_tileId, step.cell)) return Go(step, seconds, board);
    Block(step.cell, board);
}

void TileMotionController::Go(const Step& step, float seconds, TileTickPlayer& board) {
    board.NoteMove();
    // Must come before _currentlyOn changes, as the wait is noted under the old cell.
    board.RemoveFromWaitingCoords(_currentlyOn);
    _verticalSpeed = SpeedAfter(seconds);
    if (step.teleports) board.OnTeleported(_tileId, _currentlyOn, step.cell, -_verticalSpeed);
    _position = step.position;
    if (_position.y + 0.5f <= _showsBelow) _showsBelow = NoHeight;
    _currentlyOn = step.cell;
    _mode = TileTransformMode::FreeFall;
    if (!step.teleports) return;
    _position.y += 1;
    // The upper edge of the exit. For an exit at height 4 the tile starts at 5 and shows below
    // 4.5; once it is down at 4, it shows wholly.
    _showsBelow = _position.y - 0.5f;
    _teleportationsLeft--;
    ResetVelocity();
    // On a round trip it may have fallen through the exit's cell before.
    const auto comesOutAt = [&](size_t i) { return _path[i] == step.cell && board.IsTeleport(_path[i - 1], _path[i]); };
    while (++_checkpoint < _path.size() && !comesOutAt(_checkpoint)) {
    }
}

void TileMotionController::Block(Coords cell, TileTickPlayer& board) {
    _position = ToPoint(_currentlyOn);
    board.AddToWaitingCoords(_currentlyOn, cell);
    // Behind one that is on its way it only slows down to that one's speed.
    if (const float speed = board.SpeedOfTileOn(cell); speed < 0) {
        // Behind a tile at -3, one at -8 goes on at -3. The mode stays as it is, so a falling tile
        // does not settle between the two.
        _verticalSpeed = std::max(_verticalSpeed, speed);
    } else if (_mode != TileTransformMode::Blocked) {
        ResetVelocity();
        _mode = TileTransformMode::Blocked;
    }
}

// Adds to the time spent falling, so it may be called just once for each step that is really made.
float TileMotionController::SpeedAfter(float seconds) {
    const auto& falling = M3Settings::Get().TileFallingSettings;
    _acceleratingTime += seconds;
    const float share = engine::Clamp01(_acceleratingTime / falling.TimeToReachMaxSpeed);
    return engine::Lerp(falling.StartFallingSpeed, falling.MaxFallingSpeed,
                        engine::Clamp01(falling.StartToMaxSpeedCurve.AtShare(share)));
}

// Where it would be after that time, and which cell it would be in or on the way to.
TileMotionController::Step TileMotionController::NextStep(float seconds, const TileTickPlayer& board) const {
    float remaining = -_verticalSpeed * seconds;
    Vec2 position = _position;
    size_t from = _checkpoint;
    while (from < _path.size() && _path[from] != _currentlyOn) from++;
    if (from == _path.size()) from = 0;
    for (size_t i = from; i < _path.size(); i++) {
        const Vec2 point = ToPoint(_path[i]);
        if (point.y > position.y) continue;
        const Vec2 way = point - position;
        const float distance = way.Length();
        // The cell is the one ahead, not the one it is leaving. From height 5, with 0.4 to go and
        // the next cell at 4, the result is 4.6 and the cell at 4. The distance is above 0 here,
        // as what remains is not negative.
        if (remaining < distance) return {position + way * (remaining / distance), _path[i]};
        position = point;
        remaining -= distance;
        if (remaining <= 0 || i + 1 == _path.size()) return {point, _path[i]};
        if (_teleportationsLeft > 0 && board.IsTeleport(_path[i], _path[i + 1]))
            return {ToPoint(_path[i + 1]), _path[i + 1], true};
    }
    // Reached when all the points that are left lie above the tile.
    return {ToPoint(_path.back()), _path.back()};
}

}  // namespace Zelk
