#pragma once

#include <cstddef>
#include <memory>
#include <mutex>

namespace engine {

class AudioVoice;

// Mixes what all sources play. Until Open finds a sound device, nobody hears it, but time passes for the sources all
// the same: with the frames, so that tests and pictures of the game run in exact time.
class Audio {
public:
    // Plays through the device from now on. If there is none, one line in the log tells so, and the game is silent.
    static bool Open();
    static void Close();
    // While the application is in the background.
    static void SetPaused(bool paused);

    // Without a device: the next frames of sound, left and right in turn, between -1 and 1. For tests and recordings.
    static void Mix(float* to, size_t frames);

    // For sources and mixers.
    static std::unique_lock<std::mutex> Lock();
    static void Add(std::shared_ptr<AudioVoice> voice);
};

}  // namespace engine
