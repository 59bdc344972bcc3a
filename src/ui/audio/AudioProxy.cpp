/*
 * Forwards static audio calls to whichever players are set, and drops them while there are none.
 * Sounds, music and mixer settings each go through their own pointer, so each call checks just the
 * one it needs. The set of suppressed sounds belongs to the proxy and outlives a change of
 * players.
 */
#include "ui/audio/AudioProxy.h"

#include "ui/audio/AudioConstants.h"

namespace Zelk {

void AudioProxy::SetInstances(IAudioConfigurable* audioConf, IMusicPlayer* music, ISoundsPlayer* sounds) {
    _audioConf = audioConf;
    _musicPlayer = music;
    _soundsPlayer = sounds;
}

void AudioProxy::PlaySound(const std::string& soundId, bool loop, bool allowDuplicate) {
    // Suppression only keeps new sounds from starting; one that plays already goes on.
    if (_soundsPlayer && !_suppressedSounds.contains(soundId)) _soundsPlayer->PlaySound(soundId, loop, allowDuplicate);
}

void AudioProxy::PlayRandomSound(const std::string& startingWith, bool loop) {
    // The beginning itself is compared, not the id picked later: suppressing "Match4" does not
    // keep "Match" from picking it.
    if (_soundsPlayer && !_suppressedSounds.contains(startingWith)) _soundsPlayer->PlayRandomSound(startingWith, loop);
}

void AudioProxy::StopSound(const std::string& soundId) {
    if (_soundsPlayer) _soundsPlayer->StopSound(soundId);
}

void AudioProxy::StopAllSounds() {
    if (_soundsPlayer) _soundsPlayer->StopAllSounds();
}

void AudioProxy::PlayMusic(const std::string& musicId, bool loop) {
    if (_musicPlayer) _musicPlayer->PlayMusic(musicId, loop);
}

std::string AudioProxy::CurrentMusicId() { return _musicPlayer ? _musicPlayer->CurrentMusicId() : ""; }

void AudioProxy::StopMusic() {
    if (_musicPlayer) _musicPlayer->StopMusic();
}

void AudioProxy::StopMusicImmediately() {
    if (_musicPlayer) _musicPlayer->StopMusicImmediately();
}

void AudioProxy::MuteMusic(bool value) {
    if (_musicPlayer) _musicPlayer->MuteMusic(value);
}

void AudioProxy::SetMixerVolume(const std::string& mixerName, const std::string& paramName, float linearValue) {
    // A linear 0.5 becomes about -6 dB, and anything below 0.01 becomes -80 dB.
    if (_audioConf) _audioConf->SetMixerValue(mixerName, paramName, AudioConstants::ToDecibels(linearValue));
}

float AudioProxy::GetMixerValue(const std::string& mixerName, const std::string& valueName) {
    // Without a player the answer is 0, which in decibels is full volume and not silence.
    return _audioConf ? _audioConf->GetMixerValue(mixerName, valueName) : 0;
}

void AudioProxy::AddContext(const AudioContextSettings& settings) {
    if (_audioConf) _audioConf->AddContext(settings);
}

void AudioProxy::RemoveContext(const AudioContextSettings& settings) {
    if (_audioConf) _audioConf->RemoveContext(settings);
}

}  // namespace Zelk
