#pragma once

#include "base/Enum.h"
#include "core/context/IContext.h"
#include "engine/motion/Animator.h"
#include "engine/motion/GoPool.h"
#include "engine/ui/Label.h"

namespace Zelk {

ENUM(OverlayEffect, None, CurrencyHit, IncrementNumberText);

struct SingleEffectSetting {
    DESCRIBED;
    OverlayEffect Effect = OverlayEffect::None;
    float AutoReleaseTime = 1;  // below 0: until it is interrupted
    float LockTime = 0;         // before the same effect may come again at the same place
};

// content/settings/OverlayEffectSettings.json
struct OverlayEffectSettings {
    DESCRIBED;
    std::vector<SingleEffectSetting> _overlayEffectSettings;
    SingleEffectSetting _defaultSetting;

    const SingleEffectSetting& GetSetting(OverlayEffect effect) const;
};

struct IncrementNumberTextParams {
    std::string CurrencyUid;
    int64_t Number = 0;
};

// The "+25" that rises where a gain comes from.
class IncrementNumberTextEffectController : public engine::Component {
public:
    DESCRIBED;
    void Apply(const IncrementNumberTextParams& parameters);

private:
    base::Ref<engine::Label> _text;
    base::Ref<engine::Animator> _animator;
};

// A message: the player has cut the showing of a level's rewards short.
struct LevelRewardInterruptionEvent {};

// Short effects around things that fly to their counters, over screens and modals. Places are points of the screen.
// An interruption ends them, and lets what was still on its way land without any.
class OverlayEffectRenderer : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;
    using Parameters = std::optional<IncrementNumberTextParams>;

    static OverlayEffectRenderer& Instance();  // on the layer of the flights
    void InitializeByContext(IContext& context) override;

    void SpawnEffect(OverlayEffect effect, engine::Vec3 position, const Parameters& parameters = {});
    void SpawnDelayedEffect(float delay, OverlayEffect effect, engine::Vec3 position, Parameters parameters = {});

private:
    engine::GoPool* PoolOf(OverlayEffect effect);
    bool TryLock(const SingleEffectSetting& setting, engine::Vec3 position);
    void Interrupt(const LevelRewardInterruptionEvent&);

    struct Lock {
        OverlayEffect effect;
        engine::Vec3 position;
        double end;
    };
    engine::Asset<OverlayEffectSettings> _effectSettings;
    base::OrderedMap<OverlayEffect, engine::Asset<engine::Template>> _templates;
    base::OrderedMap<OverlayEffect, std::unique_ptr<engine::GoPool>> _poolMap;
    std::vector<Lock> _locks;
    std::vector<engine::Tween> _delayedEffectsList;
    double _quietUntil = 0;
};

}  // namespace Zelk
