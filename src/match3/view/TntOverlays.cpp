#include "match3/view/TntOverlays.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match3/view/TileView.h"

namespace Zelk {

using engine::SceneObject;
using engine::Vec2;

static Vec2 MiddleOf(const Cell& cell) {
    const Vec2 size{static_cast<float>(std::max<int>(cell.SizeX, 1)), static_cast<float>(std::max<int>(cell.SizeY, 1))};
    return TileMotionController::ToPoint(cell.Coords()) + size / 2;
}

static void ShowCount(SceneObject& view, int count) {
    if (SceneObject* label = view.Find("Count")) label->GetComponent<engine::Label>()->text = std::to_string(count);
}

void TntOverlays::SetGrid(const Grid* grid) {
    for (const Overlay& overlay : _overlays)
        if (overlay.view) overlay.view->Destroy();
    _overlays.clear();
    _grid = grid;
    if (!_grid || !_layer || !engine::Assets::IsOpen()) return;
    const engine::Asset<engine::Template> look("board/Tnt");
    if (!look.IsFound()) return;
    for (const Cell& cell : _grid->Cells()) {
        if (!cell.Is(CellState::Tnt) || cell.SizeX < 1) continue;
        SceneObject& view = look->Instantiate(_layer.Get());
        view.Rect()->SetAnchors({{0, 0}, {0, 0}});
        view.Rect()->SetSize({cell.SizeX * TileView::Side, cell.SizeY * TileView::Side});
        view.SetLocalPosition({MiddleOf(cell) * TileView::Side});
        SceneObject* what = view.Find("What");
        if (what && cell.TntTarget == TntTargetType::Simple && cell.TntKind > TileKinds::None)
            what->GetComponent<engine::Image>()->sprite =
                engine::Asset<engine::Sprite>(TileView::PictureOf(cell.TntKind));
        ShowCount(view, cell.TntCount);
        _overlays.push_back({cell.Coords(), cell.TntCount, &view});
    }
}

void TntOverlays::Update() {
    if (!_grid) return;
    std::erase_if(_overlays, [this](Overlay& overlay) {
        const Cell* cell = _grid->GetCell(overlay.cell);
        if (!overlay.view || !cell) return true;
        if (!cell->Is(CellState::Tnt) || cell->TntCount < 1) {
            const Vec2 place = Vec2{overlay.view->LocalPosition().x, overlay.view->LocalPosition().y} / TileView::Side;
            _fx.Spawn(FxType::TntDestroy, place - Vec2{0.5f, 0.5f});
            overlay.view->Destroy();
            return true;
        }
        if (cell->TntCount == overlay.count) return false;
        overlay.count = cell->TntCount;
        ShowCount(*overlay.view, overlay.count);
        engine::Tween::KillAll(*overlay.view, true);
        engine::Tween::PunchScale(*overlay.view, {0.1f, 0.1f, 0}, 0.25f, 6);
        return false;
    });
}

}  // namespace Zelk
