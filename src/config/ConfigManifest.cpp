#include "config/ConfigManifest.h"

#include "base/File.h"
#include "config/CurrentBundleVersion.h"
#include "config/FlatTable.h"
#include "core/BDebug.h"

#include <algorithm>
#include <charconv>

namespace Zelk {

namespace {

constexpr const char* ManifestFile = "FBConfigManifest.bin";
constexpr int Fixed = 1;  // a ConfigType: only the shipped copy counts

std::optional<ConfigsManifest> Read(const std::filesystem::path& file) {
    auto bytes = base::ReadFile(file);
    if (!bytes) return std::nullopt;
    try {
        ConfigsManifest manifest;
        ReadFlat(*bytes, base::TypeOf<ConfigsManifest>(), &manifest);
        return manifest;
    } catch (const base::BadData& error) {
        BDebug::LogError(LogCat::Config, "{}: {}", file.string(), error.what());
        return std::nullopt;
    }
}

// "1.25.2" → {1, 25, 2}; what is no number counts as nothing.
std::vector<int> Version(const std::string& text) {
    std::vector<int> numbers;
    for (size_t start = 0; start < text.size();) {
        size_t end = std::min(text.find('.', start), text.size());
        int number = -1;
        std::from_chars(text.data() + start, text.data() + end, number);
        numbers.push_back(number);
        start = end + 1;
    }
    return numbers;
}

const ConfigMetadata* Find(const ConfigsManifest& manifest, std::string_view name) {
    auto found = std::ranges::find(manifest.Metadata, name, &ConfigMetadata::Uid);
    return found == manifest.Metadata.end() ? nullptr : &*found;
}

}  // namespace

void ConfigManifest::Load() {
    _shipped = Read(_folders.shipped / ManifestFile).value_or(ConfigsManifest{});
    _sent = Read(_folders.cache / ManifestFile).value_or(ConfigsManifest{});
    // A newer game brings newer tables than whatever an older one was sent.
    auto age = [](const ConfigsManifest& manifest) {
        return std::pair(Version(manifest.Version), manifest.VersionCode);
    };
    bool isOld = age(_sent) < age(_shipped);
    Forget([&](const ConfigMetadata& table) {
        const ConfigMetadata* shipped = Find(_shipped, table.Uid);
        return isOld || (shipped && shipped->ConfigType == Fixed);
    });
}

void ConfigManifest::Save() {
    _sent.Version = CurrentBundleVersion::GetVersion();
    _sent.VersionCode = std::atoi(CurrentBundleVersion::GetBuildCode().c_str());
    std::ranges::sort(_sent.Metadata, {}, &ConfigMetadata::Uid);
    base::WriteFile(_folders.cache / ManifestFile, WriteFlat(base::TypeOf<ConfigsManifest>(), &_sent));

    for (const ConfigMetadata& table : _sent.Metadata) _unused.erase(FileName(table.Uid, table.Hash));
    std::error_code ignored;
    for (const std::string& file : _unused) std::filesystem::remove(_folders.cache / file, ignored);
    _unused.clear();
}

std::optional<std::string> ConfigManifest::GetHash(std::string_view name) const {
    const ConfigMetadata* table = Find(_sent, name);
    if (!table) table = Find(_shipped, name);
    return table ? std::optional(table->Hash) : std::nullopt;
}

void ConfigManifest::UpdateHash(const std::string& name, const std::string& hash) {
    Forget(name);
    _sent.Metadata.push_back({name, hash});
}

bool ConfigManifest::Forget(std::string_view name) {
    return Forget([&](const ConfigMetadata& table) { return table.Uid == name; });
}

bool ConfigManifest::Forget(const std::function<bool(const ConfigMetadata&)>& test) {
    return std::erase_if(_sent.Metadata, [&](const ConfigMetadata& table) {
               bool forget = test(table);
               if (forget) _unused.insert(FileName(table.Uid, table.Hash));
               return forget;
           }) > 0;
}

std::string ConfigManifest::FileName(std::string_view name, std::string_view hash) {
    return std::string(name) + "-" + std::string(hash) + ".bin";
}

}  // namespace Zelk
