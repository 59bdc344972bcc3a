/*
 * Keeps track of which bundles the index names, which are on the device and which assets each
 * holds. Deliver puts a server's tables over the index, Lacking tells what to fetch, and Install
 * unpacks it. Once a delivered bundle is present, AdoptEntries replaces the short entries from
 * Deliver with the full ones from the bundle's own list, and then slots that were filled too early
 * are forgotten. Folder names carry the hash, so whether a version is installed is read from the
 * disk and kept nowhere else.
 */
#include "engine/assets/Bundles.h"

#include "engine/assets/AssetStore.h"
#include "engine/assets/BundleFile.h"
#include "engine/assets/Folders.h"

#include <nlohmann/json.hpp>

#include <set>

namespace engine {

using base::Json;

namespace {

std::string FieldOf(const std::string& kind, const std::string& name, const char* field) {
    const Json* details = Assets::Details(kind, name);
    // An unknown asset and an entry without the field both give an empty string, so callers cannot
    // tell them apart.
    return details ? details->value(field, "") : "";
}

std::filesystem::path InstalledBundles() { return Folders::Writable() / "Bundles"; }

bool IsDelivered(const std::string& name) {
    const Json* details = Assets::Details("bundle", name);
    return details && details->value("delivered", false);
}

// The shipped index knows nothing of what is in a delivered bundle, so its own entries take the place of those.
void AdoptEntries(const std::string& name) {
    // Reads the list from the bundle's folder, so the bundle must be present before this is
    // called.
    const Json list = base::ReadJson(Bundles::FolderOf(name) / BundleFile::ListName);
    for (const auto& [kind, entries] : list.at("entries").items()) {
        for (const auto& [asset, entry] : entries.items()) {
            // An entry without a file passes, since "none" is a plain path. Entries for bundles
            // are passed over: a bundle does not alter the table of bundles.
            if (kind == "bundle" || !BundleFile::IsPlainPath(entry.value("file", "none"))) continue;
            Json adopted = entry;
            adopted["bundle"] = name;
            store::Put(kind, asset, std::move(adopted));
        }
    }
    Json bundle = *Assets::Details("bundle", name);
    // From here on IsShipped is false for it, as the installed version has taken over.
    bundle["shipped"] = false;
    store::Put("bundle", name, std::move(bundle));
}

// Links are deleted, never followed.
void RemoveAllBut(const std::set<std::string>& kept, const std::filesystem::path& folder) {
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        const std::string below = entry.path().string() + "/";
        if (kept.contains(entry.path())) continue;
        // The slash keeps "shop_1" from matching "shop_12". In a sorted set the paths below a
        // folder follow directly on its name with the slash, so looking at the first one is enough
        // to know whether anything in there is kept.
        const auto next = kept.lower_bound(below);
        if (next != kept.end() && next->starts_with(below)) {
            if (!entry.is_symlink(error)) RemoveAllBut(kept, entry.path());
            continue;
        }
        std::filesystem::remove_all(entry.path(), error);
        if (error) base::LogWarning("cannot delete {}: {}", entry.path().string(), error.message());
    }
}

// A folder with a list is a bundle, and its name ends in the hash.
void RemoveDamagedBelow(const std::filesystem::path& folder) {
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        if (entry.is_symlink(error) || !entry.is_directory(error)) continue;
        const std::string name = entry.path().filename();
        if (!std::filesystem::exists(entry.path() / BundleFile::ListName, error)) {
            // A bundle's name may contain slashes, as in "downloadable/shop", so its folder can
            // lie deeper. A folder without a list is therefore searched, not deleted.
            RemoveDamagedBelow(entry.path());
        } else if (!BundleFile::IsIntact(entry.path(), name.substr(name.rfind('_') + 1))) {
            base::LogWarning("the bundle in {} is damaged, and is deleted", entry.path().string());
            std::filesystem::remove(entry.path() / BundleFile::ListName,
                                    error);  // first, in case the rest is cut short
            std::filesystem::remove_all(entry.path(), error);
        }
    }
}

template <class F>
void ForEachSlot(const std::string& bundle, F visit) {
    // Walks a copy of the kinds, so that a kind added during a visit does not disturb the loop.
    for (AssetKind* kind : std::vector(store::Kinds())) {
        for (const std::string& name : store::Names(kind->name)) {
            if (Bundles::Of(kind->name, name) == bundle) visit(FindAsset(*kind, name));
        }
    }
}

// Whoever asked too early was given placeholders, and pictures of another version or none.
void ForgetWhatCameTooEarly(const std::string& bundle) {
    ForEachSlot(bundle, [](const std::shared_ptr<AssetSlot>& slot) {
        // Pictures are forgotten in whatever state they are. Other assets that did load stay as
        // they are.
        const bool isPicture = slot->kind->name == "sprite" || slot->kind->name == "page";
        if (isPicture || slot->state == AssetSlot::State::Missing) store::Forget(*slot);
    });
}

}  // namespace

std::vector<std::string> Bundles::Names() { return store::Names("bundle"); }

std::optional<BundleInfo> Bundles::Find(const std::string& name) {
    const Json* details = Assets::Details("bundle", name);
    if (!details) return {};
    return BundleInfo{name,
                      details->at("hash"),
                      details->at("size"),
                      details->value("remote", false),
                      details->value("dependencies", std::vector<std::string>()),
                      details->value("version", 1)};
}

std::string Bundles::Of(const std::string& kind, const std::string& asset) { return FieldOf(kind, asset, "bundle"); }

std::string Bundles::AtlasOf(const std::string& sprite) { return FieldOf("sprite", sprite, "atlas"); }

std::filesystem::path Bundles::FolderOf(const std::string& name) {
    const bool isInPlace = store::readsRemoteInPlace && !IsDelivered(name);
    // "shop" with the hash "ab12" lies in "shop_ab12". A new hash means a new folder, so an update
    // never writes into the old version, which stays until RemoveInstalled.
    return (isInPlace ? store::DataFolder() / "remote" : InstalledBundles()) /
           (name + "_" + FieldOf("bundle", name, "hash"));
}

bool Bundles::IsPresent(const std::string& name) {
    const Json* details = Assets::Details("bundle", name);
    std::error_code none;
    // A bundle that the index does not know counts as present, and so does the empty name that Of
    // gives for an asset without one. For the others the list is the sign of a finished install;
    // what it says is not checked here.
    return !details || !details->value("remote", false) ||
           std::filesystem::exists(FolderOf(name) / BundleFile::ListName, none);
}

bool Bundles::IsShipped(const std::string& name) {
    const Json* details = Assets::Details("bundle", name);
    return !details || !details->value("remote", false) || details->value("shipped", false);
}

bool Bundles::IsInMemory(const std::string& name) {
    bool isLoaded = false;
    ForEachSlot(name, [&](const auto& slot) { isLoaded |= slot->state == AssetSlot::State::Loaded; });
    return isLoaded;
}

std::vector<BundleInfo> Bundles::Lacking(const std::string& name) {
    std::vector<BundleInfo> lacking;
    // Both the queue and the memory of what has been seen. A name goes in once, so bundles that
    // depend on each other come to an end: if a needs b, and b needs a and c, the loop visits a, b
    // and c. What a present bundle depends on is followed as well.
    base::OrderedSet<std::string> needed{name};
    for (const std::string& next : needed) {  // grows meanwhile
        const Json* details = Assets::Details("bundle", next);
        if (!details) continue;
        if (!IsPresent(next)) lacking.push_back(*Find(next));
        const auto dependencies = details->find("dependencies");
        if (dependencies == details->end()) continue;
        for (const Json& dependency : *dependencies) needed.insert(dependency.get_ref<const std::string&>());
    }
    return lacking;
}

base::Async<> Bundles::Install(std::string name, std::string bytes) {
    if (!Find(name)) throw base::NotFound("there is no bundle '" + name + "'");
    if (IsPresent(name)) co_return;
    // The hash and folder are looked up now and copied, so the work does not touch the index, and
    // a Deliver in the meantime does not change where it writes.
    auto unpacking = base::Work([name, hash = Find(name)->hash, bytes = std::move(bytes), folder = FolderOf(name)] {
        BundleFile::Unpack(name, hash, bytes, folder);
    });
    co_await unpacking;
    // Asked again because Deliver may have changed the hash during the wait. What was unpacked is
    // then the former version, and there is no list to adopt from the folder of the new one.
    if (IsDelivered(name) && IsPresent(name)) AdoptEntries(name);
    ForgetWhatCameTooEarly(name);
}

void Bundles::Deliver(const std::vector<BundleInfo>& bundles, const std::vector<BundledAsset>& assets) {
    // Comes first, so that the questions below are not answered from what the last call put there.
    store::TakeBackAllPut();
    std::vector<std::string> installed;
    for (const BundleInfo& bundle : bundles) {
        // A slash in the hash would split the folder's name, and RemoveDamagedBelow reads the hash
        // from the end of that name.
        if (!BundleFile::IsPlainPath(bundle.FileName()) || bundle.hash.find('/') != std::string::npos) {
            base::LogError("the bundle '{}' has a name or hash that no folder may have", bundle.name);
            continue;
        }
        // Asked before Put replaces the entry that knows the answer.
        const bool isShipped = Find(bundle.name) && IsShipped(bundle.name);
        store::Put("bundle", bundle.name,
                   {{"hash", bundle.hash},
                    {"size", bundle.size},
                    {"remote", true},
                    {"delivered", true},
                    {"shipped", isShipped},
                    {"dependencies", bundle.dependencies},
                    {"version", bundle.version}});
        if (IsPresent(bundle.name)) installed.push_back(bundle.name);
    }
    // Enough for Assets::Load to know what to fetch. The rest of each entry comes with its bundle.
    for (const BundledAsset& asset : assets) {
        const std::string former = Of(asset.kind, asset.name);
        // An entry stays if it is already in that bundle, or if its present bundle came with the
        // game and so still serves. New assets of a shipped bundle are left out below as well, and
        // arrive with its list once the newer version is installed.
        const bool stays = Assets::Details(asset.kind, asset.name) && (former == asset.bundle || IsShipped(former));
        if (stays || asset.kind == "bundle" || IsShipped(asset.bundle)) continue;
        Json entry = {{"bundle", asset.bundle}};
        if (!asset.atlas.empty()) entry["atlas"] = asset.atlas;
        store::Put(asset.kind, asset.name, std::move(entry));
    }
    // After the loop above, so that the full entries overwrite the short ones and not the other
    // way round.
    for (const std::string& name : installed) {
        base::Guard([&] { AdoptEntries(name); });
        ForgetWhatCameTooEarly(name);
    }
}

base::Async<> Bundles::RemoveInstalled(bool currentOnesToo) {
    std::set<std::string> kept;
    for (const std::string& name : Names()) {
        // If the current ones are to go too, the set stays empty and RemoveAllBut deletes
        // everything in the folder.
        if (!currentOnesToo) kept.insert(FolderOf(name));
    }
    return base::Work([kept, folder = InstalledBundles() / "downloadable"] { RemoveAllBut(kept, folder); });
}

base::Async<> Bundles::RemoveDamaged() {
    return base::Work([folder = InstalledBundles()] { RemoveDamagedBelow(folder); });
}

void Bundles::ReadInPlace() { store::readsRemoteInPlace = true; }

void Bundles::Unload(const std::string& name) {
    ForEachSlot(name, [](const std::shared_ptr<AssetSlot>& slot) {
        // One pointer is the store's, the other is the one that ForEachSlot holds during the
        // visit. Any handle makes it three or more, and the asset stays.
        constexpr long storeAndThisCall = 2;
        const bool isPicture = slot->kind->name == "sprite" || slot->kind->name == "page";
        if (isPicture || slot.use_count() == storeAndThisCall) store::Forget(*slot);
    });
}

}  // namespace engine
