#pragma once

#include "config/tables/Manifest.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Zelk {

// Where the files of the tables are. The shipped ones come with the game and are only read.
struct ConfigFolders {
    std::filesystem::path shipped, cache;
    // Folders of the older kind, which only tools open: a protobuf manifest, and no FlatBuffers tables but the texts.
    bool isLegacy = false;
};

// Which version of each table the device has: the one that came with the game, or a newer one that a server has sent.
// A table's file is "<name>-<hash>.bin" in one of the two folders.
class ConfigManifest {
public:
    static constexpr const char* File = "FBConfigManifest.bin";
    static constexpr const char* LegacyFile = "ConfigManifest.bin";
    // A Fixed table is the shipped one again at each start, whatever a server has sent.
    enum ConfigTypes { Normal = 0, Fixed = 1 };

    explicit ConfigManifest(ConfigFolders folders) : _folders(std::move(folders)) {}

    const ConfigFolders& Folders() const { return _folders; }

    // Takes what was sent over the shipped tables, unless others have been shipped since, and clears the cache of
    // tables that are named no longer.
    void Load();
    // Throws Unavailable when the disk does not play along.
    void Save();

    std::optional<std::string> GetHash(std::string_view name) const;
    void UpdateHash(const std::string& name, const std::string& hash);
    // What was sent is of no use: the table is the shipped one again. False if it was that already, or if none came
    // with the game.
    bool Revert(const std::string& name);
    void Remove(std::string_view name);

    static std::string FileName(std::string_view name, std::string_view hash);
    // Names and hashes come from outside; only one that cannot lead out of its folder may be part of a file's name.
    static bool IsPlain(std::string_view text);
    // Logs the tables that a shipped folder does not list; throws NotFound if it lists one and lacks its file.
    static void ValidateAllConfigsPresent(const std::filesystem::path& shipped, bool isLegacy = false);

private:
    void Put(const ConfigMetadata& table);
    void SweepCache() const;

    ConfigFolders _folders;
    ConfigsManifest _shipped, _current;
};

}  // namespace Zelk
