#pragma once

#include "engine/ui/CanvasPart.h"

namespace Zelk {

// A line with round ends through points of its rectangle's space, whole or in dashes. It takes no touches.
class UILineRenderer : public engine::Graphic {
public:
    DESCRIBED;
    std::vector<engine::Vec2> Points;
    float LineThickness = 12;
    bool LineList = false;                // the points are drawn in pairs, each pair on its own
    float DashLength = 0, GapLength = 0;  // along the whole line; without a gap it is solid
    float Shown = 1;                      // the share of its length that is drawn, from the first point on

    float Length() const;
    // Enough points for a round line that passes through all of those.
    static std::vector<engine::Vec2> Smooth(const std::vector<engine::Vec2>& through, int piecesBetween = 8);

    bool Catches(engine::Vec2) const override { return false; }

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;

private:
    void DrawPiece(engine::Renderer& renderer, engine::Vec2 from, engine::Vec2 to,
                   const engine::DrawStyle& style) const;

    engine::Asset<engine::Sprite> _pen{"line_pen"};  // a disc, sliced in its middle
};

}  // namespace Zelk
