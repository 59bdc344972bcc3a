#include "engine/audio/Audio.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "base/Log.h"
#include "engine/audio/AudioVoice.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Short enough that a touch and its sound are one: 512 frames are 12 ms.
constexpr int DeviceFrames = 512;
// A new volume is reached within so many: too fast to notice, too slow to click.
constexpr size_t VolumeFrames = 256;

std::mutex mutex;
std::vector<std::shared_ptr<AudioVoice>> voices;
SDL_AudioDeviceID device = 0;

// Leaves quiet sound alone and bends what many sounds together would cut off.
float Soften(float sample) {
    constexpr float knee = 0.7f;
    const float loud = std::abs(sample);
    if (loud <= knee) return sample;
    const float over = (loud - knee) / (1 - knee);
    return std::copysign(knee + (1 - knee) * over / (1 + over), sample);
}

void Fill(void*, Uint8* to, int bytes) {
    Audio::Mix(reinterpret_cast<float*>(to), size_t(bytes) / (2 * sizeof(float)));
}

// Moves silent sources on by the time of each frame.
struct Silence : base::Object {
    Silence() { base::Frame::Update.Add(this, &Silence::OnUpdate); }
    void OnUpdate() {
        if (device != 0) return;
        float nowhere[2 * DeviceFrames];
        due += double(base::Clock::RealDelta()) * AudioClip::Rate;
        for (; due >= 1; due -= DeviceFrames) Audio::Mix(nowhere, size_t(std::min(due, double(DeviceFrames))));
        due = std::max(due, 0.0);
    }
    double due = 0;  // frames of sound
};

}  // namespace

bool Audio::Open() {
    if (device != 0) return true;
    SDL_AudioSpec wanted{};
    wanted.freq = AudioClip::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = DeviceFrames;
    wanted.callback = Fill;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device == 0) {
        base::LogWarning("No sound: {}", SDL_GetError());
        return false;
    }
    SDL_PauseAudioDevice(device, 0);
    return true;
}

void Audio::Close() {
    if (device == 0) return;
    SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    device = 0;
}

void Audio::SetPaused(bool paused) {
    if (device != 0) SDL_PauseAudioDevice(device, paused);
}

void Audio::Mix(float* to, size_t frames) {
    std::fill_n(to, 2 * frames, 0.0f);
    for (size_t at = 0; at < frames; at += VolumeFrames) {
        const auto lock = Lock();
        for (const auto& voice : voices) voice->Mix(to + 2 * at, std::min(VolumeFrames, frames - at));
        std::erase_if(voices, [](const auto& voice) { return voice->isOver; });
    }
    for (size_t i = 0; i < 2 * frames; i++) to[i] = Soften(to[i]);
}

std::unique_lock<std::mutex> Audio::Lock() { return std::unique_lock(mutex); }

void Audio::Add(std::shared_ptr<AudioVoice> voice) {
    static Silence silence;
    const auto lock = Lock();
    voices.push_back(std::move(voice));
}

}  // namespace engine
