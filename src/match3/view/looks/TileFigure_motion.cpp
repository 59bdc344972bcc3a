/*
 * Advances the clips that play, gathers their moves into poses and turns these into matrices, from
 * the root of the figure down to each part. Update keeps the order: turn, perhaps fidget, add the
 * time, pose, fire cues, drop what has ended. Draw changes nothing and shows what the last Pose
 * left behind.
 */
#include "base/Random.h"
#include "match3/view/TileView.h"
#include "match3/view/looks/TileFigure.h"

#include <algorithm>
#include <cmath>

// From the clips that play to where each piece is drawn.
namespace Zelk {

using engine::Matrix;
using engine::Vec2;

// Scales first, then turns, then moves: with a scale of 2 and 90 degrees, (1, 0) lands at place +
// (0, 2).
static Matrix Placed(Vec2 place, float degrees, Vec2 scale) {
    const float cos = degrees == 0 ? 1 : std::cos(engine::Radians(degrees));
    const float sin = degrees == 0 ? 0 : std::sin(engine::Radians(degrees));
    return {
        {cos * scale.x, sin * scale.x, 0, 0, -sin * scale.y, cos * scale.y, 0, 0, 0, 0, 1, 0, place.x, place.y, 0, 1}};
}

void TileFigure::Update(float seconds, std::optional<float> heading, std::vector<FiredCue>& fired) {
    constexpr float turning = 20;  // the share of what is left of a turn, a second
    // The short way round: from 350 to 10 it is 20 degrees, not -340.
    const float turn = std::remainder(heading.value_or(_wantedHeading) - _heading, 360.0f);
    // With 90 degrees left, a frame of 0.02 seconds turns by 0.4 of them, 36. From 0.05 seconds
    // on, the whole turn is made at once. The last half degree is taken in one step, since shares
    // alone would never bring the turn to 0.
    _heading += std::abs(turn) < 0.5f ? turn : turn * std::min(turning * seconds, 1.0f);
    Fidget(seconds);
    // The matrices of the last frame still hold. Fidget has to come before this, as it may start a
    // clip.
    if (_isPosed && _playing.empty() && !_idle && turn == 0) return;

    _idleAge += seconds;
    for (Playing& playing : _playing) playing.age += seconds;
    Pose();
    // After Pose, because the place of a cue is read from the matrices of this frame, and before
    // the ended clips go, so that a cue at the very end still fires.
    for (Playing& playing : _playing) FireCues(playing, fired);
    // What has ended is undone in the next frame.
    _isPosed = std::erase_if(_playing, [](const Playing& playing) { return playing.age >= playing.length; }) == 0;
}

void TileFigure::Fidget(float seconds) {
    // The time runs down only while no clip plays.
    if (_look->Fidgets.empty() || !_playing.empty() || (_untilFidget -= seconds) > 0) return;
    base::Random& random = base::Random::Shared();
    _untilFidget = random.Range(2.0f, 5.0f);
    const std::string* chosen = nullptr;
    float weights = 0;
    for (const std::string& name : _look->Fidgets) {
        const TileClip* clip = FindClip(name);
        // Picks by weight in one pass: of weights 1 and 3, the first is taken for certain, then
        // the second replaces it with a chance of 3/4, which leaves the first 1/4.
        if (clip && clip->Weight > 0 && random.Chance(clip->Weight / (weights += clip->Weight))) chosen = &name;
    }
    if (chosen) Play(*chosen);
}

void TileFigure::FireCues(Playing& playing, std::vector<FiredCue>& fired) const {
    const std::vector<TileCue>& cues = playing.clip->Cues;
    const Part* part = playing.part == Whole ? nullptr : &_parts[playing.part];
    // Stops at the first cue that is not due, so cues have to be in order of time. A long frame
    // fires several; nextCue keeps any from firing twice.
    for (; playing.nextCue < cues.size() && cues[playing.nextCue].At <= playing.age; playing.nextCue++) {
        const Vec2 place = (part ? part->matrix : _root).Point({}).Xy() / TileView::Side;
        fired.push_back({cues[playing.nextCue], place, part ? part->colour : _colour});
    }
}

// Without one that plays it is the idle, which goes round, and in which each copy is a little ahead of the last.
void TileFigure::Apply(const TileClip& clip, float time, const Playing* playing, TileAnimator::Pose& whole) {
    constexpr float ahead = 0.53f, toGround = 0.44f;
    const TileAnimator::How how{.direction = playing ? playing->direction : Vec2{1, 0}};
    for (const auto& [name, move] : clip.Moves) {
        const auto timeOf = [&, &move = move](int copy) {
            // Copy 2 of a move of 2 seconds is, at time 3, at (3 + 1.06) mod 2 = 0.06. The lower
            // limit keeps a move without length from dividing by zero.
            return playing ? time
                           : std::fmod(time + ahead * static_cast<float>(copy), std::max(move.Duration(), 0.01f));
        };
        // A move without a name is for whatever the clip plays on: its one part, or the whole
        // figure.
        if (name.empty()) {
            const bool isOnPart = playing && playing->part != Whole;
            TileAnimator::Apply(move, timeOf(0), how, isOnPart ? _parts[playing->part].pose : whole,
                                isOnPart ? 0 : toGround * _look->Size.y);
            continue;
        }
        for (Part& part : _parts) {
            if (part.piece->Name != name) continue;
            TileAnimator::Apply(move, timeOf(part.copy), how, part.pose, 0);
            // A hidden piece shows only in frames in which a clip moves it.
            part.isDrawn |= part.isWanted && part.piece->Hidden;
        }
    }
}

Matrix TileFigure::RootMatrix(const TileAnimator::Pose& whole) const {
    const Vec2 reach = TileMotionController::ToPoint(_reach), cells{std::abs(reach.x) + 1, std::abs(reach.y) + 1};
    const float length = std::max(cells.x, cells.y);
    Vec2 middle = reach / 2;
    float scale = 1;
    if (_look->Layout == TileLayout::Fitted) {
        // The smaller ratio, so that it fits both ways: a size of two by two over three by one
        // cells gives 0.5.
        scale = std::min(cells.x / _look->Size.x, cells.y / _look->Size.y);
    } else if (_look->Layout == TileLayout::Vehicle) {
        // A vehicle is made smaller for a short tile but never larger.
        scale = std::min(length / _look->Size.x, 1.0f);
        // Its middle goes round the tile's own cell: three cells long, it lies one cell away in
        // the direction of the heading.
        middle = Vec2{(length - 1) / 2, 0}.Rotated(_heading);
    } else if (_look->Layout == TileLayout::Bar) {
        // A bar stays at its own cell, from which its copies are counted.
        middle = {};
    }
    return Placed((middle + whole.offset.Rotated(_heading) * scale) * TileView::Side, _heading + whole.angle,
                  whole.scale * scale);
}

void TileFigure::Pose() {
    TileAnimator::Pose whole;
    for (Part& part : _parts) {
        // Clips add to what is there, so every pose starts afresh.
        part.pose = {};
        part.isDrawn = part.isWanted && !part.piece->Hidden;
    }
    if (_idle) Apply(*_idle, _idleAge, nullptr, whole);
    bool isLeaving = false;
    _isInSight = true;
    for (const Playing& playing : _playing) {
        const bool hasBegun = playing.age >= 0;
        // This overrules what the tile wants: a leaving part still shows while its clip plays, and
        // an entering one waits for its delay.
        if (playing.part != Whole) _parts[playing.part].isDrawn = hasBegun;
        if (playing.part == Whole && !hasBegun && playing.name == "Appear") _isInSight = false;
        isLeaving |= playing.part == Whole && playing.age < playing.length;
        if (hasBegun) Apply(*playing.clip, playing.age, &playing, whole);
    }
    // Counts from the very frame in which the exit ends, so the figure does not flash up at rest.
    if (_movesOut && !isLeaving) _isInSight = false;

    _root = RootMatrix(whole);
    // In order of the list, so a parent has its matrix and its combined alpha and flash before a
    // child reads them.
    for (Part& part : _parts) {
        const TilePiece& piece = *part.piece;
        const Part* parent = part.parent == Whole ? nullptr : &_parts[part.parent];
        const TileAnimator::Pose& above = parent ? parent->pose : whole;
        part.isDrawn = part.isDrawn && (!parent || parent->isDrawn);
        part.pose.alpha *= above.alpha;
        part.pose.flash += above.flash;
        if (!part.isDrawn) continue;
        const float angle = piece.Angle + piece.AngleStep * static_cast<float>(part.copy) + part.pose.angle -
                            (piece.Upright ? _heading : 0);
        const Vec2 scale = part.pose.scale * piece.Scale;
        // Keeps the pivot in place: with the pivot at 10 and a pose scale of 2 the shift is 10 -
        // 20 = -10, and the point that went to 20 is back at 10.
        const Vec2 pivoted = piece.Pivot * piece.Scale - (piece.Pivot * scale).Rotated(angle);
        part.matrix = (parent ? parent->matrix : _root) *
                      Placed(part.place + part.pose.offset * TileView::Side + pivoted, angle, scale);
    }
}

void TileFigure::Draw(engine::Renderer& renderer, const Matrix& world, const engine::DrawStyle& given,
                      bool behind) const {
    if (!_isInSight) return;
    for (const Part& part : _parts) {
        const engine::Sprite* sprite = part.isDrawn && part.piece->Behind == behind ? part.sprite.Get() : nullptr;
        if (!sprite || part.pose.alpha <= 0) continue;
        const Matrix place = world * part.matrix;
        const auto draw = [&](const engine::DrawStyle& style) {
            // Such a piece is stretched over all cells of the tile instead of keeping the size of
            // its sprite.
            if (!part.piece->Covers) return renderer.Draw(*sprite, place, style);
            const Vec2 cells = TileMotionController::ToPoint({std::abs(_reach.X) + 1, std::abs(_reach.Y) + 1});
            renderer.DrawSliced(*sprite, engine::Rect::Centred({}, cells * TileView::Side), place, style);
        };
        engine::DrawStyle style = given;
        style.color = style.color * part.piece->Tint;
        style.opacity *= part.pose.alpha;
        draw(style);
        if (part.pose.flash <= 0) continue;
        style.blend = engine::Blend::Additive;
        // The flash is a second drawing that adds light over the first. Flashes of a part and
        // those above it are summed, hence the limit.
        style.opacity *= std::min(part.pose.flash, 1.0f);
        draw(style);
    }
}

}  // namespace Zelk
