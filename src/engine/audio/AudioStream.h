#pragma once

#include "engine/audio/OggFile.h"

#include <array>

namespace engine {

// A long clip, decoded just ahead of where it is heard: a minute of music would take ten megabytes as a whole.
class AudioStream {
public:
    AudioStream(const std::filesystem::path& file, size_t frames) : _file(file), _frames(frames) {}

    // Both sides of a frame. The count goes on through the laps of a loop, and may go back by a few frames only.
    const int16_t* At(size_t frame) {
        while (_decoded <= frame) DecodeMore();
        return &_ring[frame % RingFrames * 2];
    }

private:
    static constexpr size_t RingFrames = 2048;
    void DecodeMore();

    OggFile _file;
    size_t _frames, _decoded = 0;
    std::array<int16_t, RingFrames * 2> _ring{};
};

}  // namespace engine
