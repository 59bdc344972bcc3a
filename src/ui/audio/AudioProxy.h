#pragma once

#include "base/Object.h"
#include "base/OrderedMap.h"
#include "ui/audio/AudioPlayers.h"

namespace Zelk {

// All that the game lets be heard, by the ids in the lists of sounds (docs/sound.md):
//
//     AudioProxy::PlaySound("Match4");
//     AudioProxy::PlayMusic("Main");
//
// Silent until there is a player, and while the game restarts.
class AudioProxy {
public:
    static void SetInstances(IAudioConfigurable* audioConf, IMusicPlayer* music, ISoundsPlayer* sounds);
    static bool IsInitialized() { return bool(_soundsPlayer); }

    // A sound may overlap itself, but never within a tenth of a second.
    static void PlaySound(const std::string& soundId, bool loop = false, bool allowDuplicate = true);
    // One of those whose ids begin so.
    static void PlayRandomSound(const std::string& startingWith, bool loop = false);
    static void StopSound(const std::string& soundId);
    static void StopAllSounds();
    // That id, or that beginning, is not played until the second one is called.
    static void SuppressSound(const std::string& soundId) { _suppressedSounds.insert(soundId); }
    static void StopSuppressingSound(const std::string& soundId) { _suppressedSounds.erase(soundId); }

    // Fades from what is playing to this.
    static void PlayMusic(const std::string& musicId, bool loop = true);
    static std::string CurrentMusicId();
    static void StopMusic();
    static void StopMusicImmediately();
    static void MuteMusic(bool value);

    // From 0 to 1.
    static void SetMixerVolume(const std::string& mixerName, const std::string& paramName, float linearValue);
    // In decibels.
    static float GetMixerValue(const std::string& mixerName, const std::string& valueName);

    // The sounds of a screen, while it is shown.
    static void AddContext(const AudioContextSettings& settings);
    static void RemoveContext(const AudioContextSettings& settings);

private:
    static inline base::OrderedSet<std::string> _suppressedSounds;
    static inline base::Ref<IAudioConfigurable> _audioConf;
    static inline base::Ref<IMusicPlayer> _musicPlayer;
    static inline base::Ref<ISoundsPlayer> _soundsPlayer;
};

}  // namespace Zelk
