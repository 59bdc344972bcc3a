#pragma once

#include "engine/assets/Asset.h"

#include <atomic>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A sound or a piece of music, by its name in the content: Asset<AudioClip>("Match3"). An OGG Vorbis file. Making one
// reads no more than the file's ends; the rest is decoded on another thread when it is first played, and can be heard
// while that still goes on. A long one is never held as a whole: each playing decodes it bit by bit.
class AudioClip {
public:
    static constexpr int Rate = 44100;
    static constexpr float LongestKept = 8;  // seconds

    // Throws BadData if it is no such file.
    static std::shared_ptr<AudioClip> Load(const std::filesystem::path& file);
    // From samples between -1 and 1, left and right in turn.
    static std::shared_ptr<AudioClip> Make(std::string name, const std::vector<float>& samples);
    AudioClip(const AudioClip&) = delete;

    const std::string& Name() const { return _name; }
    float Length() const { return float(_frames) / Rate; }  // in seconds

    // Starts decoding. Playing does it too.
    static void Prepare(const std::shared_ptr<AudioClip>& clip);
    bool IsReady() const { return _isStreamed || _decoded.load(std::memory_order_acquire) == _frames; }

private:
    friend class AudioVoice;
    AudioClip() = default;
    void Decode();

    std::string _name;
    std::filesystem::path _file;
    size_t _frames = 0;  // of two samples each
    bool _isStreamed = false;
    std::vector<int16_t> _samples;
    std::atomic<size_t> _decoded = 0;  // frames that may be read
    std::atomic<bool> _started = false;
};

}  // namespace engine

ASSET_KIND(engine::AudioClip);
