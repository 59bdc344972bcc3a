/*
 * Works out which hash of each table counts on this device. Load begins with the shipped manifest
 * and lays the saved one over it if that still fits; GetHash, UpdateHash, Revert and Remove then
 * work on the merged list in memory. Nothing reaches the disk until Save, which stamps the list
 * with the version of the running game, so that the next Load can judge whether it is outdated.
 * The shipped list stays as it was loaded and serves as the measure for both.
 */
#include "config/ConfigManifest.h"

#include "base/File.h"
#include "base/Hash.h"
#include "base/Record.h"
#include "config/ConfigTable.h"
#include "config/CurrentBundleVersion.h"
#include "config/tables/unloaded/Twins.h"
#include "core/log/BDebug.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <set>

namespace Zelk {

namespace {

// Gives the older protobuf manifest the shape of the newer one, so the rest handles a single type.
// It has no SentOver, which is why IsStillGood does not ask for it there.
ConfigsManifest DecodeLegacy(std::string_view bytes) {
    const auto record = base::Decode<PBConfig::ConfigsManifest>(bytes);
    ConfigsManifest manifest{record.Version.Or(""), {}, record.VersionCode};
    for (const auto& [name, table] : record.Metadata) {
        if (table) manifest.Metadata.push_back({name, table->Hash.Or(""), table->ConfigType});
    }
    return manifest;
}

std::string EncodeLegacy(const ConfigsManifest& manifest) {
    PBConfig::ConfigsManifest record{manifest.Version, {}, manifest.VersionCode};
    for (const ConfigMetadata& table : manifest.Metadata) {
        record.Metadata[table.Uid] = PBConfig::ConfigMetadata{table.Hash, table.ConfigType};
    }
    return base::Encode(record);
}

std::optional<ConfigsManifest> Read(const std::filesystem::path& folder, bool isLegacy) {
    auto bytes = base::ReadFile(folder / (isLegacy ? ConfigManifest::LegacyFile : ConfigManifest::File));
    if (!bytes) return std::nullopt;
    ConfigsManifest manifest;
    try {
        if (isLegacy) {
            manifest = DecodeLegacy(*bytes);
        } else {
            ReadFlat(*bytes, base::TypeOf<ConfigsManifest>(), &manifest);
        }
    } catch (const base::BadData& error) {
        BDebug::LogError(LogCat::Config, "Error when deserializing {}.ConfigsManifest {}",
                         isLegacy ? "PBConfig" : "FBConfig", error.what());
        // A damaged manifest is treated like an absent one: Load then goes on with the shipped
        // tables, or with none if the shipped one is damaged.
        return std::nullopt;
    }
    std::set<std::string> names;
    std::erase_if(manifest.Metadata, [&](const ConfigMetadata& table) {
        // Name and hash are checked in one go, as both become part of a file's name. Of several
        // entries with one name the first plain one stays, since a refused entry never gets as far
        // as the set.
        return !ConfigManifest::IsPlain(table.Uid + table.Hash) || !names.insert(table.Uid).second;
    });
    return manifest;
}

// "1.25.2" → {1, 25, 2}; none for what is not two to four numbers.
std::vector<int> Version(const std::string& text) {
    std::vector<int> numbers;
    // The "<=" lets the empty piece after a last dot be looked at too, so that "1.25." is refused
    // and not read as "1.25".
    for (size_t start = 0; start <= text.size();) {
        size_t end = std::min(text.find('.', start), text.size());
        int number = -1;
        // The number stays -1 if the piece is empty or too large for an int, and parsing stops
        // early at a letter, as in "2b". Each of these makes the whole text no version.
        if (std::from_chars(text.data() + start, text.data() + end, number).ptr != text.data() + end || number < 0) {
            return {};
        }
        numbers.push_back(number);
        start = end + 1;
    }
    return numbers.size() >= 2 && numbers.size() <= 4 ? numbers : std::vector<int>();
}

// The same only for the same tables: a build may have others without a new number.
std::string NameOfAll(const ConfigsManifest& manifest) {
    std::set<std::string> tables;
    // The set sorts the names, so the order of the tables in the file does not change the result.
    for (const ConfigMetadata& table : manifest.Metadata) tables.insert(table.Uid + "-" + table.Hash);
    return base::Hash(fmt::format("{}", fmt::join(tables, " ")));
}

// What was sent replaces the tables that the game had then. Another game brings its own, and is sent what still counts.
bool IsStillGood(const ConfigsManifest& saved, const ConfigsManifest& shipped, bool isLegacy) {
    if (!isLegacy && saved.SentOver != NameOfAll(shipped)) return false;
    const auto savedVersion = Version(saved.Version), shippedVersion = Version(shipped.Version);
    if (savedVersion.empty() || shippedVersion.empty()) return false;
    // Compared number by number and not as text, so 1.10.0 is newer than 1.9.3. The build code
    // decides only between equal versions, and a full tie keeps what was saved.
    return std::tie(savedVersion, saved.VersionCode) >= std::tie(shippedVersion, shipped.VersionCode);
}

const ConfigMetadata* Find(const ConfigsManifest& manifest, std::string_view name) {
    auto found = std::ranges::find(manifest.Metadata, name, &ConfigMetadata::Uid);
    return found == manifest.Metadata.end() ? nullptr : &*found;
}

}  // namespace

void ConfigManifest::Load() {
    const auto shipped = Read(_folders.shipped, _folders.isLegacy);
    // Without a shipped manifest both lists are empty, and neither the saved one nor the cache is
    // looked at.
    _current = _shipped = shipped.value_or(ConfigsManifest{});
    if (!shipped) return;
    const auto saved = Read(_folders.cache, _folders.isLegacy);
    if (saved && IsStillGood(*saved, _shipped, _folders.isLegacy)) {
        for (const ConfigMetadata& table : saved->Metadata) {
            const ConfigMetadata* own = Find(_shipped, table.Uid);
            // Saved tables that the game did not ship are taken as well; only a table that is
            // shipped as Fixed holds its own.
            if (!own || own->ConfigType != Fixed) Put(table);
        }
    }
    if (!_folders.isLegacy) SweepCache();  // the older manifest does not know all that may lie there
}

void ConfigManifest::SweepCache() const {
    // The manifests end in ".bin" like the tables and lie in the same folder, so the sweep would
    // delete them if they were not named here.
    std::set<std::string> wanted{File, LegacyFile};
    // The shipped hashes count as wanted beside the current ones, because Revert may return to
    // them and their cached copies then serve again.
    for (const ConfigsManifest* manifest : {&_shipped, &_current}) {
        for (const ConfigMetadata& table : manifest->Metadata) wanted.insert(FileName(table.Uid, table.Hash));
    }
    std::error_code error, ignored;
    // With an error code the walk just ends when the folder cannot be read, and Load does not fail
    // over a cleanup.
    for (std::filesystem::directory_iterator at(_folders.cache, error), end; !error && at != end; at.increment(error)) {
        const auto& file = at->path();
        // A sum shares the fate of its table: "A-1.bin.sum" is looked up as "A-1.bin".
        const auto table = file.extension() == ".sum" ? file.stem() : file.filename();
        if (table.extension() == ".bin" && !wanted.contains(table)) std::filesystem::remove(file, ignored);
    }
}

void ConfigManifest::Save() {
    _current.Version = CurrentBundleVersion::GetVersion();
    _current.VersionCode = std::atoi(CurrentBundleVersion::GetBuildCode().c_str());
    std::ranges::sort(_current.Metadata, {}, &ConfigMetadata::Uid);
    if (_folders.isLegacy) return base::WriteFile(_folders.cache / LegacyFile, EncodeLegacy(_current));
    ConfigsManifest sent = _current;
    // Ties the file to the tables of this game. Once others are shipped the name differs, and
    // IsStillGood turns the whole file down.
    sent.SentOver = NameOfAll(_shipped);
    std::erase_if(sent.Metadata, [&](const ConfigMetadata& table) {
        const ConfigMetadata* own = Find(_shipped, table.Uid);
        // Only what differs from the shipped tables is written: if 2 of 40 were sent, the file
        // lists 2, and Load fills in the rest. The older kind above lists them all.
        return own && own->Hash == table.Hash;
    });
    base::WriteFile(_folders.cache / File, WriteFlat(base::TypeOf<ConfigsManifest>(), &sent));
}

std::optional<std::string> ConfigManifest::GetHash(std::string_view name) const {
    const ConfigMetadata* table = Find(_current, name);
    return table ? std::optional(table->Hash) : std::nullopt;
}

void ConfigManifest::UpdateHash(const std::string& name, const std::string& hash) {
    const ConfigMetadata* before = Find(_current, name);
    // The type is copied out before Put runs, since Put removes the entry that the pointer leads
    // to. A table that was not listed becomes Normal.
    Put({name, hash, before ? before->ConfigType : Normal});
}

bool ConfigManifest::Revert(const std::string& name) {
    const ConfigMetadata* shipped = Find(_shipped, name);
    // A table that is not in the current list counts as equal to the shipped one, so Revert does
    // not bring back what Remove took out.
    if (!shipped || GetHash(name).value_or(shipped->Hash) == shipped->Hash) return false;
    Put(*shipped);
    return true;
}

void ConfigManifest::Remove(std::string_view name) {
    std::erase_if(_current.Metadata, [&](const ConfigMetadata& table) { return table.Uid == name; });
}

// Replaces by removing and appending, so a name stands in the list once. The argument must not be
// an element of _current itself, because Remove would erase it before it is copied.
void ConfigManifest::Put(const ConfigMetadata& table) {
    Remove(table.Uid);
    _current.Metadata.push_back(table);
}

std::string ConfigManifest::FileName(std::string_view name, std::string_view hash) {
    return fmt::format("{}-{}.bin", name, hash);
}

bool ConfigManifest::IsPlain(std::string_view text) {
    // The length is given because a plain C string would end before its zero byte, and that one
    // would then not be looked for.
    return text.find_first_of(std::string_view("/\\\0", 3)) == std::string_view::npos;
}

void ConfigManifest::ValidateAllConfigsPresent(const std::filesystem::path& shipped, bool isLegacy) {
    const auto manifest = Read(shipped, isLegacy);
    if (!manifest) throw base::NotFound("Configs Manifest is null");
    std::vector<std::string> missing;
    for (const ConfigTable& table : ConfigTables()) {
        // Folders of the older kind are only held to the protobuf tables.
        if (isLegacy && table.format != ConfigTable::Format::Proto) continue;
        const ConfigMetadata* listed = Find(*manifest, table.name);
        if (!listed) {
            BDebug::LogError(LogCat::Config, "{} was not found on {} Manifest", table.name,
                             isLegacy ? "LegacyConfig" : "Config");
        } else if (!std::filesystem::exists(shipped / FileName(table.name, listed->Hash))) {
            missing.push_back(table.name);
        }
    }
    // All tables are looked at before the throw, so one run names every absent file.
    if (missing.empty()) return;
    throw base::NotFound(fmt::format("Some configs are missing from bundle: {}", fmt::join(missing, ", ")));
}

}  // namespace Zelk
