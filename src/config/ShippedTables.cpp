/*
 * Reads the manifest in a folder, then the file of each table that it lists and the catalog knows,
 * into one new config. A missing file ends the whole with an exception, so no caller gets a config
 * that is filled halfway.
 */
#include "config/ShippedTables.h"

#include "base/File.h"
#include "config/Config.h"
#include "config/ConfigManifest.h"

namespace Zelk {

static std::string ReadShippedFile(const std::filesystem::path& file) {
    auto bytes = base::ReadFile(file);
    if (!bytes) throw base::NotFound("there is no " + file.string());
    return std::move(*bytes);
}

std::shared_ptr<IConfig> ReadShippedTables(const std::filesystem::path& folder) {
    ConfigsManifest manifest;
    ReadFlat(ReadShippedFile(folder / ConfigManifest::File), base::TypeOf<ConfigsManifest>(), &manifest);
    auto config = std::make_shared<Config>();
    for (const ConfigMetadata& listed : manifest.Metadata) {
        const auto table = FindConfigTable(listed.Uid);
        // Skipped before its file is looked for, so a table the catalog does not know may be
        // listed without a file.
        if (!table) continue;
        const std::string bytes = ReadShippedFile(folder / ConfigManifest::FileName(listed.Uid, listed.Hash));
        config->SetTable(*table, table->Read(bytes), listed.Hash);
    }
    return config;
}

}  // namespace Zelk
