#pragma once

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <cstdint>
#include <filesystem>

namespace engine {

// Decodes an OGG Vorbis file from its start to its end.
class OggFile {
public:
    // Throws BadData if it is no sound that the engine can play.
    explicit OggFile(const std::filesystem::path& path);
    ~OggFile() { ov_clear(&_file); }
    OggFile(const OggFile&) = delete;

    size_t Frames();
    // Writes both sides of so many frames at most, and tells how many it were; none at the end.
    size_t Read(int16_t* to, size_t frames);
    void Rewind() { ov_pcm_seek(&_file, 0); }

    static int16_t Sample(float value);

private:
    OggVorbis_File _file;
    int _channels = 2;
};

}  // namespace engine
