#pragma once

#include "engine/ui/CanvasPart.h"

namespace Zelk {

// All the bolts of a board: jagged light that reaches out from one place to another, crackles there and fades.
class LightningBoltEffect : public engine::Graphic {
public:
    DESCRIBED;
    struct Bolt {
        engine::Vec2 from, to;  // cells
        engine::Color colour;
        float width = 0.5f;   // cells
        float reachTime = 0;  // until its tip is there
        float lifetime = 0.3f;
        float age = 0;
    };

    void Add(const Bolt& bolt) { _bolts.push_back(bolt); }
    void Update(float seconds);
    void Clear() { _bolts.clear(); }
    int Count() const { return static_cast<int>(_bolts.size()); }

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;

private:
    void DrawStrip(engine::Renderer& renderer, std::span<const engine::Vec2> points, float width,
                   const engine::DrawStyle& style) const;

    std::vector<Bolt> _bolts;
    engine::Asset<engine::Sprite> _beam;
};

}  // namespace Zelk
