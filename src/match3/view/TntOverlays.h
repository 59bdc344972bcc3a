#pragma once

#include "engine/assets/Assets.h"
#include "match3/rules/Grid.h"
#include "match3/view/FxRenderer.h"

namespace Zelk {

// The crates of TNT on a board, with what they still want. They follow the board by themselves and go up when it says
// so.
class TntOverlays {
public:
    TntOverlays(engine::SceneObject& layer, FxRenderer& fx) : _layer(&layer), _fx(fx) {}

    void SetGrid(const Grid* grid);
    void Update();

private:
    struct Overlay {
        SmallCoords cell;
        int count;
        base::Ref<engine::SceneObject> view;
    };

    base::Ref<engine::SceneObject> _layer;
    FxRenderer& _fx;
    const Grid* _grid = nullptr;
    std::vector<Overlay> _overlays;
};

}  // namespace Zelk
