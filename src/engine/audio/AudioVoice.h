#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioStream.h"

namespace engine {

// One playing of a clip. The mixing thread moves it on; all fields are read and written under Audio's lock.
class AudioVoice {
public:
    explicit AudioVoice(std::shared_ptr<AudioClip> clip);

    std::shared_ptr<AudioMixerGroup> group;
    double position = 0;  // in frames
    float volume = 1;
    float pitch = 1;
    bool isLoop = false;
    bool isEnding = false;  // fades out within this stretch, so that no click is heard
    bool isOver = false;

    // Adds its next frames to a stretch of sound, left and right in turn.
    void Mix(float* to, size_t frames);

private:
    const int16_t* At(size_t frame);

    std::shared_ptr<AudioClip> _clip;
    std::unique_ptr<AudioStream> _stream;  // of a long clip
    size_t _lapped = 0;                    // frames in the laps that a loop has behind it
    float _gain = -1;                      // that of the last frame; none before the first
};

}  // namespace engine
