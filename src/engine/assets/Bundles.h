#pragma once

#include "base/Async.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// Files of content that come and go together. Each asset is in one; docs/content.md tells how they are cut.
struct BundleInfo {
    std::string name;
    std::string hash;                       // of all that is in it
    size_t size = 0;                        // in bytes; 0 where only a server has told of it
    bool isRemote = false;                  // does not come with the game
    std::vector<std::string> dependencies;  // the bundles of what its assets name
    int version = 1;

    // Under which a server keeps a remote one.
    std::string FileName() const { return name + "_" + hash + ".bundle"; }
};

// An asset that a server says is in a bundle.
struct BundledAsset {
    std::string kind, name, bundle;
    std::string atlas = {};  // of a sprite
};

// The bundles of the content that Assets has open. Assets are loaded by name as ever: Assets::Load first waits for
// Fetch, and any other use of an asset whose bundle is not on the device is an error.
class Bundles {
public:
    // Brings all that is Lacking for that bundle, and hands it to Install.
    static inline std::function<base::Async<>(const std::string& name)> Fetch;

    static std::vector<std::string> Names();
    static std::optional<BundleInfo> Find(const std::string& name);
    // The one that holds an asset: Bundles::Of("view", "shop/Shop"). Empty if there is no such asset.
    static std::string Of(const std::string& kind, const std::string& asset);
    // The atlas that a sprite is in. Empty if there is no such sprite.
    static std::string AtlasOf(const std::string& sprite);

    // False only for a remote one that has not been installed.
    static bool IsPresent(const std::string& name);
    // Whether a version of it came with the game. That one serves until a newer one is installed.
    static bool IsShipped(const std::string& name);
    static bool IsInMemory(const std::string& name);  // any of its assets
    // What must be fetched before all of a bundle can be shown: itself and what it depends on, however indirectly.
    static std::vector<BundleInfo> Lacking(const std::string& name);
    // Checks a remote one against its hash and keeps it in the writable folder, whole or not at all. Fails with
    // BadData or Unavailable.
    static base::Async<> Install(std::string name, std::string bytes);
    static std::filesystem::path FolderOf(const std::string& name);  // of an installed one

    // What a server says, in place of what it said before: bundles that are new or newer, and assets that are in them.
    // Names that could lead out of the bundles' folder are logged and left out.
    static void Deliver(const std::vector<BundleInfo>& bundles, const std::vector<BundledAsset>& assets);
    // Deletes the installed "downloadable/" ones that the index no longer names, or else all of them.
    static base::Async<> RemoveInstalled(bool currentOnesToo);
    // Deletes the installed ones that the disk has not kept as they came, so that they are fetched again. It goes by
    // the folders alone, and so can be done before a server's tables are there.
    static base::Async<> RemoveDamaged();
    // For tools: takes the remote ones from where the content compiler left them, as if they were installed.
    static void ReadInPlace();

    // Gives back its pictures now, and those of its other assets that have no handle. A picture that is still shown is
    // loaded again.
    static void Unload(const std::string& name);
};

}  // namespace engine
