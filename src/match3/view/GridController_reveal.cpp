#include "base/Clock.h"
#include "engine/motion/Tween.h"
#include "match3/view/GridController.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Vec2;

namespace {

constexpr float FloorTime = 0.45f, RowDelay = 0.055f, ColumnDelay = 0.012f;
constexpr float Gravity = 70;  // cells a second, every second

struct Falling {
    base::Ref<TileView> view;
    Coords cell;
    float top;  // the highest cell of its column
    float begins;
};

}  // namespace

base::Async<> GridController::RevealGrid() {
    if (!_grid) co_return;
    float tops[Grid::MaxDimensionX] = {};
    for (const Cell& cell : _grid->Cells())
        tops[cell.Coords().X] = std::max(tops[cell.Coords().X], static_cast<float>(cell.Coords().Y));
    std::vector<Falling> falling;
    for (const Cell& cell : _grid->Cells()) {
        TileView* view = _tiles->GetTileViewByCoord(*_grid, cell.Coords());
        if (!view) continue;
        const Coords at = cell.Coords();
        const float top = tops[at.X];
        const float delay = RowDelay * static_cast<float>(at.Y) + ColumnDelay * static_cast<float>(at.X);
        falling.push_back({view, at, top, FloorTime / 2 + delay});
        view->Motion.Reveal({static_cast<float>(at.X), top + 1}, top + 0.5f);
    }
    AudioProxy::PlaySound("BoardRevealStart");
    engine::Tween::Value(this, 0.0f, 1.0f, FloorTime, [this](float share) {
        _floor->revealed = _overlay->revealed = share;
    }).SetEase(engine::Ease::OutQuad);

    float time = 0;
    int rows = 0;
    while (!falling.empty()) {
        co_await base::NextFrame();
        time += base::Clock::Delta();
        if (time > FloorTime / 2 + RowDelay * static_cast<float>(rows) && rows < _grid->Height) {
            AudioProxy::PlaySound("TileRowRevealSpawn");
            rows++;
        }
        std::erase_if(falling, [&](const Falling& tile) {
            if (!tile.view || tile.view->Motion.Mode() != TileTransformMode::ZeroGravity) return true;
            const float fallen = std::max(time - tile.begins, 0.0f);
            const Vec2 place{static_cast<float>(tile.cell.X), tile.top + 1 - Gravity * fallen * fallen / 2};
            if (place.y > static_cast<float>(tile.cell.Y)) {
                tile.view->Motion.SetPosition(place);
                return false;
            }
            tile.view->Motion.SetPosAndFreeze(tile.cell);
            tile.view->OnSettle(Gravity * fallen * 0.5f);
            return true;
        });
    }
    AudioProxy::PlaySound("BoardRevealTileSettle");
}

}  // namespace Zelk
