#pragma once

#include <filesystem>

namespace engine {

// The two places that the game knows on a device.
class Folders {
public:
    // What the content compiler made; never written to. Unless set, it lies beside the program's own folder.
    static const std::filesystem::path& Data();
    static void SetData(std::filesystem::path folder);

    // Saves, preferences and downloads: the user's data folder. Where nothing can be written, a folder that does not
    // outlive the machine's next start, so that one can still play; the log tells.
    static const std::filesystem::path& Writable();
    static void SetWritable(std::filesystem::path folder);
};

}  // namespace engine
