#include "engine/audio/AudioClip.h"

#include "base/Async.h"
#include "base/Error.h"
#include "base/Log.h"
#include "engine/assets/Assets.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

class OggFile {
public:
    explicit OggFile(const std::filesystem::path& path) {
        if (ov_fopen(path.c_str(), &_file) != 0) throw base::BadData(path.string() + " is no sound");
        const vorbis_info* info = ov_info(&_file, -1);
        if (ov_streams(&_file) != 1 || info->rate != AudioClip::Rate || info->channels < 1 || info->channels > 2) {
            ov_clear(&_file);
            throw base::BadData(path.string() + " is no sound of 44100 Hz with one or two channels");
        }
        _channels = info->channels;
    }
    ~OggFile() { ov_clear(&_file); }
    OggFile(const OggFile&) = delete;

    size_t Frames() { return size_t(std::max<ogg_int64_t>(0, ov_pcm_total(&_file, -1))); }

    // Writes both sides of so many frames at most, and tells how many it were; none at the end.
    size_t Read(int16_t* to, size_t frames) {
        float** sides = nullptr;
        int part = 0;
        long count = 0;
        do {
            count = ov_read_float(&_file, &sides, int(std::min<size_t>(frames, 4096)), &part);
        } while (count == OV_HOLE);  // a damaged page: the sound goes on behind it
        for (long i = 0; i < count; i++) {
            *to++ = Sample(sides[0][i]);
            *to++ = Sample(sides[_channels - 1][i]);
        }
        return size_t(std::max(0l, count));
    }

    static int16_t Sample(float value) { return int16_t(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767)); }

private:
    OggVorbis_File _file;
    int _channels = 2;
};

}  // namespace

std::shared_ptr<AudioClip> AudioClip::Load(const std::filesystem::path& file) {
    std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->_name = file.stem().string();
    clip->_file = file;
    clip->_frames = OggFile(file).Frames();
    return clip;
}

std::shared_ptr<AudioClip> AudioClip::Make(std::string name, const std::vector<float>& samples) {
    std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->_name = std::move(name);
    clip->_frames = samples.size() / 2;
    for (float sample : samples) clip->_samples.push_back(OggFile::Sample(sample));
    clip->_decoded = clip->_frames;
    clip->_started = true;
    return clip;
}

void AudioClip::Prepare(const std::shared_ptr<AudioClip>& clip) {
    if (clip->_started.exchange(true)) return;
    base::RunOnWorker([clip] {
        base::Guard([&] { clip->Decode(); });
        // What a damaged or vanished file lacks is silent.
        clip->_decoded.store(clip->_samples.size() / 2, std::memory_order_release);
    });
}

void AudioClip::Decode() {
    _samples.resize(_frames * 2);
    OggFile file(_file);
    size_t done = 0;
    while (done < _frames) {
        const size_t count = file.Read(&_samples[done * 2], _frames - done);
        if (count == 0) break;
        done += count;
        _decoded.store(done, std::memory_order_release);
    }
}

static AssetKind SoundKind() {
    AssetKind kind;
    kind.name = "sound";
    kind.load = [](const AssetEntry& entry) -> AssetKind::Finish {
        return [clip = AudioClip::Load(entry.file)] { return clip; };
    };
    return kind;
}

}  // namespace engine

DEFINE_ASSET_KIND(engine::AudioClip, engine::SoundKind())
