#pragma once

#include "engine/assets/Asset.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/scene/Component.h"

namespace engine {

class AudioVoice;

// Plays one clip at a time, until its object is switched off. What is set while it plays is heard at once.
class AudioSource : public Component {
public:
    DESCRIBED;
    ~AudioSource() override;

    const Asset<AudioClip>& Clip() const { return _clip; }
    void SetClip(Asset<AudioClip> clip);  // another one stops the old one
    const std::shared_ptr<AudioMixerGroup>& Group() const { return _group; }
    void SetGroup(std::shared_ptr<AudioMixerGroup> group);

    bool Loop() const { return _loop; }
    void SetLoop(bool loop);
    float Volume() const { return _volume; }  // 0 to 1
    void SetVolume(float volume);
    bool Mute() const { return _mute; }
    void SetMute(bool mute);
    float Pitch() const { return _pitch; }  // 1 as recorded, 2 an octave higher and twice as fast
    void SetPitch(float pitch);

    // From the start, also when it plays already. Silent without a clip or with one that is
    // missing, and on an object that is off.
    void Play() { PlayFrom(0); }
    void PlayFrom(float seconds);
    void Stop();
    bool IsPlaying() const;
    float Time() const;  // seconds into the clip

protected:
    void OnDisable() override { Stop(); }

private:
    void Update();

    Asset<AudioClip> _clip;
    std::shared_ptr<AudioMixerGroup> _group;
    std::shared_ptr<AudioVoice> _voice;  // the last playing, or none
    float _volume = 1, _pitch = 1;
    bool _loop = false, _mute = false;
};

}  // namespace engine
