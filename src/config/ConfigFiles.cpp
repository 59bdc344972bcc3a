/*
 * Reads tables from the cache or the shipped folder, takes in those that a server sends, and
 * writes the cache. Read and Receive report through a LoadedTable and do not throw for bad bytes:
 * rows that are null come with a problem. Read writes nothing itself but leaves the bytes of a
 * shipped table in its result, and CopyToCache stores them later.
 */
#include "config/ConfigFiles.h"

#include "base/Clock.h"
#include "base/File.h"
#include "base/Hash.h"
#include "core/log/BDebug.h"

namespace Zelk {

namespace {

std::shared_ptr<const void> Decode(const ConfigTable& table, std::string_view bytes) {
    try {
        return table.Read(bytes);
    } catch (const std::exception& error) {
        // Any failure to decode becomes null here, which is what lets Read go on to the shipped
        // file.
        BDebug::LogError(LogCat::Config, "Error when deserializing {} {}", table.name, error.what());
        return nullptr;
    }
}

// Beside each cached table stands the sum of its bytes, since most damage still reads as a table. The hash in its name
// is the server's, and tells nothing of them.
std::filesystem::path SumOf(std::filesystem::path table) { return table += ".sum"; }

std::optional<std::string> ReadCached(const std::filesystem::path& file) {
    auto bytes = base::ReadFile(file);
    // A table without its sum file counts as damaged too. A table that is not there at all returns
    // as none, without a warning.
    if (!bytes || base::ReadFile(SumOf(file)) == base::Hash(*bytes)) return bytes;
    BDebug::LogWarning(LogCat::Config, "{} is not what was stored, and is dropped", file.filename().string());
    return {};
}

}  // namespace

LoadedTable ConfigFiles::Read(const ConfigTable& table, const std::optional<std::string>& hash) const {
    if (!hash) return {table, hash, nullptr, "not_in_manifest"};
    const double start = base::Clock::Stopwatch();
    const std::string file = ConfigManifest::FileName(table.name, *hash);
    LoadedTable loaded{table, hash};
    // A cached file that fails its sum or does not decode is treated like an absent one, and the
    // shipped file gets its turn.
    if (const auto cached = ReadCached(_folders.cache / file)) loaded.rows = Decode(table, *cached);
    loaded.isCached = loaded.rows != nullptr;
    if (!loaded.isCached) {
        auto shipped = base::ReadFile(_folders.shipped / file);
        if (shipped) loaded.rows = Decode(table, *shipped);
        if (!loaded.rows) {
            // Tells a file that is there but does not decode from one that is not there.
            loaded.problem = shipped ? "corrupted_file" : "not_exist";
        } else if (table.rows->count(loaded.rows.get()) > 0) {  // an empty one is not worth a write
            loaded.shipped = std::move(*shipped);
        }
    }
    loaded.seconds = base::Clock::Stopwatch() - start;
    return loaded;
}

LoadedTable ConfigFiles::Receive(const ConfigTable& table, const std::string& hash, std::string_view bytes) const {
    const double start = base::Clock::Stopwatch();
    LoadedTable loaded{table, hash};
    if (ConfigManifest::IsPlain(hash)) {
        loaded.rows = Decode(table, bytes);
    } else {
        BDebug::LogError(LogCat::Config, "the hash of {} cannot be part of a file's name", table.name);
    }
    // Taken before the write, so the seconds cover decoding only, whereas in Read they include the
    // disk.
    loaded.seconds = base::Clock::Stopwatch() - start;
    if (loaded.rows) {
        // If the write fails, the rows can still be used in this run; only isCached stays false.
        loaded.isCached = Cache(loaded, bytes);
    } else {
        loaded.problem = "corrupted_data";
    }
    return loaded;
}

void ConfigFiles::CopyToCache(const std::vector<LoadedTable>& tables) const {
    for (const LoadedTable& loaded : tables) {
        // Tables that came from the cache, and those that failed, carry no bytes and are passed
        // over.
        if (!loaded.shipped.empty() && !Cache(loaded, loaded.shipped)) return;
    }
}

bool ConfigFiles::Cache(const LoadedTable& loaded, std::string_view bytes) const {
    try {
        // The hash must be set. Receive always sets it, and Read returns before it keeps any bytes
        // if there is none.
        const auto file = _folders.cache / ConfigManifest::FileName(loaded.table.name, *loaded.hash);
        base::WriteFile(file, bytes);
        // The sum goes last. If this write fails, the new table stands beside an old sum or none,
        // and ReadCached drops it instead of taking half a result for a whole one.
        base::WriteFile(SumOf(file), base::Hash(bytes));
        return true;
    } catch (const base::Unavailable& error) {
        BDebug::LogError(LogCat::Config, "{}", error.what());
        return false;
    }
}

}  // namespace Zelk
