#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/motion/Tween.h"
#include "ui/audio/AudioPlayers.h"

#include <deque>

namespace Zelk {

class IConfig;

// Plays everything that AudioProxy is asked for. It has an object of its own in the scene.
class StandardAudioPlayer : public engine::Component,
                            public ISoundsPlayer,
                            public IMusicPlayer,
                            public IAudioConfigurable {
public:
    DESCRIBED;
    using Mixers = std::vector<std::shared_ptr<engine::AudioMixer>>;

    // Makes it, and has AudioProxy use it from now on.
    static StandardAudioPlayer& Create(const Mixers& mixers);
    // The volumes that the table has for each mixer.
    void Configure(const IConfig& config);

    // --- ISoundsPlayer ---
    void PlayRandomSound(const std::string& startingWith, bool loop) override;
    void PlaySound(const std::string& soundId, bool loop, bool allowDuplicate) override;
    void StopSound(const std::string& soundId) override;
    void StopAllSounds() override;

    // --- IMusicPlayer ---
    std::string CurrentMusicId() const override { return _currentMusicId; }
    void PlayMusic(const std::string& musicId, bool loop) override;
    void StopMusic() override;
    void MuteMusic(bool value) override;
    void StopMusicImmediately() override;

    // --- IAudioConfigurable ---
    void AddContext(const AudioContextSettings& settings) override;
    void RemoveContext(const AudioContextSettings& settings) override;
    void SetMixerValue(const std::string& mixerName, const std::string& valueName, float value) override;
    float GetMixerValue(const std::string& mixerName, const std::string& valueName) const override;

    int PlayingSounds() const { return int(_playing.size()); }

protected:
    void OnUpdate() override;

private:
    struct Clip {
        engine::Asset<engine::AudioClip> clip;
        std::shared_ptr<engine::AudioMixerGroup> group;
        int uses = 0;  // one screen may come with the same list before the last one has left with it
    };
    struct Playing {
        std::string id;
        engine::AudioSource* source;
        double started;
    };

    engine::AudioSource& TakeSource();
    void GiveBack(engine::AudioSource& source);
    void StartMusic(std::string musicId, Clip clip);
    engine::Tween& FadeMusic(float volume);

    base::OrderedMap<std::string, std::shared_ptr<engine::AudioMixer>> _mixers;
    base::OrderedMap<std::string, Clip> _clips;  // by the ids of the sounds
    std::vector<Playing> _playing;               // the oldest first
    std::vector<engine::AudioSource*> _idle;
    engine::AudioSource* _music = nullptr;
    engine::Tween _fading;
    std::string _currentMusicId;
};

}  // namespace Zelk
