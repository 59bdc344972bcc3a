#include "engine/audio/Audio.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "base/Log.h"
#include "engine/audio/AudioVoice.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <dlfcn.h>

#include <algorithm>
#include <cmath>

// Each voice plays on a channel of SDL_mixer, which adds the channels up. Its own samples know neither pitch nor a
// volume that glides, and must be decoded as a whole, so a channel loops over a stretch of silence and the voice writes
// its sound into that. SDL_mixer calls back under its own lock: never call it while holding ours.
namespace engine {

namespace {

// Short enough that a touch and its sound are one: 512 frames are 12 ms.
constexpr int DeviceFrames = 512;
// A new volume is reached within so many: too fast to notice, too slow to click.
constexpr size_t VolumeFrames = 256;
constexpr size_t FrameBytes = 2 * sizeof(float);

struct Playing {
    std::shared_ptr<AudioVoice> voice;
    int channel = -1;  // none without a device
};

std::mutex mutex;
std::vector<Playing> playing;  // main thread only, so that no clip is freed on the device's
Mix_Chunk* silence = nullptr;  // while there is a device
bool isPaused = false;

// Leaves quiet sound alone and bends what many sounds together would cut off.
void Soften(float* samples, size_t frames) {
    constexpr float knee = 0.7f;
    for (float* sample = samples; sample != samples + 2 * frames; sample++) {
        const float over = (std::abs(*sample) - knee) / (1 - knee);
        if (over > 0) *sample = std::copysign(knee + (1 - knee) * over / (1 + over), *sample);
    }
}

void Write(AudioVoice& voice, float* to, size_t frames) {
    const auto lock = Audio::Lock();
    for (size_t at = 0; at < frames; at += VolumeFrames) voice.Mix(to + 2 * at, std::min(VolumeFrames, frames - at));
}

void OnChannel(int, void* samples, int bytes, void* voice) {
    Write(*static_cast<AudioVoice*>(voice), static_cast<float*>(samples), size_t(bytes) / FrameBytes);
}

void OnSum(void*, Uint8* samples, int bytes) { Soften(reinterpret_cast<float*>(samples), size_t(bytes) / FrameBytes); }

void GiveChannel(Playing& one) {
    if (Mix_GroupAvailable(-1) < 0) Mix_AllocateChannels(2 * Mix_AllocateChannels(-1));
    one.channel = Mix_PlayChannel(-1, silence, -1);
    if (one.channel < 0) return;
    if (isPaused) Mix_Pause(one.channel);
    Mix_RegisterEffect(one.channel, OnChannel, nullptr, one.voice.get());
}

bool IsOver(const Playing& one) {
    const auto lock = Audio::Lock();
    return one.voice->isOver;
}

void Ignore(const char*, int, const char*, int, const char*, ...) {}

// Without a sound card ALSA writes eight lines that help nobody.
void HushDriver() {
    using Handler = void (*)(const char*, int, const char*, int, const char*, ...);
    const auto set = reinterpret_cast<int (*)(Handler)>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
    if (set) set(Ignore);
}

// Each frame: frees the channels of what has ended, and without a device moves the voices on by the frame's time.
struct Upkeep : base::Object {
    Upkeep() { base::Frame::Update.Add(this, &Upkeep::OnUpdate); }
    ~Upkeep() override { Audio::Close(); }

    void OnUpdate() {
        if (!silence) PassTime();
        std::erase_if(playing, [](const Playing& one) {
            if (!IsOver(one)) return false;
            if (one.channel >= 0) Mix_HaltChannel(one.channel);
            return true;
        });
    }
    void PassTime() {
        float nowhere[2 * DeviceFrames];
        due += double(base::Clock::RealDelta()) * AudioClip::Rate;
        for (; due >= 1; due -= DeviceFrames) Audio::Mix(nowhere, size_t(std::min(due, double(DeviceFrames))));
        due = std::max(due, 0.0);
    }
    double due = 0;  // frames of sound
};

}  // namespace

bool Audio::Open() {
    if (silence) return true;
    HushDriver();
    const bool hasDriver = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    if (!hasDriver || Mix_OpenAudioDevice(AudioClip::Rate, AUDIO_F32SYS, 2, DeviceFrames, nullptr, 0) != 0) {
        base::LogWarning("No sound: {}", SDL_GetError());
        if (hasDriver) SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    static float zeros[2 * DeviceFrames];
    silence = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(zeros), sizeof zeros);
    Mix_SetPostMix(OnSum, nullptr);
    for (Playing& one : playing) GiveChannel(one);
    return true;
}

void Audio::Close() {
    if (!silence) return;
    Mix_HaltChannel(-1);
    for (Playing& one : playing) one.channel = -1;
    Mix_FreeChunk(std::exchange(silence, nullptr));
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Audio::SetPaused(bool paused) {
    isPaused = paused;
    if (silence) paused ? Mix_Pause(-1) : Mix_Resume(-1);
}

void Audio::Mix(float* to, size_t frames) {
    std::fill_n(to, 2 * frames, 0.0f);
    for (const Playing& one : playing) {
        if (one.channel < 0) Write(*one.voice, to, frames);
    }
    Soften(to, frames);
}

std::unique_lock<std::mutex> Audio::Lock() { return std::unique_lock(mutex); }

void Audio::Add(std::shared_ptr<AudioVoice> voice) {
    static Upkeep upkeep;
    // Nobody wants to hear it later, with all the others.
    if (isPaused && !voice->isLoop) {
        const auto lock = Lock();
        voice->isOver = true;
        return;
    }
    playing.push_back({std::move(voice)});
    if (silence) GiveChannel(playing.back());
}

}  // namespace engine
