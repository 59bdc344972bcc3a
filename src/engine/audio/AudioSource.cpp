/*
 * Turns the settings of a component into those of a voice that the mixer plays. PlayFrom makes a
 * new voice for each playing and shares it with Audio; the setters keep their value here and pass
 * it on through Update. As the mixing thread uses the same voice, its fields are touched under
 * Audio's lock once it has been added.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/Audio.h"
#include "engine/audio/AudioVoice.h"

#include <algorithm>

namespace engine {

DESCRIBE(AudioSource, BASE(Component), PROPERTY(Clip).Named("sound"), PROPERTY(Loop).Named("loop"),
         PROPERTY(Volume).Named("volume"), PROPERTY(Mute).Named("mute"), PROPERTY(Pitch).Named("pitch"), METHOD(Play),
         METHOD(Stop));

AudioSource::~AudioSource() { Stop(); }

void AudioSource::SetClip(Asset<AudioClip> clip) {
    if (clip == _clip) return;
    Stop();
    _clip = std::move(clip);
}

void AudioSource::SetGroup(std::shared_ptr<AudioMixerGroup> group) {
    _group = std::move(group);
    Update();
}

void AudioSource::SetLoop(bool loop) {
    _loop = loop;
    Update();
}

void AudioSource::SetVolume(float volume) {
    _volume = std::clamp(volume, 0.0f, 1.0f);
    Update();
}

void AudioSource::SetMute(bool mute) {
    _mute = mute;
    Update();
}

void AudioSource::SetPitch(float pitch) {
    _pitch = std::clamp(pitch, 0.1f, 4.0f);
    Update();
}

void AudioSource::PlayFrom(float seconds) {
    Stop();
    auto clip = IsActive() ? _clip.Share() : nullptr;
    if (!clip || seconds > clip->Length()) return;
    _voice = std::make_shared<AudioVoice>(std::move(clip));
    _voice->position = double(seconds) * AudioClip::Rate;
    // Before Add, so that the first stretch already has the right volume, pitch and loop; Add also
    // looks at isLoop.
    Update();
    Audio::Add(_voice);
}

void AudioSource::Stop() {
    if (!_voice) return;
    const auto lock = Audio::Lock();
    // Only marks the voice: Audio's share keeps it alive until it has faded out, even if this
    // source is destroyed.
    _voice->isEnding = true;
    _voice.reset();
}

bool AudioSource::IsPlaying() const {
    if (!_voice) return false;
    const auto lock = Audio::Lock();
    return !_voice->isOver;
}

float AudioSource::Time() const {
    if (!_voice) return 0;
    const auto lock = Audio::Lock();
    return float(_voice->position / AudioClip::Rate);
}

void AudioSource::Update() {
    if (!_voice) return;
    const auto lock = Audio::Lock();
    _voice->group = _group;
    // Mute leaves _volume alone, so that unmuting brings the old volume back.
    _voice->volume = _mute ? 0 : _volume;
    _voice->pitch = _pitch;
    _voice->isLoop = _loop;
}

}  // namespace engine
