#pragma once

#include "content/art/Texture.h"

#include <filesystem>
#include <memory>

namespace content {

// Writes pictures and sound into a file that any player can show. Throws Unavailable.
class Mp4Writer {
public:
    static constexpr int PicturesASecond = 20, SamplesASecond = 44100;

    Mp4Writer(const std::filesystem::path& file, int width, int height);
    ~Mp4Writer();

    void AddPicture(const Pixels& picture);
    void AddSound(const std::vector<float>& samples);  // all of it, on one channel
    void Finish();

private:
    struct State;
    std::unique_ptr<State> _state;
};

}  // namespace content
