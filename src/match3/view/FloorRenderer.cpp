#include "match3/view/FloorRenderer.h"

#include "match3/view/TileView.h"

namespace Zelk {

using engine::Asset;
using engine::Matrix;
using engine::Sprite;
using engine::Vec2;

DESCRIBE(FloorRenderer, BASE(engine::Graphic), FIELD(overTiles), FIELD(revealed));

// What a cell has beneath its tile, or over it.
struct CellLook {
    CellState state;
    bool isOver;
    const char* sprite;
    const char* colour = nullptr;
    float size = 1;
};
static constexpr CellLook Looks[] = {
    {CellState::Water, false, "cell_light", "lagoon-light"},
    {CellState::Petal, false, "grass_1", "rose"},
    {CellState::TeleportStart, false, "fx_ring", nullptr, 0.95f},
    {CellState::TeleportEnd, false, "fx_ring", nullptr, 0.95f},
    {CellState::FlagEnd, false, "glyph_check", "leaf-light", 0.8f},
    {CellState::Ivy, true, "ivy"},
};

struct FloorRenderer::Art {
    Asset<Sprite> side{"board_side"}, outer{"board_corner_outer"}, inner{"board_corner_inner"};
    Asset<Sprite> floors[2] = {Asset<Sprite>("cell_dark"), Asset<Sprite>("cell_light")};
    Asset<Sprite> grass[2] = {Asset<Sprite>("grass_1"), Asset<Sprite>("grass_2")};
    Asset<Sprite> exit{"board_exit"}, mug{"mug"}, selection{"cell_selected"};
    std::vector<Asset<Sprite>> looks;

    Art() {
        for (const CellLook& look : Looks) looks.emplace_back(look.sprite);
    }
};

// Puts pictures onto the board, turned by quarters.
struct FloorRenderer::Brush {
    engine::Renderer& renderer;
    const Matrix& world;
    engine::DrawStyle style;
    float size = 1;

    Brush Tinted(const std::optional<engine::Color>& colour, float scale) const {
        Brush tinted = *this;
        if (colour) tinted.style.color = *colour;
        tinted.size = scale;
        return tinted;
    }
    void Put(const Asset<Sprite>& sprite, Vec2 cells, int quarters = 0) const {
        if (!sprite.Get()) return;
        const Matrix place = Matrix::Transform({cells * TileView::Side},
                                               engine::Quaternion::Euler({0, 0, -90.0f * quarters}), {size, size, 1});
        renderer.Draw(*sprite, world * place, style);
    }
};

static Vec2 Middle(Coords cell) { return {static_cast<float>(cell.X) + 0.5f, static_cast<float>(cell.Y) + 0.5f}; }

// The sides and corners of a cell in turn: up and upper left, right and upper right, down and lower right, left and
// lower left.
static constexpr Coords Sides[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};

void FloorRenderer::DrawFrame(Brush& brush) const {
    constexpr float thick = 26 / TileView::Side, bend = 46 / TileView::Side;
    const auto has = [this](Coords cell) { return _grid->Contains(cell); };
    for (const Cell& cell : _grid->Cells()) {
        for (int turn = 0; turn < 4; turn++) {
            const Coords up = Sides[turn], left = Sides[(turn + 3) % 4];
            const Vec2 upward{float(up.X), float(up.Y)}, leftward{float(left.X), float(left.Y)};
            const Vec2 middle = Middle(cell.Coords());
            const bool isOpen = !has(cell.Coords() + up);
            if (isOpen) brush.Put(_art->side, middle + upward * (0.5f + thick / 2), turn);
            if (isOpen && !has(cell.Coords() + left) && !has(cell.Coords() + up + left))
                brush.Put(_art->outer, middle + (upward + leftward) * (0.5f + thick / 2), turn);
        }
    }
    for (int y = -1; y <= _grid->Height; y++)
        for (int x = -1; x <= _grid->Width; x++)
            for (int turn = 0; turn < 4; turn++) {
                const Coords cell(x, y), up = Sides[turn], left = Sides[(turn + 3) % 4];
                if (has(cell) || !has(cell + up) || !has(cell + left)) continue;
                const Vec2 corner{float(up.X + left.X), float(up.Y + left.Y)};
                brush.Put(_art->inner, Middle(cell) + corner * (0.5f - bend / 2), turn);
            }
}

void FloorRenderer::DrawCell(Brush& brush, const Cell& cell) const {
    const Vec2 middle = Middle(cell.Coords());
    brush.Put(_art->floors[(cell.Coords().X + cell.Coords().Y) & 1], middle);
    if (cell.IsBackState() && cell.BackgroundCount > 0)
        brush.Put(_art->grass[std::min<int>(cell.BackgroundCount, 2) - 1], middle);
    if (cell.Coords() == selected) brush.Put(_art->selection, middle);
    DrawLooks(brush, cell);
    // Items leave the board here.
    if (cell.Is(CellState::Despawner)) brush.Put(_art->exit, middle - Vec2{0, 0.82f});
}

void FloorRenderer::DrawLooks(Brush& brush, const Cell& cell) const {
    for (size_t i = 0; i < std::size(Looks); i++) {
        const CellLook& look = Looks[i];
        if (look.isOver != overTiles || !cell.Is(look.state)) continue;
        std::optional<engine::Color> colour;
        if (look.colour) colour = engine::Color::Parse(look.colour);
        // Both ends of a teleport have one colour.
        if (cell.IsAnyOf(CellState::TeleportStart | CellState::TeleportEnd) && !look.colour && !look.isOver)
            colour = engine::Color::FromHsv(0.13f + 0.31f * static_cast<float>(cell.Teleport.ColorId), 0.6f, 1);
        brush.Tinted(colour, look.size).Put(_art->looks[i], Middle(cell.Coords()));
    }
}

// Walls lie over the tiles, on the lines between the cells.
void FloorRenderer::DrawWalls(Brush& brush, const Cell& cell) const {
    static constexpr CardinalDirections directions[] = {CardinalDirections::N, CardinalDirections::E,
                                                        CardinalDirections::S, CardinalDirections::W};
    for (int turn = 0; turn < 4; turn++) {
        const Vec2 side{static_cast<float>(Sides[turn].X), static_cast<float>(Sides[turn].Y)};
        const int hits = cell.Is(CellState::DestructibleWall) ? cell.DestructibleWalls.GetCount(directions[turn]) : 0;
        if (HasAny(cell.Walls, directions[turn])) {
            brush.Put(_art->side, Middle(cell.Coords()) + side * 0.5f, turn);
        } else if (hits > 0) {
            // Paler with each hit.
            Brush stone = brush;
            stone.style.grey = 1;
            stone.style.opacity *= 0.4f + 0.2f * static_cast<float>(std::min(hits, 3));
            stone.Put(_art->side, Middle(cell.Coords()) + side * 0.5f, turn);
        }
    }
}

void FloorRenderer::DrawShade(const Brush& brush) const {
    engine::DrawStyle shade = brush.style;
    shade.color = {0.1f, 0.12f, 0.3f, 0.55f * dim};
    for (const Cell& cell : _grid->Cells()) {
        if (lit.Contains(cell.Coords())) continue;
        const Vec2 corner = TileMotionController::ToPoint(cell.Coords()) * TileView::Side;
        brush.renderer.DrawRect({corner.x, corner.y, TileView::Side, TileView::Side}, brush.world, shade);
    }
}

void FloorRenderer::Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) {
    if (!_grid || revealed <= 0) return;
    if (!_art) _art = std::make_shared<Art>();
    Brush brush{*pass.renderer, Owner().ToWorld(), style};
    if (overTiles) {
        brush.style.opacity *= engine::Clamp01(revealed * 2 - 1);
        for (const Cell& cell : _grid->Cells()) {
            DrawLooks(brush, cell);
            if (cell.ShelfMugCount > 0) brush.Put(_art->mug, Middle(cell.Coords()));
            if (cell.IsAnyOf(CellState::Wall | CellState::DestructibleWall)) DrawWalls(brush, cell);
        }
        if (dim > 0) DrawShade(brush);
        return;
    }
    brush.style.opacity *= std::min(revealed * 2, 1.0f);
    DrawFrame(brush);
    const Vec2 middle{static_cast<float>(_grid->Width) / 2, static_cast<float>(_grid->Height) / 2};
    const float reach = middle.Length() + 1;
    for (const Cell& cell : _grid->Cells()) {
        brush.style.opacity = 1;
        brush.size = 1;
        if (revealed < 1) {
            const float share =
                engine::Clamp01((revealed * (reach + 3) - (Middle(cell.Coords()) - middle).Length()) / 3);
            brush.style.opacity = style.opacity * share;
            brush.size = 0.5f + 0.5f * share;
        }
        DrawCell(brush, cell);
    }
}

}  // namespace Zelk
