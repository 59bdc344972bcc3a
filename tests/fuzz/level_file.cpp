/*
 * Reads arbitrary bytes as a binary level and writes back what was accepted, starting from the
 * project's text levels in binary form.
 */
#include "Fuzz.h"

#include "base/File.h"
#include "match3/rules/levels/LevelFile.h"

using namespace Zelk;

std::vector<std::string> fuzz::Seeds() {
    std::vector<std::string> seeds;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("content/levels")) {
        if (entry.path().extension() != ".txt") continue;
        // Only the first level of a text file becomes a seed.
        seeds.push_back(LevelBinarySerializer::Serialize(ReadLevelText(*base::ReadFile(entry), entry.path()).front()));
    }
    return seeds;
}

void fuzz::Feed(std::string_view bytes) {
    const LevelFile level = LevelBinarySerializer::Deserialize(bytes);
    if (level.Grid.CellCount() > 0) LevelBinarySerializer::Serialize(level);  // an empty board loads, but is not saved
}
