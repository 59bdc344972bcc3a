#pragma once

#include "core/device/IVibrationsWrapper.h"
#include "ui/effects/OverlayEffectRenderer.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Beside a counter: what is seen, heard and felt when something lands on it.
class CurrencyImpactReceiver : public ContextedUiBehaviour {
public:
    DESCRIBED;
    const std::string& PathUid() const { return _pathUid; }  // of the way that leads here, if there is one

    // That piece of so many has landed.
    void Receive(int coinIndex, int renderCount, engine::Vec3 position);

protected:
    void InitWithContextInternal(IContext& context) override { _vibrations = context.Find<IVibrationsWrapper>(); }

private:
    base::Ref<engine::Animator> _animator;  // hears "Hit", and "Completed" at the last piece
    std::string _pathUid, _soundId = "CurrencyFlyEnd";
    OverlayEffect _effectToSpawn = OverlayEffect::CurrencyHit;
    ImpactPreset _hapticType = ImpactPreset::LightImpact;
    base::Ref<IVibrationsWrapper> _vibrations;
};

}  // namespace Zelk
