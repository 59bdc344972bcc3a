/*
 * Each call reads its recipe afresh and keeps nothing for the next: one writes the rendered mix,
 * the others return the files or the loudness.
 */
#include "content/sound/RenderSound.h"

#include "content/sound/AudioFile.h"
#include "content/sound/Recipe.h"

namespace content {

void RenderSound(const std::filesystem::path& recipe, const std::filesystem::path& output) {
    WriteAudioFile(output, Recipe(recipe).Render());
}

std::vector<std::filesystem::path> SoundInputs(const std::filesystem::path& recipe) { return Recipe(recipe).Files(); }

std::string SoundBalance(const std::filesystem::path& recipe) { return Recipe(recipe).Balance(); }

}  // namespace content
