/*
 * Listens to the button beside it from enable to disable, and answers each tap with a sound and a
 * haptic. An empty sound name, a cleared haptic flag or a missing vibrations wrapper leaves out
 * its part.
 */
#include "ui/buttons/ButtonSound.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(ButtonSound, BASE(ContextedUiBehaviour), FIELD(sound), FIELD(haptic), FIELD(impact));

void ButtonSound::OnEnable() {
    LazyInit();
    if (auto* button = GetComponent<engine::Button>()) button->Tapped.Add(this, &ButtonSound::OnTapped);
}

void ButtonSound::OnDisable() {
    if (auto* button = GetComponent<engine::Button>()) button->Tapped.Remove(this, &ButtonSound::OnTapped);
}

void ButtonSound::OnTapped() {
    if (!sound.empty()) AudioProxy::PlaySound(sound);
    if (haptic && _vibrations) _vibrations->PlayHaptic(impact);
}

}  // namespace Zelk
