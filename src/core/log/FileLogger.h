#pragma once

#include <filesystem>
#include <string_view>

namespace Zelk {

// Lines that a developer wants to fetch from a device later. Main thread only.
class FileLogger {
public:
    // From now on they go to "Logs/<Unix time>-<name>.log" in that folder. Throws Unavailable if they cannot.
    static void Create(const std::filesystem::path& folder, std::string_view name);
    // On the disk when it returns; nowhere before Create.
    static void Log(std::string_view message);
};

}  // namespace Zelk
