/*
 * Takes a bundle apart and checks it, in memory before it is written and later on disk. Both ways
 * start from the one hash that the caller knows: it vouches for the list, and the list for each
 * file.
 */
#include "engine/assets/BundleFile.h"

#include "base/Error.h"
#include "base/File.h"
#include "base/Hash.h"
#include "base/JsonOrNull.h"

#include <nlohmann/json.hpp>

namespace engine {

bool BundleFile::IsPlainPath(std::string_view path) {
    return !path.empty() && !path.starts_with('/') && path.find("..") == path.npos && path.find('\0') == path.npos;
}

void BundleFile::Unpack(const std::string& name, const std::string& hash, std::string_view bytes,
                        const std::filesystem::path& folder) {
    const base::BadData damaged("the bundle '" + name + "' is damaged, or of another version");
    const std::string_view line = bytes.substr(0, bytes.find('\n'));
    // Without a line break the line is as long as the whole, and that is refused too.
    if (line.size() == bytes.size() || base::Hash(line) != hash) throw damaged;
    bytes.remove_prefix(line.size() + 1);

    std::vector<std::pair<std::string, std::string_view>> files;
    try {
        const base::Json list = base::ParseJsonOrNull(line);
        for (const auto& [file, about] : list.at("files").items()) {
            // A size beyond the end takes only what is left, so remove_prefix below cannot
            // overrun, and the hash shows the difference. The contents must lie in the order in
            // which this loop walks the list.
            const std::string_view content = bytes.substr(0, about.at("size").get<size_t>());
            if (!IsPlainPath(file) || about.at("hash") != base::Hash(content)) throw damaged;
            files.emplace_back(file, content);
            bytes.remove_prefix(content.size());
        }
    } catch (const base::Json::exception&) {
        throw damaged;
    }
    // Bytes left over are covered by no hash.
    if (!bytes.empty()) throw damaged;
    for (const auto& [file, content] : files) base::WriteFile(folder / file, content);
    base::WriteFile(folder / ListName, line);
}

bool BundleFile::IsIntact(const std::filesystem::path& folder, const std::string& hash) {
    const auto line = base::ReadFile(folder / ListName);
    if (!line || base::Hash(*line) != hash) return false;
    const base::Json list = base::ParseJson(*line);
    for (const auto& [file, about] : list.at("files").items()) {
        const auto content = base::ReadFile(folder / file);
        if (!content || about.at("hash") != base::Hash(*content)) return false;
    }
    return true;
}

}  // namespace engine
