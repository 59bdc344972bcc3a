#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "hud/wallet/CurrencyFlightSettings.h"

namespace Zelk {

class CurrenciesAnimator;
class CurrencyImpactReceiver;

// So much of one currency is to be seen arriving.
struct CurrencyFlight {
    std::string currencyUid;
    int64_t amount = 0;
    std::string gameEventUid = {};
    std::optional<engine::Vec2> from = {};         // on the screen; none: its middle
    base::Ref<engine::SceneObject> instance = {};  // flies itself, instead of icons
    base::Delegate<float> started = {};            // with the seconds until the first landing
    base::Delegate<int64_t> landed = {};           // with the share of the amount that each icon carries
    base::Delegate<> finished = {};                // once, even if nothing could fly
};

// Flies the icons of one currency to their receiver.
class AnimateCurrencyCommand : public base::Object {
public:
    AnimateCurrencyCommand(CurrenciesAnimator& animator, CurrencyFlight flight, CurrencyFlightSettings settings);

    base::Async<> Execute(double startTime);
    void ForceComplete() { _forceCompleted = true; }  // all lands within a frame, and what has not left stays

private:
    using Path = CurrencyFlightSettings::Path;

    Path GetPath() const;
    base::Async<> Wait(double seconds);
    base::Async<> Render(Path path);
    base::Async<> ShowNumber(engine::Vec3 position);
    base::Async<> FlyIcon(int index, int count, Path path, float duration);
    void SetTriggersOf(engine::SceneObject& icon) const;
    base::Async<> ShowImpactFx(engine::Vec3 position);
    base::Async<> FlyInstance(Path path, float duration);
    base::Async<> Move(base::Ref<engine::SceneObject> object, Path path, float duration);
    void Land(int count, engine::Vec3 position);

    base::Ref<CurrenciesAnimator> _animator;
    base::Ref<CurrencyImpactReceiver> _receiver;
    CurrencyFlight _flight;
    CurrencyFlightSettings _settings;
    int _countFinished = 0;
    bool _forceCompleted = false;
};

}  // namespace Zelk
