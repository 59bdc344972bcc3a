#pragma once

#include "base/Object.h"
#include "config/tables/Walkers.h"
#include "engine/Math.h"

#include <memory>

namespace engine {
class CanvasGroup;
class SceneObject;
class Skeleton;
}  // namespace engine

namespace Zelk {

// Figures are drawn twice: coming down to the left, and going up to the right. The other ways are their mirror images.
struct SpawnState {
    bool IsBack = false, IsFlip = false;

    static SpawnState DefineForMap(engine::Vec2 direction);
    bool operator==(const SpawnState&) const = default;
};

// One walker: where it stands, which way it looks and what it plays. Where it goes is its BehaviorController's affair.
class MapSpawn {
public:
    MapSpawn(std::shared_ptr<const SpawnConfig> kind, engine::SceneObject& view);

    void Activate(engine::Vec2 position);  // in any one of its skins
    void Disactivate();
    // One of the kind's animations of that type, or else of the default type for walking or for standing.
    void SetAnimation(const std::string& animationType);
    void SetTranslation(engine::Vec2 direction);
    void MoveTo(engine::Vec2 position) { _position = position; }
    // Lets the time pass: whether a round of the animation ended. The first after each change does not count.
    bool Animate(float seconds);
    // Out of view it goes on walking, but is neither posed nor drawn.
    void Show(const engine::Rect& view, float opacity);

    engine::Vec2 CurrentPosition() const { return _position; }
    engine::Vec2 Direction() const { return _direction; }
    float Velocity() const { return _animation ? _animation->Velocity : 0; }
    const std::string& AnimationName() const { return _playing; }
    engine::SceneObject& View() const;

private:
    void ApplyState();

    std::shared_ptr<const SpawnConfig> _config;
    base::Ref<engine::Skeleton> _skeleton;
    base::Ref<engine::CanvasGroup> _group;
    const PBConfig::AnimationPairData* _animation = nullptr;
    engine::Vec2 _position, _direction;
    std::string _playing;
    float _roundLength = 0, _untilRoundEnds = 0;
};

}  // namespace Zelk
