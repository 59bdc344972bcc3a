/*
 * Plays sounds from a pool of sources and music on a source of its own. AddContext fills the table
 * of clips by id, and must come before a sound or music of that list is asked for. PlaySound moves
 * a source from _idle to _playing, and OnUpdate or a stop call moves it back. Music changes go
 * through one fade, whose completion starts the next piece, stops or mutes. Volumes on sources are
 * linear, those on mixers are in decibels.
 */
#include "ui/audio/StandardAudioPlayer.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "config/IConfig.h"
#include "config/tables/Device.h"
#include "core/log/BDebug.h"
#include "ui/audio/AudioConstants.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

using base::Clock, engine::AudioSource, engine::Tween;

DESCRIBE(AudioClipData, FIELD(Id), FIELD(Clip));
DESCRIBE(AudioContextSettings, FIELD(MixerName), FIELD(Clips));
DESCRIBE(StandardAudioPlayer, BASE(engine::Component));

namespace {

constexpr double nearTolerance = 0.1;  // seconds within which the same sound is one
// A crowd of sounds is heard as a crowd, and hurts nobody. Of a sound that began several times in so many seconds, each
// further one is so many decibels softer.
constexpr double crowdTime = 0.5;
constexpr float crowdSoftening = -4;
// Different ones may be together as loud as so many; what comes on top is softer by what is too much.
constexpr float crowdLimit = 3;
// Not a limit: TakeSource adds more when these are all in use.
constexpr size_t sourcesAtStart = 20;
constexpr const char* calmMusicId = "Main";  // follows what is played only once

}  // namespace

StandardAudioPlayer& StandardAudioPlayer::Create(const Mixers& mixers) {
    auto& object = engine::SceneObject::Create("AudioPlayer");
    auto& player = object.AddComponent<StandardAudioPlayer>();
    for (const auto& mixer : mixers) player._mixers[mixer->Name()] = mixer;
    // Kept out of _idle, so that no sound can take the source of the music.
    player._music = &object.AddComponent<AudioSource>();
    for (size_t i = 0; i < sourcesAtStart; i++) player._idle.push_back(&object.AddComponent<AudioSource>());
    AudioProxy::SetInstances(&player, &player, &player);
    return player;
}

void StandardAudioPlayer::Configure(const IConfig& config) {
    for (const auto& [name, row] : config.Get<AudioMixerConfig>()) {
        // A mixer whose row has no volume keeps the one it has.
        const float* volume = row->ValuesDict.Find(AudioConstants::Volume);
        if (volume) SetMixerValue(name, AudioConstants::Volume, AudioConstants::ToDecibels(*volume));
    }
}

// --- Sounds ---

AudioSource& StandardAudioPlayer::TakeSource() {
    // A source added here joins the pool once it is given back.
    if (_idle.empty()) return Owner().AddComponent<AudioSource>();
    auto* source = _idle.back();
    _idle.pop_back();
    return *source;
}

// The caller must also drop the entry in _playing, or the source would be in use and idle at once.
void StandardAudioPlayer::GiveBack(AudioSource& source) {
    source.Stop();
    source.SetClip({});
    source.SetLoop(false);
    source.SetGroup(nullptr);
    _idle.push_back(&source);
}

void StandardAudioPlayer::PlaySound(const std::string& soundId, bool loop, bool allowDuplicate) {
    if (soundId.empty()) return;
    const double now = Clock::Time();
    int crowd = 0;
    float power = 0;
    for (const auto& playing : _playing) {
        const bool isSame = playing.id == soundId;
        // Without allowDuplicate one copy still in the list is enough to refuse; with it, only a
        // copy younger than 0.1 s is.
        if (isSame && (!allowDuplicate || now - playing.started < nearTolerance)) return;
        if (now - playing.started >= crowdTime) continue;
        if (isSame) crowd++;
        // Loudness is added up as the squares of the volumes, over all sounds begun in the last
        // half second, whatever their id.
        power += playing.source->Volume() * playing.source->Volume();
    }
    const Clip* found = _clips.Find(soundId);
    if (!found) return BDebug::LogWarning(LogCat::Audio, "Clip info of key {} is not found", soundId);
    // An id that is listed without a clip stays silent and causes no warning.
    if (!found->clip) return;
    AudioSource& source = TakeSource();
    _playing.push_back({soundId, &source, now});
    source.SetLoop(loop);
    source.SetClip(found->clip);
    // Three earlier sounds at full volume give 3, and the fourth still plays at 1. The fifth finds
    // 4 and gets the root of 3/4, about 0.87. The max keeps quiet moments from raising a volume
    // above 1.
    const float room = std::sqrt(crowdLimit / std::max(power, crowdLimit));
    // The second copy within the crowd time is at -4 dB, about 0.63, and the third at -8 dB, about
    // 0.4.
    source.SetVolume(room * AudioConstants::FromDecibels(crowdSoftening * float(crowd)));
    source.SetGroup(found->group);
    source.Play();
}

void StandardAudioPlayer::PlayRandomSound(const std::string& startingWith, bool loop) {
    std::vector<std::string> ids;
    for (const auto& [id, clip] : _clips) {
        if (id.starts_with(startingWith)) ids.push_back(id);
    }
    if (ids.empty()) return BDebug::LogError(LogCat::Audio, "Clip keys starting with {} are not found", startingWith);
    // Goes through PlaySound, so the pick may still be dropped if the same id has only just begun.
    PlaySound(ids[size_t(base::Random::Shared().Range(0, int(ids.size())))], loop, true);
}

void StandardAudioPlayer::StopSound(const std::string& soundId) {
    // The predicate runs once for each entry, so no source is given back twice. All copies of the
    // sound stop.
    std::erase_if(_playing, [&](const Playing& playing) {
        if (playing.id != soundId) return false;
        GiveBack(*playing.source);
        return true;
    });
}

void StandardAudioPlayer::StopAllSounds() {
    for (const auto& playing : _playing) GiveBack(*playing.source);
    _playing.clear();
}

void StandardAudioPlayer::OnUpdate() {
    std::erase_if(_playing, [&](const Playing& playing) {
        if (playing.source->IsPlaying()) return false;
        GiveBack(*playing.source);
        return true;
    });
    // A stopped piece has no clip and so does not count as ended. During a fade the completion
    // callback decides what comes next.
    const bool hasEnded = _music->Clip() && !_music->Loop() && !_music->IsPlaying() && !_fading.IsActive();
    // Asking first whether the clip is there avoids a warning on every update while no list has
    // it.
    if (hasEnded && _clips.contains(calmMusicId)) PlayMusic(calmMusicId, true);
}

// --- Music ---

Tween& StandardAudioPlayer::FadeMusic(float volume) {
    // All fades share _fading, so a new one takes over from the volume that the last one reached.
    _fading.Kill();
    _fading = Tween::Value(
        this, [this] { return _music->Volume(); }, [this](float now) { _music->SetVolume(now); }, volume,
        AudioConstants::MusicFadeTime);
    return _fading.SetRealTime();
}

void StandardAudioPlayer::PlayMusic(const std::string& musicId, bool loop) {
    const Clip* found = _clips.Find(musicId);
    if (!found) return BDebug::LogWarning(LogCat::Audio, "Clip info of key {} is not found", musicId);
    // Set before the check for the same clip, so asking again for the current piece changes its
    // looping without a restart.
    _music->SetLoop(loop);
    if (_music->Clip() && _music->Clip() == found->clip) return;
    if (!_music->IsPlaying()) return StartMusic(musicId, *found);
    // The clip is captured by value, because RemoveContext may erase its entry during the fade.
    // Until the fade is over CurrentMusicId still names the old piece.
    FadeMusic(0).OnComplete(this, [this, musicId, clip = *found] { StartMusic(musicId, clip); });
}

void StandardAudioPlayer::StartMusic(std::string musicId, Clip clip) {
    _currentMusicId = std::move(musicId);
    _music->SetClip(clip.clip);
    _music->SetGroup(clip.group);
    // Begins silent, so that the fade to 1 is heard as a fade in.
    _music->SetVolume(0);
    _music->Play();
    FadeMusic(1);
}

void StandardAudioPlayer::StopMusic() {
    // The piece and its id stay until the fade has run out.
    FadeMusic(0).OnComplete(this, [this] {
        StopMusicImmediately();
        _currentMusicId.clear();
    });
}

void StandardAudioPlayer::StopMusicImmediately() {
    _music->Stop();
    _music->SetLoop(false);
    // Without a clip OnUpdate sees no ended piece, and does not start the calm music after a stop.
    _music->SetClip({});
    _music->SetGroup(nullptr);
}

void StandardAudioPlayer::MuteMusic(bool value) {
    // Unmuting comes before the fade in, which would otherwise be unheard; muting waits until the
    // fade out is done.
    if (!value) _music->SetMute(false);
    auto& fading = FadeMusic(value ? 0 : 1);
    if (value) fading.OnComplete(this, [this] { _music->SetMute(true); });
}

// --- Lists of sounds and mixers ---

void StandardAudioPlayer::AddContext(const AudioContextSettings& settings) {
    if (settings.MixerName.empty())
        return BDebug::LogError(LogCat::Audio, "MixerName is null or empty for AudioContextSettings");
    auto* mixer = _mixers.Find(settings.MixerName);
    if (!mixer) return BDebug::LogError(LogCat::Audio, "Mixer {} not found", settings.MixerName);
    const auto group = (*mixer)->FindGroup("Master");
    for (const auto& data : settings.Clips) {
        // An id already present keeps its first clip and group. A new entry starts with 0 uses,
        // matches itself below and so gets 1.
        Clip& clip = _clips.try_emplace(data.Id, Clip{data.Clip, group}).first->second;
        if (clip.clip.Name() == data.Clip.Name()) {
            clip.uses++;
        } else {
            BDebug::LogError(LogCat::Audio, "AudioSettings duplicate key error for {}", data.Id);
        }
    }
}

void StandardAudioPlayer::RemoveContext(const AudioContextSettings& settings) {
    for (const auto& data : settings.Clips) {
        Clip* clip = _clips.Find(data.Id);
        // The names are compared as in AddContext, so a list whose clip was refused there does not
        // use up another list's count. The decrement stands last, to happen only after a match.
        if (clip && clip->clip.Name() == data.Clip.Name() && --clip->uses == 0) _clips.erase(data.Id);
    }
}

// The value is passed on as it is and must already be in decibels.
void StandardAudioPlayer::SetMixerValue(const std::string& mixerName, const std::string& valueName, float value) {
    auto* mixer = _mixers.Find(mixerName);
    if (mixer) {
        (*mixer)->SetFloat(valueName, value);
    } else {
        BDebug::LogError(LogCat::Audio, "SetMixerValue Mixer {} is not found", mixerName);
    }
}

float StandardAudioPlayer::GetMixerValue(const std::string& mixerName, const std::string& valueName) const {
    auto* mixer = _mixers.Find(mixerName);
    if (!mixer) {
        BDebug::LogError(LogCat::Audio, "GetMixerValue Mixer {} is not found", mixerName);
        return 0;
    }
    auto value = (*mixer)->GetFloat(valueName);
    if (!value) BDebug::LogError(LogCat::Audio, "[SoundMixer] Can't get {} or {}", valueName, mixerName);
    // A value that cannot be read also gives 0, so only the log tells it from a real 0 dB.
    return value.value_or(0);
}

}  // namespace Zelk
