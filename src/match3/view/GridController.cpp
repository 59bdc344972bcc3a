/*
 * Builds the layers of the board, fits them into the rectangle, and turns touches into events
 * about cells. What the cells show is kept in _floor, which both floor renderers read through a
 * pointer, so a change there needs no further call. SetupGrid must come before Prepare, which
 * reads the grid without asking whether there is one. Each late update moves the tiles first,
 * plays the cues that they fire, and then moves the overlays and effects on, all by the same
 * seconds.
 */
#include "match3/view/GridController.h"

#include "base/Clock.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "match3/view/Match3ResourceHelper.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::SceneObject;
using engine::Vec2;

DESCRIBE(GridController, BASE(engine::Component));

// Held at the lower left, so that places on the board are local positions.
static SceneObject& AddLayer(SceneObject& parent, const char* name) {
    SceneObject& layer = SceneObject::Create(name, &parent);
    auto& rect = layer.AddComponent<engine::RectTransform>();
    rect.SetAnchors({{0, 0}, {0, 0}});
    rect.SetPivot({0, 0});
    return layer;
}

void GridController::OnCreate() {
    // Shaking moves this object and Fit places the board inside it, so neither overwrites the
    // position that the other one sets.
    _shaken = &AddLayer(Owner(), "Shaken");
    _shaken->Rect()->SetAnchors({});
    _shaken->Rect()->SetSize({});
    _board = &AddLayer(*_shaken, "Board");
    AddLayer(*_board, "Floors").AddComponent<FloorRenderer>().SetState(_floor);
    SceneObject& under = AddLayer(*_board, "UnderFX");
    _tiles = std::make_unique<TileController>(AddLayer(*_board, "Tiles"));
    auto& overlay = AddLayer(*_board, "TilesOverlay").AddComponent<FloorRenderer>();
    overlay.SetState(_floor);
    overlay.overTiles = true;
    SceneObject& tnt = AddLayer(*_board, "Tnt");
    auto& bolts = AddLayer(*_board, "Bolts").AddComponent<LightningBoltEffect>();
    overlay.raycastTarget = bolts.raycastTarget = false;
    // FxRenderer picks by the number of the ContainerType, so this order must match that enum. The
    // list is worked out from left to right, which also puts OverlayFx in front of FX.
    const FxRenderer::Containers containers{&under, &AddLayer(*_board, "FX"), &AddLayer(*_board, "OverlayFx")};
    for (const auto& container : containers) container->AddComponent<engine::CanvasGroup>().catchesTouches = false;
    _fx = std::make_unique<FxRenderer>(containers, bolts);
    _tnt = std::make_unique<TntOverlays>(tnt, *this);
    _ticks = std::make_unique<TileTickPlayer>(*_tiles);
    _ticks->TeleportUsed.Add(this, [this](Coords cell) { Animate(cell, CellAnimation::Teleport); });
    _ticks->CellEntered.Add(this, [this](Coords coords) {
        const Cell* cell = _floor.grid ? _floor.grid->GetCell(coords) : nullptr;
        if (cell && cell->Is(CellState::Ivy)) Animate(coords, CellAnimation::IvyFallTroughReaction);
    });
    if (Owner().Rect()) Owner().Rect()->Resized.Add(this, &GridController::Fit);
}

void GridController::SetupGrid(const Grid& grid) {
    _floor.grid = &grid;
    _floor.isBare = isExhibit;
    _ticks->Clear();
    _ticks->SetTeleports(grid);
    _tnt->SetGrid(&grid);
    // Only now, as Fit does nothing without a grid.
    Fit();
}

void GridController::Prepare(std::span<const SpawnerSettings> spawners) {
    _tiles->Prepare(Match3ResourceHelper::GetUsedLayers(*_floor.grid, spawners));
    _fx->Prepare(Match3ResourceHelper::GetUsedFxTypes(*_floor.grid, spawners));
    // One sprite is kept for each spawner: where several of its tiles have one, the last of them
    // stays.
    for (const SpawnerSettings& spawner : spawners)
        for (const TileSpawnSettings& tile : spawner.TilesSettings)
            if (const std::string sprite = _tiles->Resources.GetTileSprite(Match3ResourceHelper::SampleOf(tile));
                !sprite.empty())
                _floor.spawned[spawner.Uid] = engine::Asset<engine::Sprite>(sprite);
}

void GridController::Clear() {
    // A RevealGrid that still waits finds another number when it wakes and ends before it touches
    // the grid, which is null by then.
    _reveals++;
    _highlights.Reset();
    _dimming.Kill();
    _shaking.Kill();
    _isDim = false;
    _touched = _tapped = Coords::OutOfGrid;
    _meant = {};
    // Assigned in place, because the renderers hold the address of _floor. Stage and tiling
    // outlive the board; the clock starts at 0 again, and the cells go back to a beginning of
    // -100.
    _floor = {.stage = _floor.stage, .tiling = std::move(_floor.tiling)};
    _tnt->SetGrid(nullptr);
    _ticks->Clear();
    _tiles->Clear();
    _fx->Clear();
}

// Scales the board to fit with its frame and centres it. A board of 9 by 9 cells is 1152 wide,
// 1204 with the frame; in a room of 1080 by 1920 the scale is 1080 / 1204, about 0.9. Only an
// exhibit may grow, up to twice its size.
void GridController::Fit() {
    if (!_floor.grid) return;
    const float frame = isExhibit ? 0 : 52;  // on both sides together
    const Vec2 size = Vec2{float(_floor.grid->Width), float(_floor.grid->Height)} * TileView::Side;
    const Vec2 room = Owner().Rect() ? Owner().Rect()->Size() : size;
    const float scale = std::min({room.x / (size.x + frame), room.y / (size.y + frame), isExhibit ? 2.0f : 1.0f});
    _board->Rect()->SetSize(size);
    _board->SetLocalScale({scale, scale, 1});
    // The pivot is the lower left corner, so half of the scaled size back from the middle centres
    // it.
    _board->SetLocalPosition({size * (-scale / 2)});
    for (SceneObject* layer : _board->Children()) layer->Rect()->SetSize(size);
}

void GridController::OnLateUpdate() {
    const float seconds = base::Clock::Delta() * _pace;
    _floor.time += seconds;
    // Before the effects are updated, so one that a cue starts here is already moved on in this
    // same frame.
    for (const FiredCue& fired : _tiles->Place(seconds)) PlayCue(fired);
    _tnt->Update(seconds);
    _fx->Update(seconds);
}

void GridController::PlayCue(const FiredCue& fired) {
    if (!fired.cue.Sound.empty()) PlaySound(fired.cue.Sound);
    if (fired.cue.Haptic && !isExhibit) Felt(*fired.cue.Haptic);
    if (!fired.cue.Effect) return;
    _fx->Spawn(*fired.cue.Effect, fired.place,
               {.col = M3Settings::Get().GetTileColor(fired.colour),
                .skin = static_cast<int>(_tiles->Resources.Sticker),
                .scale = fired.cue.Scale});
}

void GridController::PlaySound(const std::string& id) const {
    if (!isExhibit) AudioProxy::PlaySound(id);
}

void GridController::StopSound(const std::string& id) const {
    if (!isExhibit) AudioProxy::StopSound(id);
}

// --- Places ---

Vec2 GridController::GetCenter() const {
    // Whole numbers are the middles of cells: 9 columns give 4, the middle one, and 8 give 3.5,
    // between two.
    return _floor.grid ? Vec2{float(_floor.grid->Width - 1), float(_floor.grid->Height - 1)} / 2 : Vec2();
}

Vec2 GridController::FromWorldPosition(Vec2 world) const {
    // Takes off the half cell that lies between a cell's corner and its middle: 192 points are 1.5
    // sides, which is the middle of cell 1.
    return _board->ToLocal().Point({world}).Xy() / TileView::Side - Vec2{0.5f, 0.5f};
}

Vec2 GridController::ToWorldPosition(Vec2 cells) const {
    return _board->ToWorld().Point({ToLocalPosition(cells)}).Xy();
}

Coords GridController::GetGridCoords(Vec2 screen) const {
    const Vec2 place = engine::Canvas::LocalPoint(*_board, screen) / TileView::Side;
    // Rounded down, not towards 0: a place at -0.2 becomes -1 and is off the board, where a plain
    // cast would make it column 0.
    const Coords coords(int(std::floor(place.x)), int(std::floor(place.y)));
    return _floor.grid && _floor.grid->Contains(coords) ? coords : Coords::OutOfGrid;
}

// --- Fingers ---

bool GridController::IsSwappableCell(Coords coords) const {
    const Cell* cell = _floor.grid ? _floor.grid->GetCell(coords) : nullptr;
    if (!cell || !cell->IsBaseCellSwappable()) return false;
    // An empty cell can be swapped too, as long as it accepts tiles.
    return cell->HasTile() ? cell->Tile.IsNoneOf(TileState::NotSwappable) : !cell->Is(CellState::NotAcceptingTiles);
}

bool GridController::IsSwapAllowedBetween(Coords first, Coords second) const {
    return _floor.grid && first != second && !_floor.grid->HasWallBetween(first, second);
}

bool GridController::HasTile(Coords coords) const {
    const Cell* cell = _floor.grid ? _floor.grid->GetCell(coords) : nullptr;
    return cell && (cell->HasTile() || _floor.grid->HasMultiSizeCellReferenceWithMultiSizeTile(*cell));
}

// A press beside the board leaves _touched at OutOfGrid, and with that the drag and the release
// that follow do nothing.
void GridController::OnPointerDown(const engine::Pointer& pointer) {
    _touched = GetGridCoords(pointer.position);
    _touchedAt = pointer.position;
    _meant = {};
    if (_touched == Coords::OutOfGrid) return;
    const Vec2 place = engine::Canvas::LocalPoint(*_board, pointer.position) / TileView::Side - Vec2{0.5f, 0.5f};
    const TileView* tile = _tiles->Under(place);
    // The id is kept and not the view, which may be gone when TileMeant looks for it. It is set
    // before Pressed, so that listeners can already ask.
    _meant = {_touched, tile ? tile->TileId() : Tile::NoId};
    _floor.selected = _touched;
    Pressed(_touched);
}

void GridController::OnDrag(const engine::Pointer& pointer) {
    if (_touched == Coords::OutOfGrid) return;
    const Vec2 way =
        engine::Canvas::LocalPoint(*_board, pointer.position) - engine::Canvas::LocalPoint(*_board, _touchedAt);
    if (std::max(std::abs(way.x), std::abs(way.y)) < TileView::Side * M3Settings::Get().SwipeDistance) return;
    // A slanting finger has not said yet which neighbour it means.
    if (std::min(std::abs(way.x), std::abs(way.y)) > 0.8f * std::max(std::abs(way.x), std::abs(way.y))) return;
    // The touch ends here, so one press gives one swipe at most, and lifting the finger afterwards
    // is no tap.
    const Coords from = std::exchange(_touched, Coords::OutOfGrid);
    // A way of (60, 40) steps one cell to the right, as 40 is not above 0.8 * 60 = 48; at (60, 50)
    // it would still have waited.
    const Coords step =
        std::abs(way.x) > std::abs(way.y) ? Coords(way.x > 0 ? 1 : -1, 0) : Coords(0, way.y > 0 ? 1 : -1);
    _floor.selected = Coords::OutOfGrid;
    Released(from);
    // The second cell is not checked and may lie off the board; listeners must be ready for that.
    Swiped(from, from + step);
    _meant = {};
}

void GridController::OnPointerUp(const engine::Pointer& pointer) {
    const Coords from = std::exchange(_touched, Coords::OutOfGrid);
    if (from == Coords::OutOfGrid) return;
    _floor.selected = Coords::OutOfGrid;
    Released(from);
    if (GetGridCoords(pointer.position) != from) return void(_meant = {});
    constexpr double doubleTap = 0.5;
    const double now = base::Clock::RealTime();
    const bool isSecond = _tapped == from && now - _tappedAt < doubleTap;
    // A second tap is forgotten at once, so three quick taps at 0, 0.3 and 0.6 seconds make one
    // double tap, and the third begins a new pair.
    _tapped = isSecond ? Coords::OutOfGrid : from;
    _tappedAt = now;
    Animate(from, CellAnimation::TapFeedback);
    if (TntOverlayView* tnt = _tnt->At(from)) tnt->AnswerTap();
    Tapped(from);
    if (isSecond) DoubleTapped(from);
    _meant = {};
}

// The remembered tile counts only for the cell that was pressed, and only while its view exists;
// otherwise it is the one seen at the middle of the cell.
TileView* GridController::TileMeant(Coords cell) const {
    TileView* touched = cell == _meant.cell ? _tiles->GetTileViewById(_meant.tileId) : nullptr;
    return touched ? touched : _tiles->Under(TileMotionController::ToPoint(cell));
}

// --- Light and dark ---

void GridController::DimBoard(bool isDim, float seconds) {
    if (std::exchange(_isDim, isDim) == isDim) return;
    _dimming.Kill();
    // When it gets light, the cells move over to wasBehind, so their tiles stay bright during the
    // fade while glassBehind is free for the next time. When it gets dark, glassBehind stays as it
    // was set beforehand.
    _floor.wasBehind = isDim ? CellSet() : std::exchange(_floor.glassBehind, {});
    // Begins at the present value, so turning round halfway makes no jump.
    _dimming =
        engine::Tween::Value(this, _floor.dim, isDim ? 1.0f : 0.0f, seconds < 0 ? M3Settings::Get().DimTime : seconds,
                             [this](float dim) { _floor.dim = dim; });
    _dimming.SetEase(engine::Ease::InOutCubic);
}

void GridController::Outline(const CellSet& cells) {
    // The same cells again do not restart the outline, so it may be called repeatedly.
    if (std::exchange(_floor.outlined, cells) != cells) _floor.outlinedAt = _floor.time;
}

// --- Movement ---

void GridController::Animate(Coords coords, CellAnimation animation, float delay) {
    if (!IsOnTable(coords)) return;
    // A cell has room for one animation, and a new one replaces the last even if its own delay
    // still runs.
    _floor.moving[IndexOf(coords)] = {animation, _floor.time + delay};
    const Cell* cell = _floor.grid ? _floor.grid->GetCell(coords) : nullptr;
    const bool isTouch = animation == CellAnimation::TapFeedback || animation == CellAnimation::IvyNearMatchReaction ||
                         animation == CellAnimation::IvyFallTroughReaction;
    if (isTouch && cell && cell->Is(CellState::Ivy)) PlaySound("IvyRustle");
    if (animation != CellAnimation::FlagEndCollect) return;
    PlaySound("RevealVipImageFinal");
    // The sound and this burst come at once; the delay holds back only the animation of the cell.
    _fx->Spawn(FxType::BoostRevealExplosion, TileMotionController::ToPoint(coords));
}

// Rings are squares, as the larger of the two distances counts. With radius 1, 3 rings and a high
// enough limit in the settings, limit is 5: rings 2, 3 and 4 get 3/3, 2/3 and 1/3 of the strength,
// after 0, 1 and 2 ring delays. What passes the check below has a limit of at least radius + 2, so
// the divisor is never 0.
void GridController::Shockwave(Coords origin, int radius, float strength, int rings) {
    const M3Settings& settings = M3Settings::Get();
    const int limit = std::min(settings.ShockwaveLimit, radius + 1 + rings);
    for (TileView* view : _tiles->GetAllTileViews()) {
        const Coords way = view->Motion.CurrentlyOnCoords() - origin;
        const int ring = std::max(std::abs(way.X), std::abs(way.Y)), passed = ring - radius - 1;
        if (passed < 0 || ring >= limit || !CanTileHaveAnimatedReactions(view->ShownTile())) continue;
        view->Animator.StartShockwaveEffect(TileMotionController::ToPoint(way).Normalized(),
                                            strength * float(limit - ring) / float(limit - radius - 1),
                                            settings.ShockwaveRingDelay * float(passed));
    }
}

void GridController::DoTweenShakeBoard(ShakeSettingsType type, float overrideDuration) {
    const ShakeSettings& shake = M3Settings::Get().GetShakeParams(type);
    _shaking.Kill();  // back to where it stood
    // A duration of 0 also means that of the settings, and their delay holds either way.
    _shaking = engine::Tween::Shake(*_shaken, overrideDuration > 0 ? overrideDuration : shake.Duration,
                                    {{shake.Amplitude, shake.Amplitude, 0}, shake.Frequency, shake.VectorAngleSpread});
    _shaking.SetDelay(shake.Delay);
}

void GridController::OnSkip() {
    _shaking.Kill();
    _fx->Complete();
}

}  // namespace Zelk
