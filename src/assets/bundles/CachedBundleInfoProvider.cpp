/*
 * Stores the server's tables and turns their remote rows into bundle and asset descriptions for
 * the engine. The merge methods only replace what is stored, and nothing reaches engine::Bundles
 * until Apply, which also reads the atlas table to place sprites.
 */
#include "assets/bundles/CachedBundleInfoProvider.h"

#include "engine/assets/Bundles.h"

namespace Zelk {

static constexpr std::string_view bundleTypeRemote = "remote";

void CachedBundleInfoProvider::MergeConfigs(ConfigDict<BundleIndexConfig> index, ConfigDict<BundleInfoConfig> bundles) {
    _index = std::move(index);
    _bundles = std::move(bundles);
}

void CachedBundleInfoProvider::Apply() {
    engine::Bundles::Deliver({}, {});  // so that the shipped descriptions are there to compare
    std::vector<engine::BundleInfo> newer;
    for (const auto& [name, row] : _bundles) {
        const auto shipped = engine::Bundles::Find(name);
        // Both hash and version must match, so a row with the shipped hash but another version is
        // still delivered.
        const bool isSame = shipped && shipped->hash == row->Hash && shipped->version == row->Version;
        if (row->BundleType != bundleTypeRemote || isSame) continue;
        newer.push_back({.name = name, .hash = row->Hash, .dependencies = row->Dependencies, .version = row->Version});
    }
    std::vector<engine::BundledAsset> assets;
    for (const auto& [uid, row] : _index) {
        const size_t slash = uid.find('/');
        if (row->BundleType != bundleTypeRemote || slash == uid.npos) continue;
        // "sprite/shop/coin" becomes kind "sprite" and name "shop/coin", and its atlas is looked
        // up under that name. Other kinds get an empty atlas.
        const std::string kind = uid.substr(0, slash), name = uid.substr(slash + 1);
        assets.push_back({kind, name, row->Bundlename, kind == "sprite" ? GetAtlasForSprite(name) : ""});
    }
    engine::Bundles::Deliver(newer, assets);
}

// The first atlas that lists a sprite keeps it, and those that came with the game come first.
std::string CachedBundleInfoProvider::GetAtlasForSprite(const std::string& sprite) const {
    if (std::string shipped = engine::Bundles::AtlasOf(sprite); !shipped.empty()) return shipped;
    for (const auto& [name, atlas] : _atlases) {
        if (std::ranges::count(atlas->Sprites, sprite)) return name;
    }
    return "";
}

}  // namespace Zelk
