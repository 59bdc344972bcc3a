#include "match3/view/TileView.h"

#include "engine/ui/Label.h"
#include "match3/rules/kinds/AdjacentHit.h"

namespace Zelk {

using engine::Rect;
using engine::Vec2;

DESCRIBE(TileView, BASE(engine::Graphic));

static std::string LowerCase(std::string text) {
    for (char& letter : text) letter = static_cast<char>(std::tolower(letter));
    return text;
}

std::string TileView::PictureOf(TileKinds kind, std::string_view prefix) {
    return std::string(prefix) + LowerCase(base::ToText(kind));
}

static TileKinds ColourOf(const TileLayer& layer, const Tile& tile) {
    if (layer.Colour == TileParamEnum::None) return tile.Kind;
    // What goes with any colour is white.
    const auto colour = static_cast<TileKinds>(tile.GetParam(layer.Colour));
    return colour > TileKinds::None ? colour : TileKinds::White;
}

std::string TileView::FillIn(std::string_view pattern, const TileLayer& layer, TileKinds colour) const {
    std::string name(pattern);
    const auto put = [&](std::string_view mark, const std::string& value) {
        if (const size_t at = name.find(mark); at != std::string::npos) name.replace(at, mark.size(), value);
    };
    put("{colour}", LowerCase(base::ToText(colour)));
    put("{count}", std::to_string(std::clamp(_tile.GetParam(layer.Count), layer.MinCount, layer.MaxCount)));
    put("{skin}", LowerCase(base::ToText(Skin)));
    return name;
}

static Rect Shrunk(const Rect& area, float share) { return Rect::Centred(area.Centre(), area.Size() * share); }

void TileView::UpdateView(const Tile& tile) {
    if (_tile.Id == tile.Id && _tile.IsSameAs(tile)) return;
    _tile = tile;
    Compose();
}

void TileView::Reset() {
    Motion = {};
    Animator = {};
    ShowsAbove = -TileMotionController::NoHeight;
    _tile = {};
    _layerState = TileLayerState::None;
    _shownAt = {-100, -100};
}

void TileView::Compose() {
    _layerState = ToLayerState(_tile);
    _pictures.clear();
    const Coords reach = _tile.Reach();
    const Vec2 farCell{static_cast<float>(reach.X), static_cast<float>(reach.Y)};
    _area = Rect::Centred(farCell * (Side / 2), Vec2{std::abs(farCell.x) + 1, std::abs(farCell.y) + 1} * Side);
    int number = 0;
    for (const TileLayer& layer : AllTileLayers()) {
        if (!Has(_layerState, layer.State)) continue;
        const TileKinds colour = ColourOf(layer, _tile);
        // A colour that is still open shows once it is known.
        if (colour <= TileKinds::None && layer.Sprite.ends_with("{colour}")) continue;
        if (layer.Hides) _pictures.clear();
        if (layer.Number != TileParamEnum::None) number = _tile.GetParam(layer.Number);
        const bool isLast = !layer.LastSprite.empty() && _tile.GetParam(layer.Count) == 1;
        _pictures.push_back(
            {engine::Asset<engine::Sprite>(FillIn(isLast ? layer.LastSprite : layer.Sprite, layer, colour)), _area});
        if (layer.Slots != TileParamEnum::None)
            AddSlots(layer);
        else if (!layer.Badge.empty() && colour > TileKinds::None)
            _pictures.push_back(
                {engine::Asset<engine::Sprite>(FillIn(layer.Badge, layer, colour)), Shrunk(_area, 0.6f)});
    }
    ShowNumber(number);
    StartIdling();
}

// Boosters that are ready to go off call for attention.
void TileView::StartIdling() {
    using enum TileGesture;
    const bool isReady = _tile.IsBoost() && !_tile.HasAnyArmor();
    _glow = isReady ? engine::Asset<engine::Sprite>("fx_soft") : nullptr;
    const bool isPropeller = _tile.Speciality == TileSpeciality::Propeller;
    const std::pair<TileGesture, bool> idles[] = {{BoosterIdle, isReady},
                                                  {PropellerIdle, isReady && isPropeller},
                                                  {Blink, Has(_layerState, TileLayerState::Blinking)}};
    for (const auto& [gesture, isWanted] : idles) {
        if (!isWanted)
            Animator.Stop(gesture);
        else if (!Animator.IsPlaying(gesture))
            Animator.Play(gesture, {.rounds = -1});
    }
}

void TileView::ShowNumber(int number) {
    auto* label = Owner().GetComponentInChildren<engine::Label>(true);
    if (label) label->Owner().SetActive(number > 0);
    if (number < 1) return;
    if (!label) {
        label = &engine::SceneObject::Create("Number", &Owner()).AddComponent<engine::Label>();
        label->style = engine::Asset<engine::LabelStyle>("button");
        label->outlineColor = engine::Color::Parse("berry-line");
        label->size = 40;
        label->raycastTarget = false;
        label->Owner().Rect()->SetSize({Side / 2, Side / 2});
    }
    label->text = std::to_string(number);
    label->Owner().SetLocalPosition({_area.At({1, 0}) + Vec2{-34, 36}});
}

void TileView::AddSlots(const TileLayer& layer) {
    const int rows = layer.SlotCount > 0 ? 2 : static_cast<int>(_area.height / Side);
    const int columns = layer.SlotCount > 0 ? layer.SlotCount / rows : static_cast<int>(_area.width / Side);
    const Rect inside = layer.SlotCount > 0 ? Shrunk(_area, 0.76f) : _area;
    const Vec2 size{inside.width / static_cast<float>(columns), inside.height / static_cast<float>(rows)};
    for (int slot = 0; slot < std::min(rows * columns, ColorSlots::Squids); slot++) {
        const auto colour = static_cast<TileKinds>(ColorSlots::Get(_tile.GetParam(layer.Slots), slot));
        if (colour == TileKinds::None) continue;
        const Vec2 corner{size.x * static_cast<float>(slot % columns), size.y * static_cast<float>(slot / columns)};
        const Rect place{inside.x + corner.x, inside.y + corner.y, size.x, size.y};
        _pictures.push_back({engine::Asset<engine::Sprite>(FillIn(layer.Badge, layer, colour)), Shrunk(place, 0.96f)});
    }
}

void TileView::Place(float seconds) {
    Animator.Update(seconds);
    const TileAnimator::Pose& pose = Animator.Now();
    if (Motion.Position() == _shownAt && pose == _shownPose) return;
    _shownAt = Motion.Position();
    _shownPose = pose;
    engine::SceneObject& object = Owner();
    object.SetLocalPosition({PlaceOf(_shownAt + pose.offset)});
    object.SetLocalScale({pose.alpha > 0 ? pose.scale : Vec2(), 1});  // its number goes with it
    if (pose.angle != object.LocalAngles().z) object.SetLocalAngle(pose.angle);
}

void TileView::DrawPictures(engine::Renderer& renderer, const engine::DrawStyle& style) const {
    const engine::Matrix& world = Owner().ToWorld();
    for (const Picture& picture : _pictures) {
        const engine::Sprite* sprite = picture.sprite.Get();
        if (!sprite) continue;
        const Rect& place = picture.place;
        if (sprite->border.Any()) {
            renderer.DrawSliced(*sprite, place, world, style);
            continue;
        }
        const float size = std::min(place.width / sprite->size.x, place.height / sprite->size.y);
        const Vec2 middle = place.Centre() - sprite->Bounds().Centre() * size;
        const bool isPlain = size == 1 && middle == Vec2{};
        const auto fit = [&] {
            return world * engine::Matrix::Translation({middle}) * engine::Matrix::Scaling({size, size, 1});
        };
        renderer.Draw(*sprite, isPlain ? world : fit(), style);
    }
}

void TileView::Draw(engine::CanvasPass& pass, const engine::DrawStyle& given) {
    if (_shownPose.alpha <= 0) return;
    constexpr float far = TileMotionController::NoHeight;
    const bool isCut = Motion.ShowsBelow() < far || ShowsAbove > -far;
    if (isCut) {
        const Rect seen = Rect::FromCorners(PlaceOf({-far, ShowsAbove}), PlaceOf({far, Motion.ShowsBelow()}));
        pass.renderer->PushClip(seen, Owner().Parent()->ToWorld());
    }
    engine::DrawStyle style = given;
    style.opacity *= _shownPose.alpha;
    engine::DrawStyle light = style;
    light.blend = engine::Blend::Additive;
    if (_glow.IsFound()) {
        engine::DrawStyle glow = light;
        glow.color = M3Settings::Get().BoosterGlowColor;
        pass.renderer->Draw(*_glow, Shrunk(_area, 1.55f), Owner().ToWorld(), glow);
    }
    DrawPictures(*pass.renderer, style);
    if (_shownPose.flash > 0) {
        light.opacity *= std::min(_shownPose.flash, 1.0f);
        DrawPictures(*pass.renderer, light);
    }
    if (isCut) pass.renderer->PopClip();
}

}  // namespace Zelk
