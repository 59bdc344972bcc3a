/*
 * Sorts the entries of an index into bundles and prepares the remote ones for a server. The
 * constructor merges the plan files into one map from bundle name to plan. Run then gives each
 * entry with a file or an atlas its bundle, turns needs between bundles into dependencies, and
 * adds a hash and a size for each bundle. Pack and WriteTables build on that and change the set of
 * files to publish as they go.
 */
#include "content/Bundling.h"

#include "base/File.h"
#include "base/JsonLines.h"
#include "content/Files.h"
#include "content/Step.h"

#include <fmt/format.h>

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

Bundling::Bundling(const std::filesystem::path& plans, std::filesystem::path data, Memory& memory)
    : _data(std::move(data)), _memory(memory) {
    for (const auto& file : FilesBelow(plans, ".json")) ReadPlan(file);
}

void Bundling::ReadPlan(const std::filesystem::path& file) {
    const std::string text = ReadFile(file);
    const base::JsonLines lines(text);
    std::map<std::string, BundlePlan> plan;
    base::JsonReader reader;
    reader.Read(base::ParseJson(text, file), plan);
    // The reader gathers errors instead of throwing, and the first one ends the loop. Its text up
    // to ": " is what the line number is looked up by.
    for (const std::string& error : reader.Errors()) {
        throw Mistake(file, lines.Of(error.substr(0, error.find(": "))), error);
    }
    for (const auto& [name, bundle] : plan) {
        // try_emplace keeps the file that named the bundle first, so the message can point to it.
        // Bundle names are unique across all plan files.
        const auto [first, isNew] = _plannedIn.try_emplace(name, file);
        if (!isNew)
            throw Mistake(file, lines.Of(name), "'" + name + "' stands in " + first->second.string() + " already");
        _plan[name] = bundle;
    }
}

// The plan's closest fit. Without one it is its atlas, or the first two folders that it lies in.
std::string Bundling::BundleOf(const Json& entry) const {
    const std::filesystem::path origin = OriginOf(entry);
    // Climbs from the asset itself to its outermost folder, so the deepest match wins. If one plan
    // holds "art" and another "art/paris", then "art/paris/tower" goes to the second. Should two
    // plans hold the same place, the first by name gets it.
    for (auto place = origin; !place.empty(); place = place.parent_path()) {
        for (const auto& [name, plan] : _plan) {
            if (std::ranges::count(plan.holds, place.string())) return name;
        }
    }
    // Cuts before the second slash: "views/shop/big/Shop" lies in "views/shop/big", which gives
    // "views/shop". With no slash at all, npos + 1 wraps to 0, the second search finds nothing
    // either, and the whole name stays.
    const std::string folder = entry.contains("atlas") ? origin : origin.parent_path();
    return folder.substr(0, folder.find('/', folder.find('/') + 1));
}

// A bundle that no plan names, one made from folders, counts as coming with the game.
bool Bundling::IsRemote(const std::string& bundle) const { return _plan.contains(bundle) && _plan.at(bundle).remote; }

std::vector<std::string> Bundling::Run(Json& index, std::set<std::string>& files) {
    struct Need {
        std::string bundle, asset, needed;
    };
    std::map<std::string, Bundle> bundles;
    std::map<std::string, std::string> holders;  // "sprite/coin" → its bundle
    // Needs are only gathered in the first pass, because the holder of a needed asset may come
    // later in the index.
    std::vector<Need> needs;
    for (auto& [kind, entries] : index.items()) {
        // Values such as "version" and "placeholders" are no tables of assets.
        if (!entries.is_object()) continue;
        for (auto& [name, entry] : entries.items()) {
            if (!IsBundled(entry)) continue;
            const std::string bundle = BundleOf(entry);
            entry["bundle"] = holders[kind + "/" + name] = bundle;
            if (entry.contains("file")) bundles[bundle].files.insert(entry["file"].get<std::string>());
            // Copied after "bundle" was set, so the entry inside a remote bundle names its bundle
            // too.
            if (IsRemote(bundle)) bundles[bundle].entries[kind][name] = entry;
            for (const std::string& need : entry.value("needs", std::vector<std::string>()))
                needs.push_back({bundle, kind + "/" + name, need});
        }
    }
    std::vector<std::string> mistakes;
    for (const auto& [bundle, asset, needed] : needs) {
        // A needed thing that lies in no bundle, or in the same one, makes no dependency.
        if (!holders.contains(needed) || holders[needed] == bundle) continue;
        const std::string& holder = holders[needed];
        bundles[bundle].dependencies.insert(holder);
        // Remote bundles may need any other. Only a bundle that comes with the game must not lean
        // on a remote one.
        if (IsRemote(bundle) || !IsRemote(holder)) continue;
        mistakes.push_back(fmt::format("{}: {} comes with the game, so it cannot need {} of '{}'",
                                       _plannedIn.at(holder).string(), asset, needed, holder));
    }
    for (const auto& [name, bundle] : bundles) {
        // The hash covers this list, so it changes with the name, size or content of a file, and
        // for a remote bundle also with its entries. For the others the entries are empty here.
        // Dependencies are not part of it.
        const std::string list = Json{{"files", ListFiles(bundle)}, {"entries", bundle.entries}}.dump();
        size_t size = 0;
        for (const std::string& file : bundle.files) size += std::filesystem::file_size(_data / file);
        index["bundle"][name] = {
            {"hash", Hash(list)}, {"size", size}, {"remote", IsRemote(name)}, {"dependencies", bundle.dependencies}};
        // The hash in the name gives changed content a new name, which is what lets Pack skip a
        // bundle that exists.
        if (IsRemote(name)) Pack("remote/" + name + "_" + Hash(list), list, bundle, files);
    }
    if (!_plan.empty()) WriteTables(index, files);
    return mistakes;
}

Json Bundling::ListFiles(const Bundle& bundle) {
    Json files = Json::object();
    // HashOf remembers, so files that did not change are not read again for this.
    for (const std::string& file : bundle.files)
        files[file] = {{"size", std::filesystem::file_size(_data / file)}, {"hash", _memory.HashOf(_data / file)}};
    return files;
}

// As engine/assets/BundleFile.h reads it, and beside it unpacked, for the tools that look at its views.
void Bundling::Pack(const std::string& folder, const std::string& list, const Bundle& bundle,
                    std::set<std::string>& files) const {
    const std::string packed = folder + ".bundle";
    files.insert({packed, folder + "/bundle.json"});
    // The loose file gives way to its copy in the bundle's folder: "music/Paris.ogg" is published
    // as "remote/NAME_HASH/music/Paris.ogg".
    for (const std::string& file : bundle.files) {
        files.erase(file);
        files.insert(folder + "/" + file);
    }
    // This comes after the changes to `files`, which each run needs: names left out there would be
    // removed from the data folder when publishing.
    if (std::filesystem::exists(_data / packed)) return;
    // The list is dumped without line breaks, so the first newline ends it. The files follow in
    // the sorted order of the set, and their places follow from the sizes: after files of 10 and
    // 20 bytes, the third starts 30 bytes behind that newline.
    std::string bytes = list + "\n";
    for (const std::string& file : bundle.files) {
        const std::string content = ReadFile(_data / file);
        base::WriteFile(_data / folder / file, content);
        bytes += content;
    }
    base::WriteFile(_data / folder / "bundle.json", list);
    // Written last, since its existence means that the bundle is complete. A run that broke off
    // before this packs it again.
    base::WriteFile(_data / packed, bytes);
}

// The rows that an operator publishes, so that games of an older build fetch these bundles.
void Bundling::WriteTables(const Json& index, std::set<std::string>& files) const {
    // Explicit objects, so a table without rows is written as {} and not as null.
    Json bundles = Json::object(), assets = Json::object(), atlases = Json::object();
    for (const auto& [kind, entries] : index.items()) {
        if (!entries.is_object()) continue;
        for (const auto& [name, entry] : entries.items()) {
            if (kind == "bundle" && IsRemote(name)) {
                bundles[name] = {{"Uid", name},
                                 {"Version", 1},
                                 {"Dependencies", entry["dependencies"]},
                                 {"Hash", entry["hash"]},
                                 {"BundleType", "remote"}};
            }
            const std::string bundle = entry.value("bundle", ""), uid = kind + "/" + name;
            if (!IsRemote(bundle)) continue;
            assets[uid] = {{"Uid", uid}, {"Bundlename", bundle}, {"BundleType", "remote"}};
            if (kind != "sprite") continue;
            // Sprites are gathered by atlas: "coin" and "gem" of the atlas "ui" become one row
            // "ui" with both names.
            const std::string atlas = entry["atlas"];
            atlases[atlas]["Uid"] = atlas;
            atlases[atlas]["Sprites"].push_back(name);
        }
    }
    const auto write = [&](const std::string& table, const Json& rows) {
        const std::string file = *files.insert("remote/tables/" + table + ".json").first;
        // A table whose text is the same is not written again, but it is in `files` all the same.
        if (base::ReadFile(_data / file) != rows.dump()) base::WriteFile(_data / file, rows.dump());
    };
    write("BundleInfoConfig", bundles);
    write("BundleIndexConfig", assets);
    write("SpriteAtlasIndexConfig", atlases);
}

}  // namespace content
