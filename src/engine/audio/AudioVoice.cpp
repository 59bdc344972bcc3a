#include "engine/audio/AudioVoice.h"

namespace engine {

void AudioVoice::Mix(float* to, size_t frames) {
    const size_t size = clip->_frames, ready = clip->_decoded.load(std::memory_order_acquire);
    const int16_t* samples = ready > 0 ? clip->_samples.data() : nullptr;  // until then they may still move
    // A new volume is reached by the end of the stretch, without a step.
    const float target = isEnding ? 0 : volume * (group ? group->Gain() : 1);
    if (_gain < 0) _gain = target;
    const float change = (target - _gain) / float(frames);

    for (size_t i = 0; i < frames && !isOver; i++) {
        size_t at = size_t(position), next = at + 1;
        if (at >= size) {
            if (!isLoop || size == 0) {
                isOver = true;
                break;
            }
            position -= double(size);
            at = size_t(position) % size;
            next = at + 1;
        }
        if (next >= size) next = isLoop ? 0 : at;
        if (std::max(at, next) >= ready) break;  // still being decoded: it waits
        const float part = float(position - double(at));
        _gain += change;
        const float scale = _gain / 32768;
        to[2 * i] += scale * (float(samples[2 * at]) * (1 - part) + float(samples[2 * next]) * part);
        to[2 * i + 1] += scale * (float(samples[2 * at + 1]) * (1 - part) + float(samples[2 * next + 1]) * part);
        position += pitch;
    }
    _gain = target;
    if (isEnding) isOver = true;
}

}  // namespace engine
