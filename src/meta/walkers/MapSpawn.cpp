/*
 * Turns what a walker is told, an animation type, a direction and a position, into the state of
 * its skeleton and view. SetAnimation and SetTranslation may come in either order: both end in
 * ApplyState, which does nothing until an animation is chosen and restarts the skeleton only when
 * the name changes. Animate counts the rounds of that animation, and Show carries position and
 * opacity over to the view.
 */
#include "meta/walkers/MapSpawn.h"

#include "base/Error.h"
#include "base/Random.h"
#include "engine/motion/Skeleton.h"
#include "engine/ui/CanvasPart.h"
#include "meta/city/map/MapLoadable.h"
#include "meta/walkers/WayPointGraph.h"

namespace Zelk {

// Up and to the right is the back as drawn, up and to the left its mirror image; down to the left
// is the front as drawn, down to the right its mirror image. Of the borders, (1, 0) shows the
// back, while (-1, 0) and (0, 0) show the front, all unmirrored.
SpawnState SpawnState::DefineForMap(engine::Vec2 direction) {
    // NaN fails each comparison below and would pass for a real direction.
    if (std::isnan(direction.x) || std::isnan(direction.y)) throw base::BadData("Can't define Spawn State!");
    if (direction.x <= 0) return {.IsBack = direction.y > 0, .IsFlip = direction.y > 0};
    return {.IsBack = direction.y >= 0, .IsFlip = direction.y < 0};
}

MapSpawn::MapSpawn(std::shared_ptr<const SpawnConfig> kind, engine::SceneObject& view)
    : _config(std::move(kind)), _skeleton(view.GetComponent<engine::Skeleton>()) {
    // Stays hidden until Show finds it in view.
    view.SetActive(false);
    if (!_skeleton)
        throw base::BadData("Asset " + _config->Prefab + " does not have skeleton graphic in its root object");
    _group = &view.AddComponent<engine::CanvasGroup>();
    _group->catchesTouches = false;
}

engine::SceneObject& MapSpawn::View() const { return _skeleton->Owner(); }

void MapSpawn::Activate(engine::Vec2 position) {
    _position = position;
    const auto& skins = _skeleton->motion->skins;
    // The figure as it was drawn is one of the choices.
    const int choice = base::Random::Shared().Range(0, int(skins.size()) + 1);
    _skeleton->SetSkin(choice == 0 ? "" : std::next(skins.begin(), choice - 1)->first);
}

void MapSpawn::Disactivate() {
    View().SetActive(false);
    _animation = nullptr;
    // Otherwise ApplyState would take the old name for one still playing and not set it again when
    // the walker is reused.
    _playing.clear();
}

void MapSpawn::SetAnimation(const std::string& animationType) {
    const auto ofType = [&](std::string_view type) {
        std::vector<const PBConfig::AnimationPairData*> pairs;
        for (const auto& pair : _config->Animations) {
            if (pair.AnimationType == type) pairs.push_back(&pair);
        }
        return pairs;
    };
    auto pairs = ofType(animationType);
    if (pairs.empty())
        pairs =
            ofType(SpawnConst::IsWalkAnimation(animationType) ? SpawnConst::WALK_DEFAULT : SpawnConst::IDLE_DEFAULT);
    if (pairs.empty()) throw base::BadData(_config->Uid + " has no animation for " + animationType);
    // Points into the rows of _config, which this object keeps alive.
    _animation = pairs[size_t(base::Random::Shared().Range(0, int(pairs.size())))];
    ApplyState();
}

void MapSpawn::SetTranslation(engine::Vec2 direction) {
    _direction = direction;
    ApplyState();
}

void MapSpawn::ApplyState() {
    if (!_animation) return;
    const SpawnState state = SpawnState::DefineForMap(_direction);
    _skeleton->mirrored = state.IsFlip;
    const std::string& name = state.IsBack ? _animation->Backward : _animation->Forward;
    // A turn that only mirrors the figure ends here, so the round goes on undisturbed.
    if (name == _playing) return;
    if (!_skeleton->Has(name)) throw base::BadData(_config->Prefab + " has no animation " + name);
    _skeleton->animation = _playing = name;
    _skeleton->Set(name);
    _roundLength = _skeleton->Duration(name);
    // Two rounds, as the first does not count: at 2 seconds a round, Animate first reports an end
    // after 4, then after each 2.
    _untilRoundEnds = 2 * _roundLength;
}

bool MapSpawn::Animate(float seconds) {
    _untilRoundEnds -= seconds;
    if (_untilRoundEnds > 0) return false;
    // The overshoot is taken off the next round: 0.25 too late in a round of 1 leaves 0.75. After
    // a step longer than a round it stops at zero, so one call reports one end at most.
    _untilRoundEnds = std::max(_untilRoundEnds + _roundLength, 0.0f);
    return true;
}

void MapSpawn::Show(const engine::Rect& view, float opacity) {
    constexpr float tallest = 300, shadow = 40;
    View().SetActive(IsInView(view, _position.y - shadow, _position.y + tallest));
    View().SetLocalPosition(_position);
    _group->alpha = opacity;
}

}  // namespace Zelk
