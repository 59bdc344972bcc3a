#include "match3/view/FxRenderer.h"

#include "match3/view/TileView.h"

namespace Zelk {

using namespace engine;

static Vec3 PlaceOf(Vec2 cells) { return {(cells + Vec2{0.5f, 0.5f}) * TileView::Side}; }

void FxRenderer::Prepare() {
    if (!_layer || !Assets::IsOpen()) return;
    for (const char* view : {"board/Rocket", "board/Blast", "board/Bolt", "board/Propeller"})
        if (GoPool* pool = PoolOf(view)) pool->Prewarm(2);
    for (int kind = 1; kind < static_cast<int>(TileKinds::COUNT); kind++)
        BurstOf("board/match", ColourOf(static_cast<TileKinds>(kind)));
    for (const char* style : {"board/form", "streaks"}) BurstOf(style, White);
    for (const char* atlas : {"fx", "tiles"})
        if (const Asset<Atlas> pictures(atlas); pictures.IsFound())
            for (const std::string& name : pictures->sprites) Asset<Sprite>(name).Get();
}

Particles& FxRenderer::BurstOf(std::string_view style, const Color& color) {
    auto& particles = _bursts[{std::string(style), color.Packed()}];
    if (particles) return *particles;
    SceneObject& object = SceneObject::Create(std::string(style), _layer.Get());
    object.SetActive(false);
    auto& made = object.AddComponent<Particles>();
    made.motion = Asset<ParticleStyle>(style);
    made.plays = false;
    made.color = color;
    object.SetActive(true);
    particles = &made;
    return made;
}

void FxRenderer::Burst(std::string_view style, Vec2 cells, const Color& color, float amount) {
    if (!_layer) return;
    Particles& particles = BurstOf(style, color);
    particles.Owner().SetLocalPosition(PlaceOf(cells));
    if (particles.motion.Get()) particles.Emit(static_cast<int>(static_cast<float>(particles.motion->burst) * amount));
}

GoPool* FxRenderer::PoolOf(const std::string& view) {
    auto& pool = _pools[view];
    if (!pool) {
        const Asset<Template> made(view);
        if (!made.IsFound()) return nullptr;
        pool = std::make_unique<GoPool>(*made, _layer.Get());
    }
    return pool.get();
}

SceneObject* FxRenderer::Spawn(const std::string& view, Vec2 cells, float seconds) {
    GoPool* pool = _layer ? PoolOf(view) : nullptr;
    if (!pool) return nullptr;
    SceneObject& object = pool->Spawn(seconds);
    object.SetLocalPosition(PlaceOf(cells));
    return &object;
}

void FxRenderer::Fly(const std::string& view, float seconds, Way way, bool isTurned) {
    constexpr float afterglow = 0.4f;  // for trails and sparks
    SceneObject* object = Spawn(view, way(0), seconds + afterglow);
    if (!object) return;
    const auto show = [](SceneObject& flying, bool isShown) {
        for (SceneObject* part : flying.Children()) part->SetActive(isShown);
    };
    show(*object, true);
    if (auto* group = object->GetComponent<CanvasGroup>()) {
        group->alpha = 1;
        Tween::Fade(*object, 0, 0.12f).SetDelay(std::max(seconds - 0.12f, 0.0f));
    }
    base::Ref<SceneObject> flying = object;
    Tween::Value(object, 0.0f, seconds, seconds,
                 [flying, way, isTurned](float time) {
                     if (!flying) return;
                     const Vec2 place = way(time), ahead = way(time + 0.02f) - place;
                     flying->SetLocalPosition(PlaceOf(place));
                     if (isTurned && ahead != Vec2()) flying->SetLocalAngle(Degrees(std::atan2(ahead.y, ahead.x)));
                 })
        .SetEase(Ease::Linear)
        .OnComplete([flying, show] {
            if (flying) show(*flying, false);
        });
}

void FxRenderer::Bolt(Vec2 from, Vec2 to) {
    SceneObject* bolt = Spawn("board/Bolt", (from + to) / 2, 0.3f);
    if (!bolt || !bolt->Rect()) return;
    const Vec2 way = to - from;
    bolt->Rect()->SetSize({way.Length() * TileView::Side, bolt->Rect()->Size().y});
    bolt->SetLocalAngle(Degrees(std::atan2(way.y, way.x)));
}

Color FxRenderer::ColourOf(TileKinds kind) {
    static const std::pair<TileKinds, const char*> names[] = {
        {TileKinds::Green, "leaf-light"}, {TileKinds::Yellow, "sun"},        {TileKinds::Blue, "sky-light"},
        {TileKinds::Red, "berry-light"},  {TileKinds::Purple, "plum-light"}, {TileKinds::Orange, "carrot-light"},
    };
    for (const auto& [named, name] : names)
        if (named == kind) return Color::Parse(name).value_or(White);
    return White;
}

}  // namespace Zelk
