#pragma once

#include <memory>
#include <string>

namespace Zelk {

struct AudioContextSettings;

// What AudioProxy stands in front of. One player is all three; a test may put its own there.
class ISoundsPlayer {
public:
    virtual ~ISoundsPlayer() = default;
    virtual void PlayRandomSound(const std::string& startingWith, bool loop) = 0;
    virtual void PlaySound(const std::string& soundId, bool loop, bool allowDuplicate) = 0;
    virtual void StopSound(const std::string& soundId) = 0;
    virtual void StopAllSounds() = 0;
};

class IMusicPlayer {
public:
    virtual ~IMusicPlayer() = default;
    virtual std::string CurrentMusicId() const = 0;  // empty while there is none
    virtual void PlayMusic(const std::string& musicId, bool loop) = 0;
    virtual void StopMusic() = 0;
    virtual void MuteMusic(bool value) = 0;
    virtual void StopMusicImmediately() = 0;
};

class IAudioConfigurable {
public:
    virtual ~IAudioConfigurable() = default;
    virtual void AddContext(const AudioContextSettings& settings) = 0;
    virtual void RemoveContext(const AudioContextSettings& settings) = 0;
    // In decibels.
    virtual void SetMixerValue(const std::string& mixerName, const std::string& valueName, float value) = 0;
    virtual float GetMixerValue(const std::string& mixerName, const std::string& valueName) const = 0;
};

}  // namespace Zelk
