#pragma once

#include "match3/view/BoardEffect.h"
#include "match3/view/FxType.h"
#include "match3/view/LightningBoltEffect.h"

#include <map>

namespace Zelk {

// The fireworks of the board: pooled views that go back by themselves. Places are cells. What is missing among them is
// logged once and does not show; nothing ever waits for an effect.
class FxRenderer {
public:
    // An object for each ContainerType.
    using Containers = std::array<base::Ref<engine::SceneObject>, 3>;
    // Where something is after so many seconds.
    using Way = std::function<engine::Vec2(float)>;

    FxRenderer(const Containers& containers, LightningBoltEffect& bolts) : _containers(containers), _bolts(&bolts) {}

    // Makes ahead what a level may need, so that the first blast comes without a hitch.
    void Prepare(std::span<const FxType> types);

    void Spawn(FxType type, engine::Vec2 cells, const FxOptionalParameters& parameters = {});
    // Along a way, for the duration of the parameters.
    void Fly(FxType type, Way way, const FxOptionalParameters& parameters);
    void SpawnLightning(const LightningBoltEffect::Bolt& bolt) { _bolts->Add(bolt); }
    // All of that type that still last begin to fade.
    void Stop(FxType type);

    void Update(float seconds);
    // The turn is cut short: what would still go on fades. Bursts play to their end.
    void Complete();
    // Everything is gone at once.
    void Clear();
    int CountOf(FxType type) const;
    bool IsEmpty() const { return _playing.empty() && _bolts->Count() == 0; }

private:
    struct Playing {
        FxType type;
        base::Ref<BoardEffect> effect;
        Way way;
        float duration, age = 0;
    };
    engine::GoPool* PoolOf(FxType type);
    void Add(FxType type, engine::Vec2 cells, Way way, const FxOptionalParameters& parameters);
    static void Follow(const Playing& playing);
    static void Fade(Playing& playing);

    Containers _containers;
    base::Ref<LightningBoltEffect> _bolts;
    std::map<FxType, engine::Asset<engine::Template>> _templates;
    std::map<FxType, std::unique_ptr<engine::GoPool>> _pools;  // null: there is no such view
    std::vector<Playing> _playing;
};

}  // namespace Zelk
