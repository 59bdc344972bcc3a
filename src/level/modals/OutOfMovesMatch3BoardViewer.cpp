/*
 * Darkens the screen around the board and the goals with five pieces that move as two scrims.
 * ShowScrims converts the lit area to local coordinates and slides the pieces in; HideScrims
 * slides them out again. Both go through SlideTo, which calls LayOut with a changing distance, and
 * LayOut places the pieces from _lit and that distance alone.
 */
#include "level/modals/OutOfMovesMatch3BoardViewer.h"

#include "engine/ui/Canvas.h"

#include <algorithm>

namespace Zelk {

using engine::Tween;
using engine::Vec2;

DESCRIBE(OutOfMovesMatch3BoardViewer, BASE(engine::Component), FIELD(_lower), FIELD(_leftOfGoals), FIELD(_rightOfGoals),
         FIELD(_aboveGoals), FIELD(_belowGoals), FIELD(_yOffset), FIELD(_originDistance), FIELD(_showDuration),
         FIELD(_hideDuration));

void OutOfMovesMatch3BoardViewer::ShowScrims(const BoardAndGoals& onScreen) {
    engine::Canvas::Layout();
    const auto local = [this](Vec2 screen) { return engine::Canvas::LocalPoint(Owner(), screen); };
    const Vec2 rim{10, 10};  // of the goals' picture, which is clear
    // Goals 100 wide leave 80 in the light, as the rim goes off on both sides.
    const Vec2 from = local({onScreen.goals.x, onScreen.goals.y}) + rim, to = local(onScreen.goals.Max()) - rim;
    _lit = {.boardBottom = local({0, onScreen.boardBottom}).y,
            .boardTop = local({0, onScreen.boardTop}).y,
            .goals = {from.x, from.y, to.x - from.x, to.y - from.y}};
    // Each showing starts from far out, wherever an earlier slide has stopped.
    LayOut(_originDistance);
    SlideTo(_yOffset, _showDuration, engine::Ease::OutSine);
}

Tween OutOfMovesMatch3BoardViewer::HideScrims() {
    return SlideTo(_originDistance, _hideDuration, engine::Ease::InSine);
}

Tween OutOfMovesMatch3BoardViewer::SlideTo(float distance, float seconds, engine::Ease ease) {
    // Two slides at once would both move the pieces. The new one starts from the current
    // _distance, so turning back halfway does not jump.
    _slide.Kill();
    _slide = Tween::Value(this, _distance, distance, seconds, [this](float now) { LayOut(now); });
    return _slide.SetEase(ease);
}

void OutOfMovesMatch3BoardViewer::LayOut(float distance) {
    _distance = distance;
    const auto cover = [](engine::RectTransform& piece, Vec2 from, Vec2 to) {
        // An end below its start is raised to it: the piece becomes empty instead of turning
        // inside out.
        piece.SetOffsets(from, {std::max(from.x, to.x), std::max(from.y, to.y)});
    };
    const engine::Rect all = Owner().Rect()->Rect(), goals = _lit.goals;
    cover(*_lower, {all.x, all.y}, {all.Max().x, _lit.boardBottom - distance});

    const float edge = _lit.boardTop + distance;
    cover(*_leftOfGoals, {all.x, edge}, {goals.x, all.Max().y});
    cover(*_rightOfGoals, {goals.Max().x, edge}, all.Max());
    // With goals from 800 to 900 and the edge at 950, this piece starts at 950 and the one below
    // the goals is empty. At 700 it starts at 900, and the other covers 700 to 800.
    cover(*_aboveGoals, {goals.x, std::max(edge, goals.Max().y)}, {goals.Max().x, all.Max().y});
    cover(*_belowGoals, {goals.x, edge}, {goals.Max().x, goals.y});
}

}  // namespace Zelk
