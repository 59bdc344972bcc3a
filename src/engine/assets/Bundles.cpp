#include "engine/assets/Bundles.h"

#include "base/File.h"
#include "base/Hash.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Folders.h"

#include <nlohmann/json.hpp>

namespace engine {

using base::Json;

namespace {

// Written last: a folder without it is what an interrupted install has left.
constexpr const char* wholeMark = "whole";

std::string FieldOf(const std::string& kind, const std::string& name, const char* field) {
    const Json* details = Assets::Details(kind, name);
    return details ? details->value(field, "") : "";
}

// A bundle's file is its files one after the other. Their names and sizes come from our index, never from the bytes.
void Unpack(const std::string& name, const Json& bundle, std::string_view bytes, const std::filesystem::path& folder) {
    const base::BadData damaged("the bundle '" + name + "' is damaged, or of another version");
    if (bytes.size() != bundle.at("size")) throw damaged;
    std::vector<std::pair<std::string, std::string_view>> files;
    std::string listing;
    for (const auto& [file, size] : bundle.at("files").items()) {
        files.emplace_back(file, bytes.substr(0, size.get<size_t>()));
        bytes.remove_prefix(files.back().second.size());
        listing += file + " " + base::Hash(files.back().second) + "\n";
    }
    if (base::Hash(listing) != bundle.at("hash")) throw damaged;
    for (const auto& [file, content] : files) base::WriteFile(folder / file, content);
    base::WriteFile(folder / wholeMark, "");
}

template <class F>
void ForEachSlot(const std::string& bundle, F visit) {
    for (AssetKind* kind : std::vector(store::Kinds())) {
        for (const std::string& name : store::Names(kind->name)) {
            if (Bundles::Of(kind->name, name) == bundle) visit(FindAsset(*kind, name));
        }
    }
}

}  // namespace

std::vector<std::string> Bundles::Names() { return store::Names("bundle"); }

std::optional<BundleInfo> Bundles::Find(const std::string& name) {
    const Json* details = Assets::Details("bundle", name);
    if (!details) return {};
    return BundleInfo{name, details->at("hash"), details->at("size"), details->value("remote", false),
                      details->value("dependencies", std::vector<std::string>())};
}

std::string Bundles::Of(const std::string& kind, const std::string& asset) { return FieldOf(kind, asset, "bundle"); }

std::string Bundles::AtlasOf(const std::string& sprite) { return FieldOf("sprite", sprite, "atlas"); }

std::filesystem::path Bundles::FolderOf(const std::string& name) {
    return Folders::Writable() / "Bundles" / (name + "_" + FieldOf("bundle", name, "hash"));
}

bool Bundles::IsPresent(const std::string& name) {
    const Json* details = Assets::Details("bundle", name);
    std::error_code none;
    return !details || !details->value("remote", false) || std::filesystem::exists(FolderOf(name) / wholeMark, none);
}

std::vector<BundleInfo> Bundles::Lacking(const std::string& name) {
    std::vector<BundleInfo> lacking;
    base::OrderedSet<std::string> needed{name};
    for (const std::string& next : needed) {  // grows meanwhile
        const auto bundle = Find(next);
        if (!bundle) continue;
        if (!IsPresent(next)) lacking.push_back(*bundle);
        for (const std::string& dependency : bundle->dependencies) needed.insert(dependency);
    }
    return lacking;
}

base::Async<> Bundles::Install(std::string name, std::string bytes) {
    const Json* details = Assets::Details("bundle", name);
    if (!details) throw base::NotFound("there is no bundle '" + name + "'");
    if (IsPresent(name)) co_return;
    auto unpacking = base::Work([name, bundle = *details, bytes = std::move(bytes), folder = FolderOf(name)] {
        Unpack(name, bundle, bytes, folder);
    });
    co_await unpacking;
    // Whoever asked too early was given placeholders, and sprites without a picture.
    ForEachSlot(name, [](const std::shared_ptr<AssetSlot>& slot) {
        if (slot->state == AssetSlot::State::Missing || slot->kind->name == "sprite") store::Forget(*slot);
    });
}

void Bundles::Unload(const std::string& name) {
    ForEachSlot(name, [](const std::shared_ptr<AssetSlot>& slot) {
        constexpr long storeAndThisCall = 2;
        const bool isPicture = slot->kind->name == "sprite" || slot->kind->name == "page";
        if (isPicture || slot.use_count() == storeAndThisCall) store::Forget(*slot);
    });
}

}  // namespace engine
