#pragma once

#include "config/tables/Manifest.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace Zelk {

// Where the files of the tables are. The shipped ones come with the game and are only read.
struct ConfigFolders {
    std::filesystem::path shipped, cache;
};

// Which version of each table the device has: the one that came with the game, or a newer one that a server has sent.
// A table's file is "<name>-<hash>.bin" in one of the two folders.
class ConfigManifest {
public:
    explicit ConfigManifest(ConfigFolders folders) : _folders(std::move(folders)) {}

    void Load();
    // Remembers what servers have sent, and removes the files that it replaces. Throws Unavailable when the disk does
    // not play along.
    void Save();

    std::optional<std::string> GetHash(std::string_view name) const;
    void UpdateHash(const std::string& name, const std::string& hash);
    // What was sent is of no use: the table is the shipped one again. False if it was that already.
    bool Forget(std::string_view name);

    static std::string FileName(std::string_view name, std::string_view hash);

private:
    bool Forget(const std::function<bool(const ConfigMetadata&)>& test);

    ConfigFolders _folders;
    ConfigsManifest _shipped, _sent;
    std::set<std::string> _unused;  // cached files that can go with the next Save
};

}  // namespace Zelk
