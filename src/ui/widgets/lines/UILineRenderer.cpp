/*
 * Draws a row of points as stretched copies of one pen sprite. Draw walks from point to point,
 * keeps count of how far it has come along the whole line, and cuts each stretch into the dashes
 * that fall on it; DrawPiece lays the pen over one such cut. A solid line takes the same path as a
 * single dash of full length.
 */
#include "ui/widgets/lines/UILineRenderer.h"

namespace Zelk {

using engine::Vec2;

DESCRIBE(UILineRenderer, BASE(engine::Graphic), FIELD(Points), FIELD(LineThickness), FIELD(LineList), FIELD(DashLength),
         FIELD(GapLength), FIELD(Shown), FIELD(_pen));

float UILineRenderer::Length() const {
    float length = 0;
    for (size_t i = 1; i < Points.size(); i++) length += (Points[i] - Points[i - 1]).Length();
    return length;
}

// A Catmull-Rom spline.
std::vector<Vec2> UILineRenderer::Smooth(const std::vector<Vec2>& through, int piecesBetween) {
    if (through.size() < 3) return through;
    std::vector<Vec2> points;
    for (size_t i = 0; i + 1 < through.size(); i++) {
        // At either end of the line the missing neighbour is replaced by the end point itself.
        const Vec2 before = through[i == 0 ? 0 : i - 1], from = through[i], to = through[i + 1];
        const Vec2 after = through[std::min(i + 2, through.size() - 1)];
        // t stays below 1, so a joint is not added twice, and the last point follows after the
        // loops: four points with 8 pieces give 3 * 8 + 1 = 25.
        for (int piece = 0; piece < piecesBetween; piece++) {
            const float t = float(piece) / float(piecesBetween);
            const Vec2 square = before * 2 - from * 5 + to * 4 - after, cube = (from - to) * 3 + after - before;
            points.push_back(from + ((to - before) + (square + cube * t) * t) * (t / 2));
        }
    }
    points.push_back(through.back());
    return points;
}

void UILineRenderer::Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) {
    const float end = Length() * engine::Clamp01(Shown);
    const bool isDashed = GapLength > 0;
    // The lower bound of 1 limits how many dashes there can be. If nothing is shown, period may be
    // 0, but then the loop below does not run and nothing is divided by it.
    const float period = isDashed ? std::max(1.0f, DashLength + GapLength) : end, dash = isDashed ? DashLength : end;
    float start = 0;  // of this stretch, along the whole line
    for (size_t i = 1; i < Points.size() && start < end; i++) {
        const Vec2 from = Points[i - 1], direction = (Points[i] - from).Normalized();
        const float length = (Points[i] - from).Length(), stop = std::min(start + length, end);
        // Stretches with an even number join two pairs. They are not drawn, yet their length still
        // counts.
        const bool isLeftOut = LineList && i % 2 == 0;
        // With dashes of 20 and gaps of 10, a stretch from 55 to 100 begins at number 1, whose
        // dash (30 to 50) is already over and skipped. It draws 60 to 80 and 90 to 100, and the
        // next stretch goes on to 110.
        for (int number = int(start / period); !isLeftOut && float(number) * period < stop; number++) {
            const float first = std::max(start, float(number) * period),
                        last = std::min(stop, float(number) * period + dash);
            if (first > last) continue;
            DrawPiece(*pass.renderer, from + direction * (first - start), from + direction * (last - start), style);
        }
        start += length;
    }
}

void UILineRenderer::DrawPiece(engine::Renderer& renderer, Vec2 from, Vec2 to, const engine::DrawStyle& style) const {
    const engine::Sprite* pen = _pen.Get();
    if (!pen) return;
    // A piece without length has no direction; pointed right, it becomes a dot.
    const Vec2 way = to - from, along = way.LengthSquared() > 0 ? way.Normalized() : Vec2{1, 0};
    const engine::Matrix place{{along.x, along.y, 0, 0, -along.y, along.x, 0, 0, 0, 0, 1, 0, from.x, from.y, 0, 1}};
    // The round ends reach half a thickness beyond the piece on both sides, so a gap shows only if
    // it is wider than the line is thick.
    const engine::Rect where{-LineThickness / 2, -LineThickness / 2, way.Length() + LineThickness, LineThickness};
    renderer.DrawSliced(*pen, where, Owner().ToWorld() * place, style, LineThickness / pen->size.y);
}

}  // namespace Zelk
