/*
 * Plays the effects over the board out of one pool per type. Spawn and Fly both end in Add, which
 * takes a view from its pool and enters it in _playing. Update then ages each entry, moves those
 * with a way, and hands the view back when its time is up. An entry with a duration above 0 lasts
 * until it is faded; one with 0 is a burst, or already fading, and ends by the lifetime of its
 * view.
 */
#include "match3/view/FxRenderer.h"

#include "engine/assets/Assets.h"
#include "match3/view/TileView.h"

namespace Zelk {

using namespace engine;

GoPool* FxRenderer::PoolOf(FxType type) {
    // The empty entry goes in before the view is looked up, so a type without one is found as null
    // from then on and not searched or logged again.
    const auto [found, isNew] = _pools.try_emplace(type);
    if (!isNew || !Assets::IsOpen()) return found->second.get();
    const std::string name = ToPrefabName(type);
    const Asset<Template> view = Assets::Has<Template>(name) ? Assets::LoadAtOnce<Template>(name) : nullptr;
    const BoardEffect* effect = view.IsFound() ? view->Model().GetComponent<BoardEffect>() : nullptr;
    if (!effect) {
        base::LogError("FxType key {} not found: {} is no effect", base::ToText(type), name);
        return nullptr;
    }
    _templates[type] = view;
    found->second = std::make_unique<GoPool>(*view, _containers[static_cast<size_t>(effect->container)].Get());
    return found->second.get();
}

void FxRenderer::Prepare(std::span<const FxType> types) {
    for (const FxType type : types)
        if (GoPool* pool = PoolOf(type)) pool->Prewarm(pool->Prefab().GetComponent<BoardEffect>()->stock);
}

void FxRenderer::Spawn(FxType type, Vec2 cells, const FxOptionalParameters& parameters) {
    Add(type, cells, nullptr, parameters);
}

void FxRenderer::Fly(FxType type, Way way, const FxOptionalParameters& parameters) {
    // Taken before the move, since way may already be empty by the time the other arguments are
    // worked out.
    const Vec2 start = way(0);
    Add(type, start, std::move(way), parameters);
}

void FxRenderer::Add(FxType type, Vec2 cells, Way way, const FxOptionalParameters& parameters) {
    GoPool* pool = PoolOf(type);
    if (!pool) return;
    auto& effect = pool->Spawn<BoardEffect>();
    effect.Owner().SetLocalPosition({TileView::PlaceOf(cells)});
    effect.Begin(parameters);
    _playing.push_back({type, &effect, std::move(way), parameters.duration});
    if (_playing.back().way) Follow(_playing.back());
}

void FxRenderer::Follow(const Playing& playing) {
    constexpr float moment = 0.02f;
    SceneObject& object = playing.effect->Owner();
    // Held at the duration, so that it waits at its goal while it lingers. The look ahead still
    // asks the way for up to 0.02 seconds more, so a way must have an answer there.
    const float time = std::min(playing.age, playing.duration);
    const Vec2 place = playing.way(time), ahead = playing.way(time + moment) - place;
    object.SetLocalPosition({TileView::PlaceOf(place)});
    if (playing.effect->turns && ahead != Vec2()) object.SetLocalAngle(Degrees(std::atan2(ahead.y, ahead.x)));
}

void FxRenderer::Fade(Playing& playing) {
    // Bursts and what fades already have no duration and are left alone, so fading twice does not
    // start the lifetime anew.
    if (playing.duration <= 0 || !playing.effect) return;
    playing.effect->Fade();
    playing.way = nullptr;
    playing.duration = playing.age = 0;
}

void FxRenderer::Update(float seconds) {
    constexpr float linger = 0.035f;  // until the burst that it ends in can be seen
    _bolts->Update(seconds);
    for (Playing& playing : _playing) {
        if (!playing.effect) continue;
        playing.age += seconds;
        if (playing.way) Follow(playing);
        if (playing.age >= playing.duration + linger) Fade(playing);
        // With a duration of 0.5 it fades once its age reaches 0.535; the age then counts from 0
        // again up to the lifetime.
        if (playing.duration > 0 || playing.age < playing.effect->lifetime) continue;
        GoPool::ReleaseToPool(&playing.effect->Owner());
        playing.effect = nullptr;
    }
    std::erase_if(_playing, [](const Playing& playing) { return !playing.effect; });
}

void FxRenderer::Stop(FxType type) {
    for (Playing& playing : _playing)
        if (playing.type == type) Fade(playing);
}

void FxRenderer::Complete() {
    _bolts->Clear();
    for (Playing& playing : _playing) Fade(playing);
}

void FxRenderer::Clear() {
    _bolts->Clear();
    for (const Playing& playing : std::exchange(_playing, {}))
        if (playing.effect) GoPool::ReleaseToPool(&playing.effect->Owner());
}

int FxRenderer::CountOf(FxType type) const {
    return static_cast<int>(
        std::count_if(_playing.begin(), _playing.end(), [type](const Playing& one) { return one.type == type; }));
}

}  // namespace Zelk
