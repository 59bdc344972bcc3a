#pragma once

#include <filesystem>

namespace engine {

// The two places that the game knows on a device.
class Folders {
public:
    // What the content compiler made; never written to. Unless set, it lies beside the program's own folder.
    static const std::filesystem::path& Data();
    static void SetData(std::filesystem::path folder);

    // Saves, preferences and downloads: the user's data folder. Throws Unavailable if the user may not read some of it.
    // Where nothing can be written, a folder that does not outlive the machine's next start, with a copy of it all, so
    // that one can still play.
    static const std::filesystem::path& Writable();
    static void SetWritable(std::filesystem::path folder);
    static bool IsTemporary();
    // The folder that stood in for the writable one when it last could not be written to; empty if none is left.
    static std::filesystem::path LeftElsewhere();
    static void BringBack();  // all that is in it
    static void ForgetElsewhere();
    // Keeps the writable folder for this process until it ends. False if another one has it.
    static bool Lock();
};

}  // namespace engine
