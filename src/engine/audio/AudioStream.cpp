/*
 * Decodes the next piece of a clip into the ring, starting the file again at each lap.
 */
#include "engine/audio/AudioStream.h"

#include <algorithm>

namespace engine {

void AudioStream::DecodeMore() {
    const size_t inRing = _decoded % RingFrames, inLap = _decoded % _frames;
    if (inLap == 0 && _decoded > 0) _file.Rewind();
    // At most 1024 frames, and never across an end: at 1500 in the ring, 548.
    const size_t wanted = std::min({RingFrames / 2, RingFrames - inRing, _frames - inLap});
    const size_t count = _file.Read(&_ring[inRing * 2], wanted);
    // What a damaged file lacks is silent.
    if (count == 0) std::fill_n(&_ring[inRing * 2], wanted * 2, 0);
    _decoded += count > 0 ? count : wanted;
}

}  // namespace engine
