#pragma once

#include "base/Async.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// Files of content that come and go together. Each asset is in one; docs/content.md tells how they are cut.
struct BundleInfo {
    std::string name;
    std::string hash;                       // of all that is in it
    size_t size = 0;                        // in bytes
    bool isRemote = false;                  // does not come with the game
    std::vector<std::string> dependencies;  // the bundles of what its assets name

    // Under which a server keeps a remote one.
    std::string FileName() const { return name + "_" + hash + ".bundle"; }
};

// The bundles of the content that Assets has open. Assets are loaded by name as ever; one whose bundle is not on the
// device is an error until somebody has fetched that and handed it to Install.
class Bundles {
public:
    static std::vector<std::string> Names();
    static std::optional<BundleInfo> Find(const std::string& name);
    // The one that holds an asset: Bundles::Of("view", "shop/Shop"). Empty if there is no such asset.
    static std::string Of(const std::string& kind, const std::string& asset);
    // The atlas that a sprite is in. Empty if there is no such sprite.
    static std::string AtlasOf(const std::string& sprite);

    // False only for a remote one that has not been installed.
    static bool IsPresent(const std::string& name);
    // What must be fetched before all of a bundle can be shown: itself and what it depends on, however indirectly.
    static std::vector<BundleInfo> Lacking(const std::string& name);
    // Checks a remote one against its hash and keeps it in the writable folder, whole or not at all. Fails with
    // BadData or Unavailable.
    static base::Async<> Install(std::string name, std::string bytes);
    static std::filesystem::path FolderOf(const std::string& name);  // of an installed one

    // Gives back its pictures now, and those of its other assets that have no handle. A picture that is still shown is
    // loaded again.
    static void Unload(const std::string& name);
};

}  // namespace engine
