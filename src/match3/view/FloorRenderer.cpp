/*
 * Draws the parts of the board that are not tiles, reading them from a state that it never changes
 * here. One class serves two layers: without `overTiles` it draws frame, ground and hint outline,
 * with it fringes, mugs, ivy, portals and walls. Draw is the entry; it loads the pictures for the
 * stage and hands down a Brush, of which each step makes a changed copy, so no colour or fade
 * leaks into the next step. Places are counted in cells until the Brush turns them into view
 * units. Movement is worked out afresh from the state's time on each draw.
 */
#include "match3/view/FloorRenderer.h"

#include "match3/view/TileView.h"

namespace Zelk {

using engine::Asset;
using engine::Matrix;
using engine::Sprite;
using engine::Vec2;
using Picture = Asset<Sprite>;

DESCRIBE(FloorRenderer, BASE(engine::Graphic), FIELD(overTiles));

// Lists stop at their last one.
template <class List>
static const auto& ClampedAt(const List& list, int index) {
    // Index 5 in a list of two gives the last entry and -1 gives the first. The list must not be
    // empty, or the upper bound would be -1, below the lower one.
    return list[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(std::size(list)) - 1))];
}

// The pictures for one stage. Draw replaces the whole set when the stage changes.
struct FloorRenderer::Art {
    int stage;
    Picture side, outer, inner;
    std::vector<Picture> floors;
    Picture grass[2] = {Picture("grass_1"), Picture("grass_2")};
    Picture stones[3] = {Picture("wall_stone_1"), Picture("wall_stone_2"), Picture("wall_stone_3")};
    Picture wall{"wall_wood"}, unseenWall{"wall_unseen"}, petals{"cell_petals"}, cracks{"cell_cracked"};
    Picture water{"cell_water"}, bank{"cell_water_bank"}, flag{"cell_flag"};
    Picture portal{"teleport"}, portalLight{"teleport_light"}, spawner{"board_spawner"}, exit{"board_exit"};
    Picture ripples{"cell_water_ripples"}, sign{"board_spawner_sign"};
    Picture blades[2] = {Picture("grass_front_1"), Picture("grass_front_2")};
    Picture strewn{"cell_petals_front"}, ivyBed{"ivy_bed"};
    Picture ivy[2] = {Picture("ivy_1"), Picture("ivy_2")};
    Picture mug{"mug"}, selection{"cell_selected"}, beam{"fx_beam"};

    explicit Art(int itsStage) : stage(itsStage) {
        const StageCellBg& set = ClampedAt(M3Settings::Get().BoardCellBackground, stage);
        side = Picture(set.EdgeFaceSprite);
        outer = Picture(set.EdgeCornerSprite);
        inner = Picture(set.EdgeRecessSprite);
        for (const std::string& name : set.CheckmateNormalSprites) floors.emplace_back(name);
        // DrawGround picks a floor by 0 or 1, so there must be two entries. Missing ones become
        // default pictures and surplus ones are dropped.
        floors.resize(2);
    }
};

// Puts pictures onto the board.
struct FloorRenderer::Brush {
    // The renderer and the matrix are held by reference, so a Brush must not outlive the Draw call
    // that made it.
    engine::Renderer& renderer;
    const Matrix& world;
    engine::DrawStyle style;
    Vec2 size{1, 1};

    Brush Tinted(const engine::Color& colour) const {
        Brush tinted = *this;
        tinted.style.color = colour;
        return tinted;
    }
    Brush Faded(float opacity) const {
        Brush faded = *this;
        // The factor is clamped before it multiplies what the brush already has. Callers rely on
        // this and pass values outside 0 to 1, such as `revealed * 2 - 1`.
        faded.style.opacity *= engine::Clamp01(opacity);
        return faded;
    }
    // Factors multiply with the size so far. The size acts on the picture only, not on the place
    // where it is put.
    Brush Scaled(float x, float y) const { return {renderer, world, style, size * Vec2{x, y}}; }
    Brush Scaled(float by) const { return Scaled(by, by); }

    // Turned clockwise by quarters.
    void Put(const Picture& sprite, Vec2 cells, float quarters = 0) const {
        if (style.opacity <= 0 || !sprite.Get()) return;
        const Vec2 place = TileView::PlaceOf(cells);
        if (quarters == 0 && size == Vec2{1, 1})
            return renderer.Draw(*sprite, world * Matrix::Translation({place}), style);
        // Fractions of a quarter work too: 0.2 turns by 18 degrees. The minus makes the turn
        // clockwise.
        const auto turn = engine::Quaternion::Euler({0, 0, -90 * quarters});
        renderer.Draw(*sprite, world * Matrix::Transform({place}, turn, {size, 1}), style);
    }
    // Takes colour and opacity from the brush but not its size, so a scaled brush still fills
    // exactly one cell.
    void Fill(Coords cell) const {
        const Vec2 middle = TileView::PlaceOf(TileMotionController::ToPoint(cell));
        renderer.DrawRect(engine::Rect::Centred(middle, {TileView::Side, TileView::Side}), world, style);
    }
};

static Vec2 PointOf(Coords cell) { return TileMotionController::ToPoint(cell); }

// The sides of a cell, clockwise from the top. Pictures are drawn for the top, and for the corner before it.
struct CellSide {
    // `before` is the way of the preceding side, so `way + before` points to the corner between
    // them: for the top, (0, 1) + (-1, 0) = (-1, 1), the upper left.
    Coords way, before;
    CardinalDirections direction;
    float quarters;
};
static constexpr CellSide Sides[] = {{{0, 1}, {-1, 0}, CardinalDirections::N, 0},
                                     {{1, 0}, {0, 1}, CardinalDirections::E, 1},
                                     {{0, -1}, {1, 0}, CardinalDirections::S, 2},
                                     {{-1, 0}, {0, -1}, CardinalDirections::W, 3}};

// Pieces that lie side by side overlap a little, or the background would show between them in a small window.
static constexpr float Seamless = 1.03f;

// No two cells sway in step.
static float OwnPhase(const Cell& cell) { return static_cast<float>(cell.Coords().X * 7 + cell.Coords().Y * 3); }

// Swings twice and dies away.
static float Wobble(float share) { return share < 0 ? 0 : std::sin(share * 4 * engine::Pi) * (1 - share); }

// How far an animation of this cell has come, where 1 means finished. A cell has one entry for its
// current animation, so asking about a different one gives 1 and callers must treat 1 as rest.
// Before the animation begins the share is negative, which callers have to allow for.
float FloorRenderer::ShareOf(const Cell& cell, CellAnimation animation) const {
    const FloorState::Moving& moving = _state->moving[IndexOf(cell.Coords())];
    if (moving.animation != animation) return 1;
    return std::min((_state->time - moving.begins) / M3Settings::Get().CellAnimationTime, 1.0f);
}

// --- Beneath the tiles ---

void FloorRenderer::DrawFrame(const Brush& brush) const {
    // Both are turned from view units into shares of a cell, as all places here are counted in
    // cells.
    constexpr float thick = 26 / TileView::Side, bend = 46 / TileView::Side;
    const Grid& grid = *_state->grid;
    for (const Cell& cell : grid.Cells())
        for (const CellSide& side : Sides) {
            const Coords at = cell.Coords();
            if (grid.Contains(at + side.way)) continue;
            // A side piece has its middle half a cell plus half its own thickness away from the
            // middle of the cell, so its inner edge lies on the cell's border.
            brush.Scaled(Seamless, 1)
                .Put(_art->side, PointOf(at) + PointOf(side.way) * (0.5f + thick / 2), side.quarters);
            // An outer corner needs both neighbouring sides and the diagonal to be empty. Where
            // two cells touch only at their corners, none is drawn.
            if (!grid.Contains(at + side.before) && !grid.Contains(at + side.way + side.before))
                brush.Put(_art->outer, PointOf(at) + PointOf(side.way + side.before) * (0.5f + thick / 2),
                          side.quarters);
        }
    // Inner corners belong to the gaps, so this goes over the whole rectangle and not over the
    // cells. Going past its border is needless, since a place outside touches the rectangle on one
    // side at most.
    for (int y = 0; y < grid.Height; y++)
        for (int x = 0; x < grid.Width; x++)
            for (const CellSide& side : Sides) {
                const Coords at(x, y);
                if (grid.Contains(at) || !grid.Contains(at + side.way) || !grid.Contains(at + side.before)) continue;
                brush.Put(_art->inner, PointOf(at) + PointOf(side.way + side.before) * (0.5f - bend / 2),
                          side.quarters);
            }
}

void FloorRenderer::DrawWater(const Brush& brush, const Cell& cell) const {
    brush.Put(_art->water, PointOf(cell.Coords()));
    // The phase shifts each cell's place in the cycle: cell (1, 0) is 7 ahead of (0, 0), and cell
    // (0, 1) is 3 ahead.
    const float drift = _state->time * 1.1f + OwnPhase(cell);
    brush.Faded(0.65f + 0.35f * std::cos(drift * 1.3f))
        .Put(_art->ripples, PointOf(cell.Coords()) + Vec2{0.06f * std::sin(drift), 0});
    for (const CellSide& side : Sides) {
        const Cell* beside = _state->grid->GetCell(cell.Coords() + side.way);
        // The bank goes on each side that has no water beside it, the edge of the board included,
        // so joined water cells look like one pool.
        if (!beside || !beside->Is(CellState::Water)) brush.Put(_art->bank, PointOf(cell.Coords()), side.quarters);
    }
}

void FloorRenderer::DrawGround(const Brush& brush, const Cell& cell) const {
    const Vec2 middle = PointOf(cell.Coords());
    // A tiling in the state replaces the stage's floors only if it has both pictures that the
    // chequered pattern needs.
    const auto& floors = _state->tiling.size() < 2 ? _art->floors : _state->tiling;
    if (!_state->isBare) brush.Put(floors[(cell.Coords().X + cell.Coords().Y) & 1], middle);
    if (cell.Is(CellState::Water)) DrawWater(brush, cell);
    // A share of 0 or less means that the growth has yet to begin, so nothing of it shows.
    if (const float share = ShareOf(cell, CellAnimation::Appear); cell.BackgroundCount > 0 && share > 0) {
        // OutBack overshoots before it settles, so the picture is briefly larger than its final
        // size.
        const Brush growing = share < 1 ? brush.Scaled(engine::Eased(engine::Ease::OutBack, share)) : brush;
        if (cell.IsBackState()) growing.Put(ClampedAt(_art->grass, cell.BackgroundCount - 1), middle);
        if (cell.IsPetal()) growing.Put(_art->petals, middle);
    }
    if (cell.Is(CellState::Ivy)) brush.Put(_art->ivyBed, middle);
    if (cell.Is(CellState::IsCracked)) brush.Put(_art->cracks, middle);
    if (cell.Coords() == _state->selected) brush.Put(_art->selection, middle);
}

void FloorRenderer::DrawBeneath(const Brush& brush) const {
    const Grid& grid = *_state->grid;
    if (!_state->isBare) DrawFrame(brush.Faded(_state->revealed * 2));
    const Vec2 middle = Vec2{static_cast<float>(grid.Width - 1), static_cast<float>(grid.Height - 1)} / 2;
    constexpr float waveWidth = 3;
    // The board appears as a wave from its middle. The extra wave width lets the front pass the
    // corners completely: on a 9 by 9 board they are 5.66 from the middle, the front ends at 8.66,
    // and their share becomes (8.66 - 5.66) / 3 = 1. Halfway, at 4.33, the middle cell is already
    // there, while the corners have a share of -0.44 and stay unseen.
    const float front = _state->revealed * (middle.Length() + waveWidth);
    for (const Cell& cell : grid.Cells()) {
        const float share = (front - (PointOf(cell.Coords()) - middle).Length()) / waveWidth;
        // The first test settles the end of the reveal without relying on rounding at the corners.
        const bool isThere = _state->revealed >= 1 || share >= 1;
        DrawGround(isThere ? brush : brush.Faded(share).Scaled(0.5f + 0.5f * share), cell);
    }
}

// --- Over the tiles ---

// Where tiles come and go.
void FloorRenderer::DrawWays(const Brush& brush, const Cell& cell) const {
    const Vec2 middle = PointOf(cell.Coords());
    const float swing = std::sin(_state->time * 4);
    if (cell.Is(CellState::Despawner)) brush.Scaled(0.72f).Put(_art->exit, middle + Vec2{0, -0.72f + 0.05f * swing});
    if (cell.Is(CellState::Spawner)) DrawSpawner(brush, cell);
    if (cell.Is(CellState::FlagEnd)) {
        // Half a sine wave: the flag is highest in the middle of the animation and back in place
        // at its end. At rest the share is 1, which gives practically 0.
        const float raised = std::sin(engine::Pi * ShareOf(cell, CellAnimation::FlagEndCollect));
        brush.Scaled((1 + 0.4f * raised) * (1 + 0.03f * swing), 1 + 0.4f * raised)
            .Put(_art->flag, middle + Vec2{0, 0.4f * raised}, 0.02f * swing);
    }
    if (cell.IsNoneOf(CellState::TeleportStart | CellState::TeleportEnd)) return;
    // Both ends of a teleport have one colour.
    const float used = 1 - ShareOf(cell, CellAnimation::Teleport);
    const Brush portal = brush.Tinted(ClampedAt(M3Settings::Get().TeleportColors, cell.Teleport.ColorId));
    // The arriving end lies on the upper edge of the cell and the leaving end on the lower one,
    // with its light turned by half a circle. A cell can have both.
    for (const auto& [end, side] :
         {std::pair(CellState::TeleportEnd, 1.0f), std::pair(CellState::TeleportStart, -1.0f)}) {
        if (!cell.Is(end)) continue;
        // `used` drops from 1 to 0 after a tile has passed, so the light flares up and the portal
        // is stretched for that time.
        portal.Faded(0.6f + 0.12f * swing + used).Put(_art->portalLight, middle, side > 0 ? 0 : 2);
        portal.Scaled(1 + 0.08f * used, 1 + 0.35f * used).Put(_art->portal, middle + Vec2{0, 0.5f * side});
    }
}

// Plain tiles come in over the frame, as everybody expects. A sign tells of anything else.
void FloorRenderer::DrawSpawner(const Brush& brush, const Cell& cell) const {
    const Vec2 top = PointOf(cell.Coords()) + Vec2{0, 0.5f};
    const auto spawned = _state->spawned.find(cell.SpawnerUid);
    const bool isWithin = _state->grid->Contains(cell.Coords() + Coords(0, 1));
    const bool isSpecial = spawned != _state->spawned.end() && spawned->second.Get();
    // A spawner at the rim that gives only plain tiles is not marked at all. One with a cell above
    // it is marked even then.
    if (isWithin || isSpecial) brush.Put(_art->spawner, top + Vec2{0, isWithin ? 0 : 0.08f});
    if (!isSpecial) return;
    constexpr float iconSide = 54;
    const Vec2 sign = top + Vec2{0, isWithin ? 0.06f : 0.3f}, size = spawned->second->size;
    const Brush small = brush.Scaled(isWithin ? 0.7f : 1);
    small.Put(_art->sign, sign);
    // The longer side of the icon comes to 54 view units: a sprite of 108 by 72 is scaled by 0.5.
    // Within the board the 0.7 of the sign applies on top of that.
    small.Scaled(iconSide / std::max(size.x, size.y)).Put(spawned->second, sign);
}

// A tile hides most of what it stands on, so a little of that reaches in front of it.
void FloorRenderer::DrawFringe(const Brush& brush, const Cell& cell) const {
    const float share = ShareOf(cell, CellAnimation::Appear);
    if (share <= 0) return;
    // Fully visible once half of the growth is over.
    const Brush growing = brush.Faded(share * 2);
    const Vec2 middle = PointOf(cell.Coords());
    if (cell.IsPetal()) growing.Put(_art->strewn, middle);
    if (!cell.IsBackState()) return;
    const float sway = std::sin(_state->time * 1.9f + OwnPhase(cell));
    // Set on the lower edge of the cell; swaying changes the height by up to 6 percent and leaves
    // the width alone.
    growing.Scaled(1, 1 + 0.06f * sway).Put(ClampedAt(_art->blades, cell.BackgroundCount - 1), middle - Vec2{0, 0.5f});
}

void FloorRenderer::DrawMug(const Brush& brush, const Cell& cell) const {
    // At rest the share is 1, where Wobble is practically 0 and the mug stands upright.
    brush.Scaled(1.3f).Put(_art->mug, PointOf(cell.Coords()), 0.2f * Wobble(ShareOf(cell, CellAnimation::TapFeedback)));
}

void FloorRenderer::DrawIvy(const Brush& brush, const Cell& cell) const {
    const float sway = std::sin(_state->time * 1.7f + OwnPhase(cell));
    // A cell runs one animation at a time, so at most one of the three wobbles in this method is
    // at work and the others come to practically 0.
    const float shaken =
        Wobble(ShareOf(cell, CellAnimation::IvyNearMatchReaction)) + Wobble(ShareOf(cell, CellAnimation::TapFeedback));
    const float pressed = Wobble(ShareOf(cell, CellAnimation::IvyFallTroughReaction));
    // Width and height change against each other, so the ivy looks squeezed and not resized.
    brush.Scaled(1 + 0.012f * sway + 0.07f * pressed, 1 - 0.07f * pressed)
        .Put(ClampedAt(_art->ivy, cell.IvyCount - 1), PointOf(cell.Coords()), 0.018f * sway + 0.11f * shaken);
}

// On the lines between the cells.
void FloorRenderer::DrawWalls(const Brush& brush, const Cell& cell) const {
    for (const CellSide& side : Sides) {
        const Vec2 place = PointOf(cell.Coords()) + PointOf(side.way) * 0.5f;
        const float quarters = side.way.X == 0 ? 0 : 3;  // the light stays above and at the left
        const bool isDrawnHere = HasAny(side.direction, CardinalDirections::N | CardinalDirections::E);
        // Stone walls are drawn for the top and right sides only; a count kept for another side is
        // not drawn from this cell.
        const int hits = isDrawnHere ? cell.DestructibleWalls.GetCount(side.direction) : 0;
        // One picture for each side at most: a plain wall hides a stone wall, and that hides an
        // unseen one. Stones go by the hits left, 1 for the first picture and 3 or more for the
        // last. An unseen wall shows only between two cells, not at the rim.
        if (HasAny(cell.Walls, side.direction))
            brush.Put(_art->wall, place, quarters);
        else if (hits > 0)
            brush.Put(ClampedAt(_art->stones, hits - 1), place,
                      quarters + 0.08f * Wobble(ShareOf(cell, CellAnimation::WallHit)));
        else if (HasAny(cell.InvisibleWalls, side.direction) && _state->grid->Contains(cell.Coords() + side.way))
            brush.Put(_art->unseenWall, place, quarters);
    }
}

void FloorRenderer::DrawOver(const Brush& brush) const {
    for (const Cell& cell : _state->grid->Cells()) {
        if (cell.BackgroundCount > 0) DrawFringe(brush, cell);
        if (cell.ShelfMugCount > 0) DrawMug(brush, cell);
        if (cell.Is(CellState::Ivy)) DrawIvy(brush, cell);
    }
    // A second pass, because portals, flags and walls reach over the borders of their cells. In a
    // single pass the ivy or grass of a later cell could cover them.
    for (const Cell& cell : _state->grid->Cells()) {
        DrawWays(brush, cell);
        if (cell.IsAnyOf(CellState::Wall | CellState::DestructibleWall | CellState::InvisibleWall))
            DrawWalls(brush, cell);
    }
}

// --- Both ---

void FloorRenderer::DrawOutline(const Brush& given) const {
    const float age = _state->time - _state->outlinedAt;
    // Comes in over a quarter of a second, counted from when the outline was set.
    const Brush brush = given.Tinted(M3Settings::Get().HintOutlineColor).Faded(age * 4);
    // Swings between 0.6 and 1.
    const float breath = 0.8f + 0.2f * std::sin(age * 5);
    // Beams go only on sides whose neighbour is not outlined, so adjoining cells get one common
    // contour without lines inside it.
    for (const Coords cell : _state->outlined) {
        brush.Faded(0.3f * breath).Fill(cell);
        for (const CellSide& side : Sides)
            if (!_state->outlined.Contains(cell + side.way))
                brush.Faded(breath)
                    .Scaled(2.08f, 0.4f)
                    .Put(_art->beam, PointOf(cell) + PointOf(side.way) * 0.5f, side.quarters);
    }
}

void FloorRenderer::DrawGlass(const Brush& brush) const {
    const Brush glass = brush.Tinted(M3Settings::Get().BoardDimColor).Faded(_state->dim * (overTiles ? 1 : 0.5f));
    // The two layers share out the cells: those behind the glass are dimmed by the lower layer at
    // half strength, under their tiles, and the others by the upper layer at full strength. No
    // cell is dimmed by both.
    for (const Cell& cell : _state->grid->Cells())
        if ((_state->glassBehind | _state->wasBehind).Contains(cell.Coords()) != overTiles) glass.Fill(cell.Coords());
}

void FloorRenderer::Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) {
    if (!_state || !_state->grid || _state->revealed <= 0) return;
    // Loaded at the first draw that shows something, and again only when the stage has changed.
    if (!_art || _art->stage != _state->stage) _art = std::make_shared<Art>(_state->stage);
    const Brush brush{*pass.renderer, Owner().ToWorld(), style};
    if (overTiles) {
        // What lies over the tiles starts to show halfway through the reveal: at 0.75 it has an
        // opacity of 0.5.
        DrawOver(brush.Faded(_state->revealed * 2 - 1));
    } else {
        DrawBeneath(brush);
        DrawOutline(brush);
    }
    // Comes last, so that it also dims what this layer has just drawn.
    if (_state->dim > 0) DrawGlass(brush);
}

}  // namespace Zelk
