/*
 * Plays samples of tiles on small boards of their own. The text of a sample becomes a grid, the
 * grid goes to a GridController that is made when first needed, and a coroutine leads it through
 * the states of its kind in an endless round. The grid shown last is kept, because the step to the
 * next state compares the two cell by cell. The sheet lays out many such previews, each holding
 * one still state.
 */
#include "match3/view/looks/TilePreview.h"

#include "engine/assets/Assets.h"
#include "engine/ui/Canvas.h"
#include "match3/rules/BoardText.h"

#include <algorithm>

namespace Zelk {

using engine::SceneObject;
using engine::Vec2;

DESCRIBE(TileSamples, FIELD(States));
DESCRIBE(TilePreview, BASE(engine::Component), FIELD(kind));
DESCRIBE(TileSheet, BASE(engine::Component), FIELD(cell));

// Writes the tile at (0, 0) and dots in the other cells up to its reach, which may be negative.
// The highest row comes first: a reach of (1, 1) gives two dots, and below them the tile with a
// dot to its right.
static std::string WithRoom(const std::string& tile) {
    const Coords reach = ReadBoard(tile).GetCell(Coords::Zero)->Tile.Reach();
    std::string text;
    for (int y = std::max(reach.Y, 0); y >= std::min(reach.Y, 0); y--) {
        for (int x = std::min(reach.X, 0); x <= std::max(reach.X, 0); x++)
            text += (x == 0 && y == 0 ? tile : ".") + " ";
        text += "\n";
    }
    return text;
}

LevelFile TileSamples::Read(const std::string& sample) {
    // A sample with a space or ';' already is a whole board and is taken as it stands; a single
    // word still needs its room.
    std::string text = sample.find_first_of("; ") == std::string::npos ? WithRoom(sample) : sample;
    std::ranges::replace(text, ';', '\n');
    return ReadLevelText(text, "TileSamples").front();
}

// --- One kind ---

GridController& TilePreview::Board() {
    if (_board) return *_board;
    SceneObject& object = SceneObject::Create("Preview", &Owner());
    auto& rect = object.AddComponent<engine::RectTransform>();
    // Anchors in opposite corners and no size delta make the board fill its owner's rectangle.
    rect.SetAnchors({{0, 0}, {1, 1}});
    rect.SetSizeDelta({});
    object.AddComponent<engine::CanvasGroup>().catchesTouches = false;
    _board = &object.AddComponent<GridController>();
    _board->isExhibit = true;
    return *_board;
}

void TilePreview::OnStart() {
    if (!kind.empty()) Show(kind);
}

bool TilePreview::Show(const std::string& name, const TileResourceSelector& resources) {
    // The running round has to end first, or two of them would change the same board and grid.
    StopAll();
    Board().Clear();
    Board().Tiles().Resources = resources;
    const engine::Asset<TileSamples> samples("TileSamples");
    const auto* states = samples.Get() ? samples->States.Find(name) : nullptr;
    if (!states || states->empty()) return false;
    // The coroutine takes its states by value, since it runs on after the samples held here are
    // gone.
    Start(Perform(*states));
    return true;
}

void TilePreview::ShowStill(const std::string& sample) {
    StopAll();
    Board().Tiles().Resources = TileResourceSelector(TileSamples::Read(sample));
    Begin(sample);
}

void TilePreview::Begin(const std::string& sample) {
    Board().Clear();
    _grid = TileSamples::Read(sample).Grid;
    Board().SetupGrid(_grid);
    Board().Tiles().Update(_grid);
}

// Needs at least one state, which Show checks. Three states take 3 * 1.3 = 3.9 seconds a round; a
// single one is tapped after 1.3 seconds and rests for 3.9 more. The loop has no end of its own:
// StopAll ends it.
base::Async<> TilePreview::Perform(std::vector<std::string> states) {
    constexpr float pause = 1.3f;
    while (true) {
        Begin(states.front());
        for (TileView* view : Board().Tiles().GetAllTileViews()) view->Play("Appear");
        co_await base::Seconds(pause);
        for (size_t next = 1; next < states.size(); next++) {
            GoOnTo(states[next]);
            co_await base::Seconds(pause);
        }
        // What has one state only shows how it answers a finger.
        if (states.size() > 1) continue;
        for (TileView* view : Board().Tiles().GetAllTileViews()) view->AnswerTap();
        co_await base::Seconds(3 * pause);
    }
}

// The cells follow the board by themselves. Tiles are told, as a turn would tell them.
void TilePreview::GoOnTo(const std::string& sample) {
    const Grid next = TileSamples::Read(sample).Grid;
    // A larger board cannot be reached by changing the tiles of this one, so it is set up anew.
    if (next.Width > _grid.Width || next.Height > _grid.Height) return Begin(sample);
    TileController& tiles = Board().Tiles();
    for (const Cell& cell : _grid.Cells()) {
        // Views are looked up by the old grid, which is why _grid is replaced only after the loop.
        TileView* view = tiles.GetTileViewByCoord(_grid, cell.Coords());
        const Cell* then = next.GetCell(cell.Coords());
        if (!view) continue;
        if (then && then->HasTile()) {
            view->ShowChange(then->Tile);
        } else {
            view->Exit();
            tiles.ReleaseTileWhenCan(view->TileId());
        }
    }
    _grid = next;
}

// The first match wins, so the order of the checks is the order of what covers what: TNT, ivy, the
// tile's layers from the highest down, then the states of the cell as listed. A cell with both
// Petal and BackOne is named Petal.
std::string TilePreview::NameOf(const Cell& cell, const Grid& grid) {
    using enum CellState;
    if (grid.GetMainCellReference(cell, true).Is(Tnt) || cell.Is(Tnt)) return base::ToText(Tnt);
    if (cell.Is(Ivy)) return base::ToText(Ivy);
    const TileLayerState layers = ToLayerState(grid.GetMainCellReference(cell, false).Tile);
    const auto all = AllTileLayers();
    for (auto layer = all.rbegin(); layer != all.rend(); ++layer)
        if (layer->State != TileLayerState::Normal && Has(layers, layer->State)) return base::ToText(layer->State);
    for (const CellState state :
         {DestructibleWall, Petal, BackDouble, BackOne, FlagEnd, Water, TeleportStart, TeleportEnd, Despawner, Wall})
        if (cell.Is(state)) return base::ToText(state);
    return {};
}

// --- All of them ---

void TileSheet::OnStart() {
    const engine::Asset<TileSamples> samples("TileSamples");
    const float width = Owner().Rect()->Size().x, gap = cell / 10;
    // Those of one height stand together, so that no row is half empty.
    std::vector<std::pair<Vec2, std::string>> exhibits;
    for (const auto& [name, states] : samples->States)
        for (const std::string& sample : states) {
            const Grid grid = TileSamples::Read(sample).Grid;
            const bool isNothing = sample == "." || sample == "r";
            // Kinds may share a sample; it is shown once, where it first came up.
            const bool isNew =
                std::ranges::find(exhibits, sample, &decltype(exhibits)::value_type::second) == exhibits.end();
            if (isNew && !isNothing)
                exhibits.push_back({TileMotionController::ToPoint({grid.Width, grid.Height}) * cell, sample});
        }
    std::ranges::stable_sort(exhibits, {}, [](const auto& exhibit) { return exhibit.first.y; });

    Vec2 corner;
    float rowHeight = 0;
    for (const auto& [size, sample] : exhibits) {
        // The corner is the upper left one of the next exhibit, and y falls from row to row. With
        // a cell of 64 the gap is 6.4, so after a row 64 high the next begins at -70.4. The
        // exchange also resets the height for the new row.
        if (corner.x + size.x > width) corner = {0, corner.y - std::exchange(rowHeight, 0) - gap};
        SceneObject& object = SceneObject::Create(sample, &Owner());
        auto& rect = object.AddComponent<engine::RectTransform>();
        rect.SetAnchors({{0, 1}, {0, 1}});
        rect.SetSize(size);
        // The position is that of the middle: a 64 by 64 exhibit in the first corner lies at (32,
        // -32).
        rect.SetAnchoredPosition(corner + Vec2{size.x, -size.y} / 2);
        object.AddComponent<TilePreview>().ShowStill(sample);
        corner.x += size.x + gap;
        rowHeight = std::max(rowHeight, size.y);
    }
}

}  // namespace Zelk
