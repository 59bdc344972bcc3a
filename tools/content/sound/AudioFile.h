#pragma once

#include "content/sound/Signal.h"

#include <filesystem>

namespace content {

// Writes OGG Vorbis or, when the name ends in ".wav", 16-bit WAV. The same sound always gives the same bytes.
void WriteAudioFile(const std::filesystem::path& file, const Stereo& sound);

}  // namespace content
