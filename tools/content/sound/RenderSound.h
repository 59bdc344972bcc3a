#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace content {

// Renders a recipe of content/sounds or content/music to an audio file: OGG Vorbis, or WAV when `output` is called so.
// Safe to call on several threads. Throws base::BadData "file:line: message" for a recipe that is wrong.
void RenderSound(const std::filesystem::path& recipe, const std::filesystem::path& output);

// All files that the sound is made of, the recipe first.
std::vector<std::filesystem::path> SoundInputs(const std::filesystem::path& recipe);

// The loudness of each part on its own, as text for whoever writes the recipe.
std::string SoundBalance(const std::filesystem::path& recipe);

}  // namespace content
