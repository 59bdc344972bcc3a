#include "ui/buttons/ButtonSound.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(ButtonSound, BASE(ContextedUiBehaviour), FIELD(sound), FIELD(haptic), FIELD(impact));

void ButtonSound::Refresh() {
    LazyInit();
    if (auto* button = GetComponent<engine::Button>()) button->Clicked.Add(this, &ButtonSound::OnClicked);
}

void ButtonSound::OnDisable() {
    if (auto* button = GetComponent<engine::Button>()) button->Clicked.Remove(this, &ButtonSound::OnClicked);
}

void ButtonSound::OnClicked() {
    if (!sound.empty()) AudioProxy::PlaySound(sound);
    if (haptic && _vibrations) _vibrations->PlayHaptic(impact);
}

}  // namespace Zelk
