/*
 * Adds one clip to the mix, from kept samples or a stream, blending neighbouring frames to allow
 * any pitch. Mix glides to the new volume, moves position on and sets isOver at the end of the
 * clip or after the fade of a stop.
 */
#include "engine/audio/AudioVoice.h"

#include "base/Log.h"

#include <cmath>

namespace engine {

AudioVoice::AudioVoice(std::shared_ptr<AudioClip> clip) : _clip(std::move(clip)) {
    AudioClip::Prepare(_clip);
    if (!_clip->_isStreamed) return;
    base::Guard([&] { _stream = std::make_unique<AudioStream>(_clip->_file, _clip->_frames); });
    isOver = !_stream;
}

// The frame behind the last one is the first again.
const int16_t* AudioVoice::At(size_t frame) {
    return _stream ? _stream->At(_lapped + frame) : &_clip->_samples[frame == _clip->_frames ? 0 : 2 * frame];
}

void AudioVoice::Mix(float* to, size_t frames) {
    const size_t size = _clip->_frames, ready = _stream ? size : _clip->_decoded.load(std::memory_order_acquire);
    // A new volume is reached by the end of the stretch, without a step.
    const float target = isEnding ? 0 : volume * (group ? group->Gain() : 1);
    // The first stretch starts at its full volume, without a fade.
    if (_gain < 0) _gain = target;
    const float change = (target - _gain) / float(frames);

    for (size_t i = 0; i < frames && !isOver; i++) {
        if (size_t(position) >= size) {
            if (!isLoop || size == 0) {
                isOver = true;
                break;
            }
            // Keeps the fraction, so the loop has no jolt: 1000.5 in a clip of 1000 frames becomes
            // 0.5. The stream counts on through _lapped.
            position = std::fmod(position, double(size));
            _lapped += size;
        }
        const size_t at = size_t(position), next = isLoop || at + 1 < size ? at + 1 : at;
        // Position stays put, so nothing is skipped while the worker catches up.
        if (ready < size && next >= ready) break;  // still being decoded: it waits
        const int16_t *here = At(at), *there = At(next);
        const float part = float(position - double(at));
        _gain += change;
        const float scale = _gain / 32768;
        to[2 * i] += scale * (float(here[0]) * (1 - part) + float(there[0]) * part);
        to[2 * i + 1] += scale * (float(here[1]) * (1 - part) + float(there[1]) * part);
        position += pitch;
    }
    _gain = target;
    if (isEnding) isOver = true;
}

}  // namespace engine
