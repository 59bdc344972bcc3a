#include "content/Bundling.h"

#include "base/File.h"
#include "base/JsonLines.h"
#include "content/Files.h"

namespace content {

using base::Json;

DESCRIBE(BundlePlan, FIELD(holds), FIELD(remote));

namespace {

// Where it comes from in the content folder, without a file's ending: "art/ui", "views/shop/Shop".
std::filesystem::path OriginOf(const Json& entry) {
    if (entry.contains("atlas")) return "art/" + entry["atlas"].get<std::string>();
    return std::filesystem::path(entry["file"].get<std::string>()).replace_extension();
}

// Fonts of the system are in none.
bool IsBundled(const Json& entry) { return entry.contains("file") || entry.contains("atlas"); }

}  // namespace

Bundling::Bundling(const std::filesystem::path& plan, std::filesystem::path data, Memory& memory)
    : _data(std::move(data)), _memory(memory) {
    if (!std::filesystem::exists(plan)) return;
    const std::string text = ReadFile(plan);
    base::JsonReader reader;
    reader.Read(base::ParseJson(text, plan), _plan);
    for (const std::string& error : reader.Errors()) {
        throw Mistake(plan, base::JsonLines(text).Of(error.substr(0, error.find(": "))), error);
    }
}

// The plan's closest fit. Without one it is its atlas, or the first two folders that it lies in.
std::string Bundling::BundleOf(const Json& entry) const {
    const std::filesystem::path origin = OriginOf(entry);
    for (auto place = origin; !place.empty(); place = place.parent_path()) {
        for (const auto& [name, plan] : _plan) {
            if (std::ranges::count(plan.holds, place.string())) return name;
        }
    }
    const std::string folder = entry.contains("atlas") ? origin : origin.parent_path();
    return folder.substr(0, folder.find('/', folder.find('/') + 1));
}

bool Bundling::IsRemote(const std::string& bundle) const { return _plan.contains(bundle) && _plan.at(bundle).remote; }

void Bundling::Run(Json& index, std::set<std::string>& files) {
    std::map<std::string, Bundle> bundles;
    std::map<std::string, std::string> holders;  // "sprite/coin" → its bundle
    std::vector<std::pair<std::string, std::string>> needs;
    for (auto& [kind, entries] : index.items()) {
        if (!entries.is_object()) continue;
        for (auto& [name, entry] : entries.items()) {
            if (!IsBundled(entry)) continue;
            const std::string bundle = BundleOf(entry);
            entry["bundle"] = holders[kind + "/" + name] = bundle;
            if (entry.contains("file")) bundles[bundle].files.insert(entry["file"].get<std::string>());
            for (const std::string& need : entry.value("needs", std::vector<std::string>()))
                needs.emplace_back(bundle, need);
        }
    }
    for (const auto& [bundle, need] : needs) {
        if (holders.contains(need) && holders[need] != bundle) bundles[bundle].dependencies.insert(holders[need]);
    }
    for (const auto& [name, bundle] : bundles) {
        const Json& described = index["bundle"][name] = Describe(name, bundle);
        if (!IsRemote(name)) continue;
        for (const std::string& file : bundle.files) files.erase(file);
        files.insert(Pack(name, described));
    }
}

// The game checks what it has fetched against this hash, and makes it in the same way.
Json Bundling::Describe(const std::string& name, const Bundle& bundle) {
    std::string listing;
    Json sizes;
    size_t size = 0;
    for (const std::string& file : bundle.files) {
        listing += file + " " + _memory.HashOf(_data / file) + "\n";
        size += (sizes[file] = std::filesystem::file_size(_data / file)).get<size_t>();
    }
    Json described = {
        {"hash", Hash(listing)}, {"size", size}, {"remote", IsRemote(name)}, {"dependencies", bundle.dependencies}};
    if (IsRemote(name)) described["files"] = sizes;
    return described;
}

std::string Bundling::Pack(const std::string& name, const Json& described) const {
    const std::string packed = "remote/" + name + "_" + described["hash"].get<std::string>() + ".bundle";
    if (std::filesystem::exists(_data / packed)) return packed;
    std::string bytes;
    for (const auto& [file, size] : described["files"].items()) bytes += ReadFile(_data / file);
    base::WriteFile(_data / packed, bytes);
    return packed;
}

}  // namespace content
