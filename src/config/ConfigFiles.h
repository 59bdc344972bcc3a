#pragma once

#include "config/ConfigManifest.h"
#include "config/ConfigTable.h"

namespace Zelk {

// What came of reading one table.
struct LoadedTable {
    ConfigTable table;
    std::optional<std::string> hash;   // none: the manifest does not list it
    std::shared_ptr<const void> rows;  // null: see the problem
    std::string problem;
    double seconds = 0;
    bool isCached = false;
    std::string shipped;  // the bytes, if they still have to be copied to the cache
};

// The files of the tables. It knows nothing but its two folders, so any thread may use a copy of it.
class ConfigFiles {
public:
    explicit ConfigFiles(ConfigFolders folders) : _folders(std::move(folders)) {}

    // The cached copy, or else the shipped one.
    LoadedTable Read(const ConfigTable& table, const std::optional<std::string>& hash) const;
    // What a server has sent. It goes to the cache if it is such a table, always under the name by which Read looks for
    // it: the name that the server gives is not trusted with a path.
    LoadedTable Receive(const ConfigTable& table, const std::string& hash, std::string_view bytes) const;
    // Stops at the first file that cannot be written; that is logged, and tried again at the next start.
    void CopyToCache(const std::vector<LoadedTable>& tables) const;

private:
    bool Cache(const LoadedTable& loaded, std::string_view bytes) const;

    ConfigFolders _folders;
};

}  // namespace Zelk
