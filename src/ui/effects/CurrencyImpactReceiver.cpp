/*
 * Plays the animator trigger, sound, haptic and overlay effect for one landed piece.
 */
#include "ui/effects/CurrencyImpactReceiver.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(CurrencyImpactReceiver, BASE(ContextedUiBehaviour), FIELD(_animator), FIELD(_pathUid), FIELD(_soundId),
         FIELD(_effectToSpawn), FIELD(_hapticType));

void CurrencyImpactReceiver::Receive(int coinIndex, int renderCount, engine::Vec3 position) {
    LazyInit();
    // The index counts from 0, so of 3 pieces 0 and 1 give "Hit" and 2 gives "Completed".
    if (_animator) _animator->SetTrigger(coinIndex + 1 < renderCount ? "Hit" : "Completed");
    AudioProxy::PlaySound(_soundId);
    if (_vibrations) _vibrations->PlayHaptic(_hapticType);
    OverlayEffectRenderer::Instance().SpawnEffect(_effectToSpawn, position);
}

}  // namespace Zelk
