/*
 * Shows one tile as a stack of figures, one for each layer, and keeps them in step as the tile
 * changes. UpdateView() and ShowChange() both end in Compose(), which rebuilds the stack from the
 * layer table; only the second plays what came and went. Place() then advances the figures each
 * frame, moves the scene object and remembers the pose, and Draw() paints by that remembered pose,
 * so it has to come after Place(). Figures whose layer is gone may stay in the stack until their
 * exit ends, which is why many steps ask _layerState as well.
 */
#include "match3/view/TileView.h"

#include <algorithm>

namespace Zelk {

using engine::Rect;
using engine::Vec2;

DESCRIBE(TileView, BASE(engine::Graphic));

// --- Following the tile ---

void TileView::UpdateView(const Tile& tile) {
    if (_tile.Id == tile.Id && _tile.IsSameAs(tile)) return;
    // Another tile takes over the view, so nothing of the old one may be kept or matched by layer.
    if (_tile.Id != tile.Id) _figures.clear();
    Compose(tile, false);
}

bool TileView::ShowChange(const Tile& tile) { return Compose(tile, true); }

void TileView::Reset() {
    Motion = {};
    Animator = {};
    Collecting = {};
    ShowsAbove = -TileMotionController::NoHeight;
    _tile = {};
    _layerState = TileLayerState::None;
    _figures.clear();
    // A place off the board, so that the next Place() does not take the view for unmoved and skip
    // setting its transform.
    _shownAt = {-100, -100};
}

// Returns whether something was seen to go: a kept figure says so of its own change, or one has
// started to leave. Without isChange, lost layers vanish at once.
bool TileView::Compose(const Tile& tile, bool isChange) {
    const TileLayerState had = std::exchange(_layerState, ToLayerState(tile));
    _tile = tile;
    bool hasLost = false;
    std::vector<TileFigure> before = std::exchange(_figures, {});
    for (const TileLayer& layer : AllTileLayers()) {
        const auto old = std::ranges::find(before, layer.State, &TileFigure::Layer);
        const bool isKept = old != before.end(), has = Has(_layerState, layer.State);
        // The old bits matter too. A figure may still be on its way out after its layer was lost;
        // if the layer comes back, it gets a new figure and the leaving one is dropped.
        if (has && isKept && Has(had, layer.State)) {
            if (isChange)
                hasLost |= old->ShowChange(tile);
            else
                old->Show(tile);
            _figures.push_back(std::move(*old));
        } else if (has) {
            _figures.emplace_back(layer.State, tile, *_resources);
            // A new kind in the place of another is brought in by whoever puts it there.
            const bool isKind = layer.Speciality == tile.Speciality && layer.Speciality != TileSpeciality::None;
            if (isChange && !isKind && layer.Mod != TileState::None) _figures.back().Play("Appear");
        } else if (isKept && isChange && old->Look().FindClip("Exit")) {
            // A figure that has already exited is carried along but not counted as a second loss.
            hasLost |= !old->HasExited();
            old->Exit({1, 0});
            _figures.push_back(std::move(*old));
        }
    }
    StartIdling();
    return hasLost;
}

// Boosters that are ready to go off call for attention.
void TileView::StartIdling() {
    using enum TileGesture;
    const bool isReady = _tile.IsBoost() && !_tile.HasAnyArmor();
    _glow = isReady ? engine::Asset<engine::Sprite>("fx_soft") : nullptr;
    const bool isPropeller = _tile.Speciality == TileSpeciality::Propeller;
    for (const auto& [gesture, isWanted] :
         {std::pair(BoosterIdle, isReady), std::pair(PropellerIdle, isReady && isPropeller)}) {
        // Compose() comes here at every change, so a gesture that is already running is left alone
        // and does not start anew.
        if (!isWanted)
            Animator.Stop(gesture);
        else if (!Animator.IsPlaying(gesture))
            Animator.Play(gesture, {.rounds = -1});
    }
}

// --- Clips ---

TileFigure* TileView::KindsFigure() {
    // Finds the kind's row first, then the figure with its state. For a plain tile this gives
    // Normal, because that is the first row without a Speciality. The pointer holds only until
    // _figures changes.
    const auto layers = AllTileLayers();
    const auto layer = std::ranges::find(layers, _tile.Speciality, &TileLayer::Speciality);
    const auto figure =
        layer == layers.end() ? _figures.end() : std::ranges::find(_figures, layer->State, &TileFigure::Layer);
    return figure == _figures.end() ? nullptr : &*figure;
}

bool TileView::Play(const std::string& clip) {
    TileFigure* figure = KindsFigure();
    return figure && figure->Play(clip);
}

// What lies uppermost answers. Without a way of its own the whole tile swells and shines.
void TileView::AnswerTap() {
    if (_layerState == TileLayerState::Normal) return Animator.Play(TileGesture::TapFeedback);
    Owner().MoveToFront();
    if (!_figures.empty() && _figures.back().Play("Tap")) return;
    if (_tile.Reach() == Coords::Zero || !Play("Pulse")) Animator.Play(TileGesture::Pulse);
}

void TileView::AppearAfter(float seconds) {
    for (TileFigure& figure : _figures) figure.AppearAfter(seconds);
}

void TileView::FinishAppearing() {
    for (TileFigure& figure : _figures) figure.FinishAppearing();
}

// What runs off takes the side that is nearer on a board of the usual width.
bool TileView::Exit() {
    constexpr float middleColumn = 4;
    // Column 3 leaves to the left, column 4 to the right.
    const Vec2 away{Motion.Position().x < middleColumn ? -1.0f : 1.0f, 0};
    const TileFigure* kind = KindsFigure();
    float seconds = 0;
    for (TileFigure& figure : _figures)
        if (const float own = figure.Exit(away); &figure == kind) seconds = own;
    // All figures have been told to exit by now, but only the time of the kind's own figure
    // counts. If it has none, the view is not set to vanish here, and false tells the caller so.
    if (seconds <= 0) return false;
    Owner().MoveToFront();
    // Its last cue still comes.
    Animator.Destroy(seconds + 0.05f, [](float, TileAnimator::Pose&) {});
    return true;
}

bool TileView::HasOwnBurst() const {
    return std::ranges::any_of(_figures, [](const TileFigure& figure) { return figure.Look().FindClip("Exit"); });
}

void TileView::Revive() {
    Animator.Revive();
    for (TileFigure& figure : _figures)
        if (Has(_layerState, figure.Layer())) figure.Revive();
}

// --- Each frame ---

void TileView::ShowNumber() {
    const auto figure = std::ranges::find_if(
        _figures, [](const TileFigure& one) { return one.Look().Number != TileParamEnum::None && one.IsInSight(); });
    const bool hasNumber = figure != _figures.end() && !figure->HasExited();
    // Things still flying are added, so the number drops only as they arrive: 5 on the tile and 2
    // on their way show 7.
    const int number = hasNumber ? std::max(_tile.GetParam(figure->Look().Number), 0) + Collecting.OnTheirWay() : 0;
    if (number > 0 && !_label) {
        _label = &engine::SceneObject::Create("Number", &Owner()).AddComponent<engine::Label>();
        _label->style = engine::Asset<engine::LabelStyle>("button");
        _label->outlineColor = engine::Color::Parse("dusk-line");
        _label->wrap = _label->raycastTarget = false;
        _label->Owner().Rect()->SetSize({Side / 2, Side / 2});
    }
    // Relies on _number starting at 0: a change then has a number above 0 on one side, for which
    // the label was made.
    if (std::exchange(_number, number) != number) {
        _label->Owner().SetActive(number > 0);
        _label->text = std::to_string(number);
    }
    // Past this line there is a number, so figure is not the end of the list.
    if (number < 1) return;
    _label->size = figure->Look().NumberSize;
    _label->Owner().SetLocalPosition({figure->NumberPlace()});
}

void TileView::Place(float seconds, std::vector<FiredCue>& fired) {
    Animator.Update(seconds);
    const TileAnimator::Pose& pose = Animator.Now();
    // The list is shared by all views. Only the cues added from here on are this tile's, and only
    // they are moved from its own space to the board.
    const size_t firstCue = fired.size();
    for (TileFigure& figure : _figures) figure.Update(seconds, pose.heading, fired);
    for (size_t cue = firstCue; cue < fired.size(); cue++) fired[cue].place += Motion.Position() + pose.offset;
    // A figure that is gone stays if the tile still has its layer, so that Revive() can bring it
    // back.
    std::erase_if(_figures,
                  [this](const TileFigure& figure) { return figure.IsGone() && !Has(_layerState, figure.Layer()); });
    ShowNumber();

    // The number and the figures are already updated above, since they can change while the tile
    // rests.
    if (Motion.Position() == _shownAt && pose == _shownPose) return;
    _shownAt = Motion.Position();
    _shownPose = pose;
    engine::SceneObject& object = Owner();
    object.SetLocalPosition({PlaceOf(_shownAt + pose.offset)});
    object.SetLocalScale({pose.alpha > 0 ? pose.scale : Vec2(), 1});  // its number goes with it
    if (pose.angle != object.LocalAngles().z) object.SetLocalAngle(pose.angle);
}

void TileView::DrawFigures(engine::Renderer& renderer, const engine::DrawStyle& style) const {
    // Finds the uppermost layer that hides others and starts there: with Normal, Vase and Chained,
    // Normal is skipped. A vase that is leaving no longer hides anything.
    size_t lowest = 0;
    for (size_t i = 0; i < _figures.size(); i++)
        if (_figures[i].Look().Hides && Has(_layerState, _figures[i].Layer())) lowest = i;
    // What lies behind is drawn for all figures before the front of any.
    for (const bool behind : {true, false})
        for (size_t i = lowest; i < _figures.size(); i++) _figures[i].Draw(renderer, Owner().ToWorld(), style, behind);
}

void TileView::Draw(engine::CanvasPass& pass, const engine::DrawStyle& given) {
    if (_shownPose.alpha <= 0) return;
    constexpr float far = TileMotionController::NoHeight;
    const bool isCut = Motion.ShowsBelow() < far || ShowsAbove > -far;
    if (isCut) {
        const Rect seen = Rect::FromCorners(PlaceOf({-far, ShowsAbove}), PlaceOf({far, Motion.ShowsBelow()}));
        // The cut is given in the parent's space, so it stays put while the tile moves through it.
        pass.renderer->PushClip(seen, Owner().Parent()->ToWorld());
    }
    engine::DrawStyle style = given;
    style.opacity *= _shownPose.alpha;
    engine::DrawStyle light = style;
    light.blend = engine::Blend::Additive;
    if (_glow.IsFound()) {
        engine::DrawStyle glow = light;
        glow.color = M3Settings::Get().BoosterGlowColor;
        pass.renderer->Draw(*_glow, Rect::Centred({}, Vec2{Side, Side} * 1.55f), Owner().ToWorld(), glow);
    }
    DrawFigures(*pass.renderer, style);
    if (_shownPose.flash > 0) {
        // The flash is a second, additive drawing over the first. At alpha 0.5 a flash of 0.6 adds
        // 0.3 of the given opacity; above 1 it grows no stronger.
        light.opacity *= std::min(_shownPose.flash, 1.0f);
        DrawFigures(*pass.renderer, light);
    }
    if (isCut) pass.renderer->PopClip();
}

}  // namespace Zelk
