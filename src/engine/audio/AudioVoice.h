#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"

namespace engine {

// One playing of a clip. The mixing thread moves it on; all fields are read and written under Audio's lock.
class AudioVoice {
public:
    std::shared_ptr<AudioClip> clip;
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
    float _gain = -1;  // that of the last frame; none before the first
};

}  // namespace engine
