/*
 * Turns a Vorbis file into interleaved 16-bit stereo. The constructor opens the file and refuses
 * what does not fit, then Read() is called until it returns 0.
 */
#include "engine/audio/OggFile.h"

#include "base/Error.h"
#include "engine/audio/AudioClip.h"

#include <algorithm>
#include <cmath>

namespace engine {

OggFile::OggFile(const std::filesystem::path& path) {
    if (ov_fopen(path.c_str(), &_file) != 0) throw base::BadData(path.string() + " is no sound");
    const vorbis_info* info = ov_info(&_file, -1);
    if (ov_streams(&_file) != 1 || info->rate != AudioClip::Rate || info->channels < 1 || info->channels > 2) {
        // The destructor does not run when a constructor throws, so the file is closed here.
        ov_clear(&_file);
        throw base::BadData(path.string() + " is no sound of 44100 Hz with one or two channels");
    }
    _channels = info->channels;
}

size_t OggFile::Frames() { return size_t(std::max<ogg_int64_t>(0, ov_pcm_total(&_file, -1))); }

size_t OggFile::Read(int16_t* to, size_t frames) {
    float** sides = nullptr;
    int part = 0;
    long count = 0;
    do {
        count = ov_read_float(&_file, &sides, int(std::min<size_t>(frames, 4096)), &part);
    } while (count == OV_HOLE);  // a damaged page: the sound goes on behind it
    // With one channel, sides[_channels - 1] is sides[0], so mono goes to both sides; `to` needs
    // room for 2 * frames values.
    for (long i = 0; i < count; i++) {
        *to++ = Sample(sides[0][i]);
        *to++ = Sample(sides[_channels - 1][i]);
    }
    // Other errors are negative and end the sound as 0 does.
    return size_t(std::max(0l, count));
}

int16_t OggFile::Sample(float value) { return int16_t(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767)); }

}  // namespace engine
