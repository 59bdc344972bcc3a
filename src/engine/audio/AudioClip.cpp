/*
 * Makes clips from files or from samples and fills their sample buffer for the voices to read.
 * Load only measures the file; Prepare later has a worker run Decode, which raises _decoded as
 * frames become readable. Streamed clips skip that buffer altogether.
 */
#include "engine/audio/AudioClip.h"

#include "base/Async.h"
#include "base/Log.h"
#include "engine/assets/Assets.h"
#include "engine/audio/OggFile.h"

namespace engine {

std::shared_ptr<AudioClip> AudioClip::Load(const std::filesystem::path& file) {
    std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->_name = file.stem().string();
    clip->_file = file;
    clip->_frames = OggFile(file).Frames();
    // At 44100 frames a second the limit is 352800 frames; a clip of exactly that length is still
    // kept whole.
    clip->_isStreamed = clip->Length() > LongestKept;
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
    // The exchange lets one caller through, so two playings never decode into the same buffer.
    if (clip->_isStreamed || clip->_started.exchange(true)) return;
    base::RunOnWorker([clip] {
        base::Guard([&] { clip->Decode(); });
        // What a damaged or vanished file lacks is silent.
        clip->_decoded.store(clip->_samples.size() / 2, std::memory_order_release);
    });
}

void AudioClip::Decode() {
    // Full size before the file is opened: the buffer never moves under a reader, and is silent
    // wherever decoding fails.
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
